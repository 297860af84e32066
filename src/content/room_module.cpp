/*
 * Gives a place its first visit and its ambience. The first visit is a Fact that plays its steps
 * as long as its event isn't done. Complete settles the room record and subscribes to the events
 * that start or stop the tune; these, and a zone that opens or closes, lead back to PlayAmbience,
 * which works out the whole list of sounds anew.
 */
#include "content/room_module.h"

#include <algorithm>

#include "rules/mod_room.h"
#include "rules/progress.h"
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
    place.props.NeedSteps(record_.first_visit);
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

void RoomModule::room(const RoomRecord& record) {
  room_ = record;
  Add<RoomFact>(record);
}

// Every room has a first visit.
void RoomModule::Complete() {
  // Modules whose name begins with rm_ get an empty record if none was given; others stay without
  // one, and PlayAmbience does nothing for them.
  if (!room_ && name.starts_with("rm_")) room({});
  if (!room_) return;
  Names changing = room_->tune_after;
  if (!room_->tune_until.IsEmpty()) changing.push_back(room_->tune_until);
  for (const Name& event : changing) AddSubscriber(event, [this] { TurnToTune(); });
}

void RoomModule::PreOpen() {
  PlayAmbience();
  if (BeginsWithFilm()) Darken();
}

void RoomModule::PlayAmbience() {
  if (!room_) return;
  const std::string chapter = zt_global.Played().common.chapter;
  const std::string heard = room_->env.IsEmpty() ? Own() : std::string(room_->env);
  std::vector<std::string> sounds = {"audio/" + chapter + "/aud_" + heard + "_env"};
  const auto is_done = [this](const Name& event) { return Get<Progress>().IsEventDone(event); };
  // An empty tune_after lets the tune play from the start, since all_of is true for no events.
  const bool plays = !room_->tune.IsEmpty() && std::ranges::all_of(room_->tune_after, is_done) &&
                     (room_->tune_until.IsEmpty() || !is_done(room_->tune_until));
  const bool is_near = Get<Travel>().GetCurrentSubRoom() == "zz_" + std::string(room_->tune_zone);
  if (plays)
    sounds.push_back("audio/" + chapter + "/aud_" + std::string(room_->tune) +
                     (is_near ? "_zz_env" : "_rm_env"));
  Get<Audio>().EnvPlay(sounds, 1);
}

void RoomModule::TurnToTune() {
  // Events can come while the player is elsewhere, and must not replace the sound heard there.
  if (room_ && !room_->tune.IsEmpty() && Get<::room>().GetCurrent() == name) PlayAmbience();
}

void RoomModule::ZoneOpened(const std::string& zone) {
  TurnToTune();
  StoryPlace::ZoneOpened(zone);
}

void RoomModule::ZoneClosed(const std::string& zone) {
  TurnToTune();
  StoryPlace::ZoneClosed(zone);
}

void RoomModule::Open() { GoOn(); }
