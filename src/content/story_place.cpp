/*
 * Builds a place from its facts and passes what happens there on to them. Init collects the facts
 * through Describe and Complete, lets them make their places and parts, and builds the outcomes
 * last. From then on GoOn and UseItem walk through facts_ in order until one fact answers, while
 * ZoneLeft tells them all. What is done is read from Progress, and what is open from Travel and
 * Rooms, so the place keeps no copy of either.
 */
#include "content/story_place.h"

#include <algorithm>
#include <iterator>

#include "content/check.h"
#include "content/puzzle_module.h"
#include "interface/interface.h"
#include "rules/composite_items.h"
#include "rules/items.h"
#include "rules/key_tasks.h"
#include "rules/notes.h"
#include "rules/progress.h"
#include "rules/remarks.h"
#include "rules/rooms.h"
#include "rules/travel.h"
#include "shared/names.h"
#include "shared/profile.h"

std::string StoryPlace::Own() const { return GetObjectName(name); }
std::string StoryPlace::Where(const std::string& zone) const { return zone.empty() ? Own() : zone; }
// A minigame known to the hub goes before a zone: "mgstar" gives "mg_mgstar" if there is such a
// place, otherwise "zz_mgstar".
std::string StoryPlace::ObjectOf(const std::string& zone) const {
  if (zone.empty()) return name;
  const std::string minigame = "mg_" + zone;
  return hub.Find<Place>(minigame) ? minigame : "zz_" + zone;
}
std::string StoryPlace::Gate(const std::string& zone) const { return GateTo(name, ObjectOf(zone)); }

void StoryPlace::Init() {
  props.Begin();
  MakeView();
  Describe();
  Complete();
  // Two rounds, so that each fact's Make comes after the MakePlaces of all facts, also of those
  // stated later. The outcomes are built only when every Make has had its turn to add to them.
  for (const auto& fact : facts_) fact->MakePlaces();
  for (const auto& fact : facts_) fact->Make();
  outcomes.Build();
}

void StoryPlace::MakeView() {
  props.Need(Kind::sprite, name, "room", name);
  props.Need(Kind::plain, "obj_" + Own() + "_gates", "");
}

bool StoryPlace::IsShown() const {
  return Get<Rooms>().GetCurrent() == name && Get<CompositeItems>().GetCurrentInv().empty() &&
         Get<Interface>().GetIntShown() != "int_map";
}

bool StoryPlace::IsNow(const Names& after, const Name& until) const {
  const auto is_done = [this](const Name& event) { return Get<Progress>().IsEventDone(event); };
  // With no events in `after`, the time has begun from the start. For after {a, b} and until c it
  // lasts while a and b are done and c isn't.
  return std::ranges::all_of(after, is_done) && (until.IsEmpty() || !is_done(until));
}

bool StoryPlace::IsSeen(const std::string& zone) const {
  const std::string open_zone = Get<Travel>().GetCurrentSubRoom();
  if (zone.empty()) return open_zone.empty() && IsShown();
  // With no zone open the current room is compared, so a minigame that is itself the current room
  // counts as seen.
  return ObjectOf(zone) == (open_zone.empty() ? Get<Rooms>().GetCurrent() : open_zone);
}

void StoryPlace::Locate(Hint& hint, const std::string& zone) const {
  hint.room = name;
  if (zone.empty()) return;
  hint.zz = ObjectOf(zone);
  hint.zz_gate = Gate(zone);
}

void StoryPlace::still_to_come(const Names& names) {
  for (const Name& later : names) Get<Check>().StillToCome(later);
}

// A module is made for this call alone and only Describe runs on it, so facts that Complete would
// add aren't listed. The names are copied out before the module and its facts are gone.
std::vector<std::string> StoryPlace::EventsOf(Hub& hub, const std::string& place) {
  const std::unique_ptr<Module> module = MakerOf(place)(hub);
  module->name = place;
  std::vector<std::string> events;
  StoryPlace* story = dynamic_cast<StoryPlace*>(module.get());
  if (!story) return events;
  story->Describe();
  for (const auto& fact : story->facts_)
    if (fact->CanHappen()) events.push_back(fact->event);
  return events;
}

void StoryPlace::Do(const std::string& event) {
  if (Get<Progress>().IsEventDone(event)) return;
  if (Fact* fact = Find(event)) fact->Do();
}

void StoryPlace::TellWhatIsMissing() {
  for (const auto& fact : facts_)
    if (!Get<Progress>().IsEventDone(fact->event) && fact->TellWhatIsMissing()) return;
}

bool StoryPlace::TellWhatIsMissing(const std::string& event) {
  Fact* fact = Find(event);
  return fact && fact->TellWhatIsMissing();
}

Fact* StoryPlace::DueAt(Point at) const {
  const auto due = std::ranges::find_if(facts_, [at](const auto& fact) { return fact->IsDueAt(at); });
  return due == facts_.end() ? nullptr : due->get();
}

void StoryPlace::GlowWith(const std::string& event) {
  const TogetherRecord* group = outcomes.GetGroups().Of(event);
  if (!group) return;
  for (const std::string other : group->events)
    if (Fact* fact = other == event ? nullptr : Find(other)) fact->Glow();
}

std::vector<std::string> StoryPlace::LaidOn(const std::string& picture) const {
  std::vector<std::string> all;
  for (const auto& fact : facts_) std::ranges::copy(fact->LaidOn(picture), std::back_inserter(all));
  return all;
}

// Nothing starts while steps are under way or the place isn't shown. The task is told only when no
// fact had anything to start.
void StoryPlace::GoOn() {
  if (playback.IsUnderWay() || !IsShown()) return;
  for (const auto& fact : facts_)
    if (fact->GoOn()) return;
  Get<KeyTasks>().KeyTaskTell();
}

Fact* StoryPlace::Find(const std::string& event) const {
  const auto found = std::ranges::find(facts_, event, [](const auto& fact) { return fact->event; });
  return found == facts_.end() ? nullptr : found->get();
}

void StoryPlace::Load() {
  for (const auto& fact : facts_)
    if (PuzzleModule* puzzle = fact->Puzzle()) puzzle->Load();
}

void StoryPlace::ShowSolved(const std::string& event) {
  const Fact* fact = Find(event);
  if (PuzzleModule* puzzle = fact ? fact->Puzzle() : nullptr) puzzle->ShowSolved(event);
}

// The first fact that is due decides, even if a later one would start with a film; empty steps
// count as no film.
bool StoryPlace::BeginsWithFilm() const {
  for (const auto& fact : facts_)
    if (const Steps* steps = fact->Due("opn_" + Own()))
      return !steps->empty() && steps->front().names.starts_with("film_");
  return false;
}

void StoryPlace::Shade(double light, double seconds) {
  const double time = scene[name].active ? seconds : 0;  // none passes behind an open zone
  scene.Animate(name, color_rgb, {{time, Ease::accelerate, light, light, light}});
  Get<Interface>().InterfaceSetVisible(light > 0, seconds);
}

bool StoryPlace::LookAt(const std::string& thing) {
  return zt_global.Played().common.looked_at.insert(thing).second;
}

void StoryPlace::ZoneLeft(const std::string& zone) {
  for (const auto& fact : facts_) fact->Left(GetObjectName(zone));
}

void StoryPlace::UseItem(const std::string& item) {
  if (!Get<Notes>().NoteIsClose()) return;  // it has opened over what was in the hand
  for (const auto& fact : facts_)
    if (fact->UseItem(item)) return;
  // Where nothing answers a press, it is only told that it belongs here.
  const std::string reached = Get<Items>().DroppedOn(item);
  if (!IsInView(reached) || CallFor(item)) return;
  const Object& under = scene[reached];
  if (under.event_mdown || under.event_mup) Get<Remarks>().WrongApply();
}

bool StoryPlace::CallFor(const std::string& item) {
  return std::ranges::any_of(facts_, [&](const auto& fact) { return fact->CallFor(item); });
}

// Climbs from parent to parent until it meets the view or "zt_level_internal"; a chain that runs
// out before that, or an empty name, means out of view.
bool StoryPlace::IsInView(std::string object) const {
  while (!object.empty() && object != View() && object != "zt_level_internal") object = scene.Parent(object);
  return !object.empty();
}
