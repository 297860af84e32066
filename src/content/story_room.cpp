/*
 * Gives a room its first visit, its sounds and its blinking gates. room() keeps the record in
 * room_ and adds a fact for the visit; Complete then subscribes to the events at which a sound or
 * a gate may change. PreOpen sets up sounds, gates and room life before Open lets the story go on.
 * Which sounds are heard and which gates blink is worked out afresh from the progress and the open
 * zone, so no flags for them have to be kept in step.
 */
#include "content/story_room.h"

#include "content/check.h"
#include "rules/gates.h"
#include "rules/progress.h"
#include "rules/rooms.h"
#include "rules/travel.h"
#include "shared/audio.h"
#include "shared/names.h"
#include "shared/profile.h"

namespace {

// The first visit.
class RoomFact : public Fact {
 public:
  RoomFact(StoryPlace& place, const RoomRecord& record)
      : Fact(place, "opn_" + place.Own()), record_(record) {}

  void Make() override {
    place.props.NeedSteps(record_.first_visit, event);
    if (place.name.starts_with("rm_")) place.props.NeedText("pop_" + place.Own());  // its name on the map
    for (const BlinkRecord& blink : record_.blinks) place.props.NeedDrawn(blink.gate);
    for (const LayerRecord& layer : record_.layers) place.props.Need(Kind::sprite, layer.object, "small");
    for (int clip = 1; clip <= record_.clips_by_chance; ++clip) {
      const std::string name = RoomLife::ClipByChance(place.name, clip);
      place.props.Need(Kind::clip, name, "clip");
      place.scene[name].alp = 0;
    }
    place.outcomes.Add({.event = event, .after = record_.after});
  }

  bool GoOn() override {
    if (place.Get<Progress>().IsEventDone(event)) return false;
    place.playback.Happened(event, record_.first_visit);
    return true;
  }

 private:
  const RoomRecord record_;
};

}  // namespace

void StoryRoom::room(const RoomRecord& record) {
  room_ = record;
  Add<RoomFact>(record);
}

// Every room has a first visit.
void StoryRoom::Complete() {
  // Added here, the visit stands behind the facts from Describe, so GoOn asks those first. A room
  // that wants another order states room() itself.
  if (IsRoom() && !Find("opn_" + Own())) room({});
  if (room_.fades_over) Get<Rooms>().fading_over.insert(name);
  // Both ends of the span matter: for after {a} and until b, the change is worked out again when a
  // happens and when b does. `events` is a copy, so `until` can be added without touching the
  // record.
  const auto change_with = [this](Names events, const Name& until, const Action& change) {
    if (!until.IsEmpty()) events.push_back(until);
    for (const Name& event : events) {
      Get<Check>().Needs(event, name);
      AddSubscriber(event, change);
    }
  };
  for (const SoundRecord& sound : room_.sounds)
    change_with(sound.after, sound.until, [this] { AmbienceChanges(); });
  for (const BlinkRecord& blink : room_.blinks)
    change_with(blink.after, blink.until, [this] { BlinkGates(); });
}

void StoryRoom::PreOpen() {
  PlayAmbience();
  BlinkGates();
  if (IsRoom()) Get<RoomLife>().Begin(name, room_.layers, room_.clips_by_chance);
  // This has to come before Open, whose GoOn starts the film; otherwise the room would be seen
  // first.
  if (BeginsWithFilm()) Darken();
}

std::string StoryRoom::PathOf(const std::string& sound) const {
  return "audio/" + zt_global.Played().common.chapter + "/aud_" + sound + "_env";
}

void StoryRoom::PlayAmbience() {
  if (!IsRoom()) return;
  std::vector<std::string> heard = {PathOf(room_.env.IsEmpty() ? Own() : std::string(room_.env))};
  for (const SoundRecord& sound : room_.sounds) {
    if (!IsHeard(sound)) continue;
    if (sound.is_music)
      Get<Audio>().PlayMusEnv(PathOf(sound.name), true);
    else
      heard.push_back(PathOf(sound.name));
  }
  Get<Audio>().EnvPlay(heard, 1);
}

bool StoryRoom::IsHeard(const SoundRecord& sound) const {
  const std::string open_zone = GetObjectName(Get<Travel>().GetCurrentSubRoom());
  return IsNow(sound.after, sound.until) && (sound.zone.IsEmpty() || open_zone == sound.zone.text) &&
         (sound.outside.IsEmpty() || open_zone != sound.outside.text);
}

void StoryRoom::AmbienceChanges() {
  if (!room_.sounds.empty() && Get<Rooms>().GetCurrent() == name) PlayAmbience();
}

void StoryRoom::BlinkGates() {
  Gates& gates = Get<Gates>();
  for (const BlinkRecord& blink : room_.blinks)
    IsNow(blink.after, blink.until) ? gates.GrmEventLightOn(blink.gate) : gates.GrmEventLightOff(blink.gate);
}

void StoryRoom::ZoneOpened(const std::string& zone) {
  AmbienceChanges();
  StoryPlace::ZoneOpened(zone);
}

void StoryRoom::ZoneClosed(const std::string& zone) {
  AmbienceChanges();
  StoryPlace::ZoneClosed(zone);
}

void StoryRoom::Open() { GoOn(); }

void StoryRoom::Close() {
  // RoomLife is shared by the rooms, so it is ended only while this one is still current;
  // otherwise the next room may already have begun its own. Music is left whether it was being
  // heard or not.
  if (Get<Rooms>().GetCurrent() == name) Get<RoomLife>().End();
  for (const SoundRecord& sound : room_.sounds)
    if (sound.is_music) Get<Audio>().LeaveMusEnv(PathOf(sound.name));
}
