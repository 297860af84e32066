#include "content/story_place.h"

#include <algorithm>

#include "content/check.h"
#include "content/puzzle_module.h"
#include "interface/int_inventory.h"
#include "interface/int_lock.h"
#include "interface/int_popup.h"
#include "interface/mod_interface.h"
#include "interface/timing.h"
#include "rules/composite_items.h"
#include "rules/gates.h"
#include "rules/items.h"
#include "rules/mod_room.h"
#include "rules/progress.h"
#include "rules/remarks.h"
#include "rules/replays.h"
#include "rules/travel.h"
#include "shared/audio.h"
#include "shared/names.h"

std::string StoryPlace::Own() const { return GetObjectName(name); }
std::string StoryPlace::Where(const std::string& zone) const { return zone.empty() ? Own() : zone; }
std::string StoryPlace::ObjectOf(const std::string& zone) const {
  const std::string minigame = "mg_" + zone;
  return hub.Find<Place>(minigame) ? minigame : "zz_" + zone;
}
std::string StoryPlace::Gate(const std::string& zone) const {
  return "g" + GetObjectPrefix(ObjectOf(zone)) + "_" + Own() + "_" + zone;
}

void StoryPlace::Init() {
  placeholders_ = std::make_unique<Placeholders>(scene, name);
  is_drawn_ = scene.Exists(View());
  MakeView();
  Describe();
  Complete();
  for (const auto& fact : facts_) fact->MakePlaces();
  for (const auto& fact : facts_) fact->Make();
  for (const TogetherRecord& group : groups_) {
    NeedSteps(group.open);
    NeedSteps(group.then);
    for (const Changes* list : {&group.zone_after, &group.room_after})
      changes_.insert(changes_.end(), list->begin(), list->end());
    // What happens elsewhere changes this place, too.
    for (const Name& event : group.events) {
      Get<Check>().Needs(event, name);
      if (std::ranges::none_of(outcomes_, [&](const Outcome& own) { return event == own.event; }))
        outcomes_.push_back({.event = event});
    }
  }
  for (const Outcome& outcome : outcomes_) Subscribe(outcome);
  MakeChanged(changes_);
  Start(changes_);

  const std::string decoration = "obj_" + Own() + "_anim";
  AddSubscriber(
      "update_performance_mode",
      [this, decoration] { scene[decoration].active = platform.settings["performance_mode"] != 1; }, name);
}

void StoryPlace::MakeView() {
  Need(Kind::sprite, name, "room", name);
  Need(Kind::plain, "obj_" + Own() + "_gates", "");
}

bool StoryPlace::IsShown() const {
  return Get<room>().GetCurrent() == name && Get<CompositeItems>().GetCurrentInv().empty();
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

// --- Objects

void StoryPlace::Need(Kind kind, const std::string& object, const std::string& look, const std::string& title,
                      const std::string& beside) {
  if (object.empty()) return;
  const bool missing = !scene.Exists(object);
  Get<Check>().Names(object, name, missing && is_drawn_);
  if (!title.empty()) NeedText(title);
  if (missing && placeholders_) placeholders_->Need(kind, object, look, title, beside);
}

std::string StoryPlace::NeedInView(const std::string& thing) {
  const std::string small = InView(thing);
  if (is_drawn_)
    Get<Check>().Names(small, name, false);
  else
    Need(Kind::sprite, small, "small");
  return small;
}

void StoryPlace::NeedSteps(const Steps& steps) {
  for (const Step& step : steps) {
    NeedSteps(step.inside);
    if (step.prepare) step.prepare(*this);
    MakeChanged(step.changes);
    const std::string prefix = GetObjectPrefix(step.names);
    if (prefix == "anm" || prefix == "vid") {
      Need(Kind::clip, step.names, "clip");
      scene[step.names].alp = 0;  // playing shows it
    } else if (prefix == "bbt" || prefix == "str") {
      NeedText(step.names);
    } else if (prefix == "get") {
      Get<Check>().Needs(step.names, name);
    } else if (prefix == "rm" || prefix == "ho" || prefix == "mg") {
      Get<Check>().NeedsPlace(step.names, name);
    }
  }
}

void StoryPlace::NeedText(const std::string& id) { Get<Check>().NeedsText(id, name); }

void StoryPlace::Press(const std::string& object, CursorId cursor, Action press, const std::string& title) {
  targets_.insert(object);
  Object& pressed = scene[object];
  pressed.input = true;
  pressed.event_mdown = std::move(press);
  pressed.event_menter = [this, cursor, title] {
    Get<Cursors>().SetCursor(cursor);
    if (!title.empty()) Get<int_popup>().PopupShow(title);
  };
  pressed.event_mleave = [this] {
    Get<Cursors>().SetCursor(CURSOR_DEFAULT);
    Get<int_popup>().PopupHide();
  };
}

void StoryPlace::PressGate(const std::string& gate, CursorId cursor, Action press, const std::string& title) {
  Press(gate, cursor, std::move(press));
  scene[gate].event_menter = [=, this] { Get<Gates>().GateMouseEnter(cursor, title, gate); };
  scene[gate].event_mleave = [this, gate] { Get<Gates>().GateMouseLeave(gate); };
  const std::string light = gate + "_focus";
  Get<Check>().Names(light, name, false);
  if (scene.Exists(light) || !is_drawn_) return;
  const Size size = scene.DrawSize(gate);
  Object& made = scene.Create(Kind::sprite, light);
  made.look = "gleam";
  made.draw_width = size.w;
  made.draw_height = size.h;
  made.blendmode = 2;
  made.alp = 0;
  scene.Attach(light, gate);
}

// --- Events

void StoryPlace::Event(const Outcome& given) {
  Get<Check>().States(given.event, name);
  for (const Name& parent : given.after) Get<Check>().Needs(parent, name);
  const Outcome& outcome = outcomes_.emplace_back(given);
  game.AddRow({outcome.event, name, {outcome.after.begin(), outcome.after.end()}});

  if (!outcome.hint.type.empty()) {
    Hint& hint = Get<Hints>().hint[outcome.event] = outcome.hint;
    Locate(hint, outcome.zone);
  }
  std::vector<std::string> openers;
  for (const std::string parent : outcome.after)
    if (const std::string kind = GetObjectPrefix(parent); kind == "use" || kind == "clk" || kind == "win")
      openers.push_back(parent);
  if (!openers.empty())
    AppearAfter(openers, outcome.zone, outcome.waiting, outcome.waits_in_sight ? Enable : Reveal);
  for (const Changes* list : {&outcome.zone_alone, &outcome.zone_after, &outcome.room_after}) {
    changes_.insert(changes_.end(), list->begin(), list->end());
    for (const Change& change : *list)
      if (change.kind == Change::Kind::give)
        for (const std::string& item : change.names) {
          game.Gives(item, outcome.event);
          if (!change.piece.empty()) Get<Items>().PieceMake(item, change.piece, outcome.event);
        }
  }
}

void StoryPlace::LeadsTo(const std::string& room, const std::string& opened_by, const std::string& gate) {
  if (std::ranges::find(game.room_names, room) == game.room_names.end()) return;  // still to come
  const std::string visit = "opn_" + GetObjectName(room);
  game.AddRow({visit, name, {opened_by}});
  Get<Hints>().hint[visit] = {.type = "click", .room = name, .clk_place = gate};
}

Change StoryPlace::GoneAfterAll(const std::string& thing, const std::string& event) {
  shared_by_[thing].push_back(event);
  const auto go = [this](Scene&, const std::string& shared) {
    const auto& events = shared_by_[shared];
    if (std::ranges::all_of(events, [this](const std::string& e) { return Get<Progress>().IsEventDone(e); }))
      scene.Delete(shared);
  };
  return {.names = {thing}, .after = go};
}

void StoryPlace::AppearAfter(const std::vector<std::string>& events, const std::string& zone,
                             const std::vector<std::string>& things, const ChangeWord& word) {
  const Change reveal = word.To(things);
  changes_.push_back(reveal);
  const auto are_done = [this, events] {
    return std::ranges::all_of(
        events, [this](const std::string& event) { return Get<Progress>().IsEventDone(event); });
  };
  const auto appear = [=, this] {
    if (are_done()) Apply(reveal);
  };
  const auto appear_in_view = [=, this] {
    if (are_done()) SetInView(reveal, reveal.after);
  };
  for (const std::string& event : events) {
    Get<Check>().Needs(event, name);
    AddSubscriber(event, appear, zone.empty() ? name : ObjectOf(zone));
    if (!zone.empty()) AddSubscriber(event, appear_in_view, name);
  }
}

void StoryPlace::GoneAfter(const std::string& event, const std::string& thing) {
  Get<Check>().Needs(event, name);
  AddSubscriber(
      event,
      [this, event, thing] {
        if (Get<Progress>().IsEventDone(event)) scene.Delete(thing);
      },
      name);
}

// Items change at once, wherever the player is; the objects of a zone and of the room when their place is on
// the screen. An event that has only begun, such as a puzzle, changes nothing yet.
void StoryPlace::Subscribe(const Outcome& outcome) {
  const auto when_done = [this, &outcome](void (StoryPlace::*change)(const Outcome&)) {
    return [this, &outcome, change] {
      if (Get<Progress>().IsEventDone(outcome.event)) (this->*change)(outcome);
    };
  };
  AddSubscriber(outcome.event, when_done(&StoryPlace::ChangeItems));
  if (!outcome.zone.empty())
    AddSubscriber(outcome.event, when_done(&StoryPlace::ChangeZone), ObjectOf(outcome.zone));
  AddSubscriber(outcome.event, when_done(&StoryPlace::ChangeView), name);
}

void StoryPlace::ChangeItems(const Outcome& outcome) {
  for (const Changes& changes : {ZoneAfter(outcome), RoomAfter(outcome)})
    for (const Change& change : changes)
      if (change.IsOfItems()) Apply(change);
}

void StoryPlace::ChangeZone(const Outcome& outcome) {
  const Changes alone = NoLongerAlone(outcome);
  for (auto change = alone.rbegin(); change != alone.rend(); ++change)
    for (const std::string& object : change->names)
      if (change->before) change->before(scene, object);
  for (const Change& change : ZoneAfter(outcome))
    if (!change.IsOfItems()) Apply(change);
  // What was the last thing to do in a minigame leads back to the room.
  const std::string zone = ObjectOf(outcome.zone);
  if (Get<Travel>().GetCurrentRoom() == zone) Get<Progress>().CheckZz(name, zone);
}

void StoryPlace::ChangeView(const Outcome& outcome) {
  for (const Change& change : NoLongerAlone(outcome)) SetInView(change, change.before);
  for (const Change& change : ZoneAfter(outcome)) SetInView(change, change.after);
  for (const Change& change : RoomAfter(outcome))
    if (!change.IsOfItems()) Apply(change);
  if (!outcome.zone.empty()) Get<Progress>().CheckZz(name, ObjectOf(outcome.zone));
}

std::vector<std::string> StoryPlace::ZoneEvents(const std::string& zone) const {
  std::vector<std::string> events;
  if (staying_zones_.contains(GetObjectName(zone))) return events;
  for (const Outcome& outcome : outcomes_)
    if (!outcome.zone.empty() && ObjectOf(outcome.zone) == zone) events.push_back(outcome.event);
  return events;
}

// --- Changes

void StoryPlace::Apply(const Change& change) {
  for (const std::string& changed : change.names) {
    switch (change.kind) {
      case Change::Kind::set:
        change.after(scene, changed);
        break;
      case Change::Kind::destroy:
        scene.Delete(changed);
        break;
      case Change::Kind::give:
        Get<Items>().ItemAdd(changed, change.flies);
        break;
      case Change::Kind::remove:
        Get<int_inventory>().InventoryItemRemove("inv_" + changed);
        break;
    }
  }
}

// What lies in a zone is drawn small in the room's view of it.
std::string StoryPlace::InView(const std::string& thing) const {
  return "spr_" + Own() + "_" + GetObjectName(thing);
}

void StoryPlace::SetInView(const Change& change, const Change::Set& set) {
  if (!change.is_seen || !set) return;
  for (const std::string& thing : change.names) {
    set(scene, InView(thing));
    scene[InView(thing)].input = false;
  }
}

void StoryPlace::MakeChanged(const Changes& changes) {
  for (const Change& change : changes) {
    for (const std::string& changed : change.names) {
      if (change.kind == Change::Kind::give) {
        Get<Items>().ItemMake(changed);
        Get<Check>().Gives(changed, name);
        if (!change.flies.empty())
          Get<Check>().Names(change.flies, name, is_drawn_ && !scene.Exists(change.flies));
      } else if (change.kind == Change::Kind::remove) {
        Get<Check>().Uses(changed, name);
      } else if (change.kind == Change::Kind::set) {
        Need(Kind::sprite, changed, "open");
        const bool lies_in_zone = scene.Parent(changed).starts_with("zz_") &&
                                  GetObjectPrefix(changed) == "spr" && scene[changed].look != "note";
        if (change.is_seen && (lies_in_zone || is_drawn_)) NeedInView(changed);
      } else {
        const bool is_small = GetObjectName(changed).starts_with(Own() + "_");
        Get<Check>().Names(changed, name, is_drawn_ && !is_small && !scene.Exists(changed));
      }
    }
  }
}

// Until its first change an object stands as that change finds it.
void StoryPlace::Start(const Changes& changes) {
  for (auto change = changes.rbegin(); change != changes.rend(); ++change) {
    if (!change->before) continue;
    for (const std::string& object : change->names) change->before(scene, object);
    SetInView(*change, change->before);
  }
}

// --- Groups

const TogetherRecord* StoryPlace::GroupOf(const std::string& event) const {
  for (const TogetherRecord& group : groups_)
    if (std::ranges::find(group.events, event, &Name::text) != group.events.end()) return &group;
  return nullptr;
}

bool StoryPlace::IsComplete(const TogetherRecord& group, const std::string& about_to_happen) const {
  return std::ranges::all_of(group.events, [&](const Name& event) {
    return event == about_to_happen || Get<Progress>().IsEventDone(event);
  });
}

// An event of a group changes what the whole group does as soon as that is complete.
Changes StoryPlace::ZoneAfter(const Outcome& outcome) const {
  Changes after;
  if (const TogetherRecord* group = GroupOf(outcome.event))
    after = IsComplete(*group) ? group->zone_after : outcome.zone_alone;
  after.insert(after.end(), outcome.zone_after.begin(), outcome.zone_after.end());
  return after;
}

Changes StoryPlace::RoomAfter(const Outcome& outcome) const {
  Changes after = outcome.room_after;
  const TogetherRecord* group = GroupOf(outcome.event);
  if (group && IsComplete(*group))
    after.insert(after.begin(), group->room_after.begin(), group->room_after.end());
  return after;
}

// What stood there only while the event's group was incomplete.
Changes StoryPlace::NoLongerAlone(const Outcome& outcome) const {
  const TogetherRecord* group = GroupOf(outcome.event);
  if (!group || !IsComplete(*group)) return {};
  Changes alone;
  for (const Outcome& member : outcomes_)
    if (GroupOf(member.event) == group)
      alone.insert(alone.end(), member.zone_alone.begin(), member.zone_alone.end());
  return alone;
}

std::vector<std::string> StoryPlace::Events() {
  Describe();
  std::vector<std::string> events;
  for (const auto& fact : facts_) events.push_back(fact->event);
  return events;
}

// --- How things happen

void StoryPlace::RunSteps(const Steps& steps, Action end) {
  if (steps.empty()) {
    if (end) end();
    return;
  }
  const Steps rest(steps.begin() + 1, steps.end());
  steps.front().run(*this, [this, rest, end = std::move(end)] { RunSteps(rest, end); });
}

Action StoryPlace::Unlocked(Action next) {
  int_lock& lock = Get<int_lock>();
  const bool was_locked = scene["obj_int_lock"].input;
  lock.Lock(false);
  return [&lock, was_locked, next = std::move(next)] {
    lock.Lock(was_locked);
    next();
  };
}

void StoryPlace::PlayClip(const std::string& clip, const std::string& sound, Action end) {
  const bool is_film = scene[clip].look == "film";
  const auto show_interface = [this, is_film](bool on) {
    if (is_film) Get<interface>().InterfaceSetVisible(on);
  };
  const auto over = [=, this, end = std::move(end)] {
    scene[clip].alp = 0;
    if (is_film) Get<Audio>().StopAudio("sfx", sound, 0.6);
    show_interface(true);
    end();
  };
  show_interface(false);
  const bool appears = scene[clip].alp == 0;
  Get<Timing>().AnimPlay(clip, over, sound);
  if (appears) scene.Animate(clip, &Properties::alp, {{0, Ease::linear, 0}, {0.25, Ease::linear, 1}});
}

void StoryPlace::PlayThen(const Steps& plays, const std::string& event, const Steps& then) {
  Steps all = plays, after = then;
  const TogetherRecord* group = GroupOf(event);
  if (group && IsComplete(*group, event)) {
    all.insert(all.end(), group->open.begin(), group->open.end());
    after.insert(after.end(), group->then.begin(), group->then.end());
  }
  if (all.empty()) return Happened(event, after);
  Get<int_lock>().Lock(true);
  ++under_way_;
  RunSteps(all, [=, this] {
    --under_way_;
    Get<int_lock>().Lock(false);
    Happened(event, after);
  });
}

void StoryPlace::Happened(const std::string& event, const Steps& then) {
  if (Get<Replays>().Win(event)) return;
  Get<Progress>().Happened(event);
  ++under_way_;
  RunSteps(then, [this] {
    --under_way_;
    GoOn();
  });
}

void StoryPlace::Do(const std::string& event) {
  if (Get<Progress>().IsEventDone(event)) return;
  for (const auto& fact : facts_)
    if (fact->event == event) return fact->Do();
}

void StoryPlace::GoOn() {
  if (under_way_ > 0 || !IsShown()) return;
  for (const auto& fact : facts_)
    if (fact->GoOn()) return;
}

// --- Puzzles

PuzzleModule* StoryPlace::PuzzleOf(const std::string& event) const {
  for (const auto& fact : facts_)
    if (fact->event == event) return fact->Puzzle();
  return nullptr;
}

void StoryPlace::Load() {
  for (const auto& fact : facts_)
    if (PuzzleModule* puzzle = fact->Puzzle()) puzzle->Load();
}

void StoryPlace::Skip(const std::string& event) {
  if (PuzzleModule* puzzle = PuzzleOf(event)) puzzle->Skip(event);
}

void StoryPlace::Reset(const std::string& event) {
  if (PuzzleModule* puzzle = PuzzleOf(event)) puzzle->Reset(event);
}

bool StoryPlace::BeginsWithFilm() const {
  for (const auto& fact : facts_)
    if (const Steps* steps = fact->Due()) return !steps->empty() && steps->front().names.starts_with("film_");
  return false;
}

void StoryPlace::Left(const std::string& zone) {
  for (const auto& fact : facts_) fact->Left(zone);
}

void StoryPlace::ZoneClosed(const std::string& zone) {
  Left(GetObjectName(zone));
  GoOn();
}

void StoryPlace::UseItem(const std::string& item) {
  for (const auto& fact : facts_)
    if (fact->UseItem(item)) return;
  // Where nothing answers a press, nothing answers a drop either.
  if (targets_.contains(platform.input().Hovered())) Get<Remarks>().WrongApply();
}
