/*
 * Collects what the events of a place change and keeps the place in line with the events that are
 * done. Facts fill the lists first; Build then adds the groups' share, subscribes the outcomes and
 * sets the beginning, so it has to come once and after them. From then on handlers check progress
 * and make their changes: at once, or as a fade while Happen runs. What changes in a zone is also
 * set on its small picture in the room's view.
 */
#include "content/outcomes.h"

#include <algorithm>
#include <iterator>

#include "content/check.h"
#include "content/story_place.h"
#include "interface/int_inventory.h"
#include "interface/timing.h"
#include "rules/items.h"
#include "rules/notes.h"
#include "rules/rooms.h"
#include "rules/travel.h"
#include "shared/names.h"

// The zone has to be set before this is called, as it decides which list the changes join.
void Outcome::AddLeftBy(const Steps& steps) {
  std::ranges::copy(ChangesOf(steps), std::back_inserter(Here()));
}

Outcomes::Outcomes(StoryPlace& place)
    : place_(place), scene_(place.scene), progress_(place.Get<Progress>()), groups_(progress_) {}

void Outcomes::Add(const Outcome& given) {
  Check& check = place_.Get<Check>();
  check.States(given.event, place_.name);
  for (const Name& parent : given.after) check.Needs(parent, place_.name);
  if (const std::string where = place_.ObjectOf(given.zone); where.starts_with("zz_"))
    check.Needs(where, place_.name);
  const Outcome& outcome = outcomes_.emplace_back(given);
  place_.game.AddRow({outcome.event, place_.name, {outcome.after.begin(), outcome.after.end()}});

  if (!outcome.hint.type.empty()) {
    Hint& hint = place_.Get<Hints>().hint[outcome.event] = outcome.hint;
    if (hint.room.empty()) place_.Locate(hint, outcome.zone);
  }
  if (!outcome.after.empty() && !outcome.waiting.empty()) LetWait(outcome);
  // Changes are kept in the order of adding, and Start relies on that: outcomes have to be added
  // in story order, or an object begins in the wrong state.
  for (const Changes* list : {&outcome.zone_alone, &outcome.zone_after, &outcome.room_after}) {
    changes_.insert(changes_.end(), list->begin(), list->end());
    for (const Change& change : *list)
      if (change.kind == Change::Kind::give)
        for (const std::string& item : change.names) {
          place_.game.Gives(item, outcome.event);
          if (!change.piece.empty()) place_.Get<Items>().PieceMake(item, change.piece, outcome.event);
        }
  }
}

// Splits the wait in two where that is needed. After "use_key" and "get_rope" the things show with
// "use_key", the only opener, and are enabled after both. After "use_key" and "clk_door" all are
// openers, so one Reveal after both is enough. After "get_rope" alone nothing makes them appear,
// and they are only enabled.
void Outcomes::LetWait(const Outcome& outcome) {
  const std::vector<std::string> all(outcome.after.begin(), outcome.after.end());
  std::vector<std::string> openers;
  std::ranges::copy_if(all, std::back_inserter(openers), [](const std::string& event) {
    const std::string kind = GetObjectPrefix(event);
    return kind == "use" || kind == "clk" || kind == "win";
  });
  const bool is_free_then = outcome.answers_early || openers.size() == all.size(),
             appears = !openers.empty() && !outcome.waits_in_sight;
  if (appears) ChangeAfter(openers, outcome.zone, outcome.waiting, is_free_then ? Reveal : Show);
  if (!is_free_then || outcome.waits_in_sight) ChangeAfter(all, outcome.zone, outcome.waiting, Enable);
}

bool Outcomes::AreDone(const std::vector<std::string>& events) const {
  return std::ranges::all_of(events,
                             [this](const std::string& event) { return progress_.IsEventDone(event); });
}

// Each event gets the same handler, and it acts only when all of them are done, so they can happen
// in any order. With a zone, a second handler sets the small picture in the room's view.
void Outcomes::ChangeAfter(const std::vector<std::string>& events, const std::string& zone,
                           const std::vector<std::string>& things, const ChangeWord& word) {
  const Change change = word.To(things);
  changes_.push_back(change);
  if (change.is_seen) appearing_.emplace_back(events, change);
  // Copies are captured, since the arguments are gone by the time the handler runs.
  const auto make = [=, this] {
    if (AreDone(events)) Make(change);
  };
  const auto change_in_view = [=, this] {
    if (AreDone(events)) SetInView(change, change.after);
  };
  for (const std::string& event : events) {
    place_.Get<Check>().Needs(event, place_.name);
    place_.AddSubscriber(event, make, place_.ObjectOf(zone));
    if (!zone.empty()) place_.AddSubscriber(event, change_in_view, place_.name);
  }
}

void Outcomes::Uncover(const std::string& event, const std::string& acting) {
  // What lies before a clip that acts would be seen through what it opens, and so comes after it.
  const std::vector<std::string> order = scene_.Children(scene_.Parent(acting));
  const auto acts_at = std::ranges::find(order, acting);
  for (const auto& [events, reveal] : appearing_) {
    // The event is still playing and not yet done in the progress, so it is counted as done here.
    const auto is_done = [&](const std::string& each) {
      return each == event || progress_.IsEventDone(each);
    };
    if (std::ranges::find(events, event) == events.end() || !std::ranges::all_of(events, is_done)) continue;
    for (const std::string& thing : reveal.names) {
      if (GetObjectPrefix(thing) != "spr") continue;  // a puzzle comes by itself
      // Skips what comes after the acting clip among its parent's children. With the order
      // "spr_a", "anm_lid", "spr_b" and "anm_lid" acting, "spr_a" is uncovered now and "spr_b"
      // isn't. A thing with another parent isn't in that order and is uncovered.
      if (std::find(acts_at, order.end(), thing) != order.end()) continue;
      // Only the look comes early. Input is left as it is, and the change itself follows from its
      // handler when the event is done.
      scene_[thing].active = true;
      scene_.Animate(thing, &Properties::alp, {{appear_time, Ease::linear, 1}});
    }
  }
  const TogetherRecord* group = groups_.CompletedBy(event, true);
  if (group && !group->glow.IsEmpty()) place_.stage.Fade(Hide(group->glow));
  for (const Change& change : NoLongerAlone(event, true)) place_.stage.Fade(change);
}

Change Outcomes::GoneAfterAll(const std::string& thing, const std::string& event) {
  shared_by_[thing].push_back(event);
  Change gone = Delete.To({thing});
  // Asks for the list when the change is about to be made, not now, so events that share the thing
  // and are added later count too. If "use_a" and "use_b" share a key, the change of "use_a" isn't
  // due while "use_b" is open. It holds `this`, so the change mustn't outlive these outcomes.
  gone.is_due = [this, thing] { return AreDone(shared_by_[thing]); };
  return gone;
}

void Outcomes::LeadsTo(const std::string& room, const std::vector<std::string>& opened_by,
                       const std::string& gate) {
  const auto& rooms = place_.game.room_names;
  if (std::ranges::find(rooms, room) == rooms.end()) return;  // still to come
  // "rm_attic" gives "opn_attic": the visit is an event of its own, which waits for the openers
  // and has the gate as its hint.
  const std::string visit = "opn_" + GetObjectName(room);
  place_.game.AddRow({visit, place_.name, opened_by});
  place_.Get<Hints>().hint[visit] = {.type = "click", .room = place_.name, .clk_place = gate};
}

void Outcomes::Build() {
  // What opens only with a whole group can't wait for a part of it.
  for (const Outcome& outcome : outcomes_)
    for (const Name& earlier : outcome.after)
      for (const std::string& other : groups_.With(earlier))
        if (other != outcome.event &&
            std::ranges::find(outcome.after, other, &Name::text) == outcome.after.end())
          place_.Get<Check>().Report(place_.name, outcome.event, "doesn't wait for " + other);
  for (TogetherRecord& group : groups_.All()) {
    place_.props.NeedSteps(group.open);
    place_.props.NeedSteps(group.then, group.events.back());
    // Comes before the lists are copied below, because it adds to one of them.
    AddLeftBy(group);
    for (const Changes* list : {&group.zone_after, &group.room_after}) {
      changes_.insert(changes_.end(), list->begin(), list->end());
      // Any event of the group can be the last to happen, so an item that the group gives is told
      // for each of them.
      for (const Change& change : *list)
        if (change.kind == Change::Kind::give)
          for (const std::string& item : change.names)
            for (const Name& event : group.events) place_.game.Gives(item, event);
    }
    // What happens elsewhere changes this place, too.
    for (const Name& event : group.events) {
      place_.Get<Check>().Needs(event, place_.name);
      // An event of another place gets an empty outcome here. It changes nothing itself, but its
      // handlers make the group's changes when it completes the group.
      if (std::ranges::none_of(outcomes_, [&](const Outcome& own) { return event == own.event; }))
        outcomes_.push_back({.event = event});
    }
  }
  for (const Outcome& outcome : outcomes_) Subscribe(outcome);
  place_.props.NeedChanged(changes_);
  // Last, as it needs the changes of all outcomes and groups.
  Start();
}

// They stay where the last event happens.
void Outcomes::AddLeftBy(TogetherRecord& group) const {
  const auto last = std::ranges::find(outcomes_, std::string(group.events.back()), &Outcome::event);
  Changes& here = last == outcomes_.end() || last->zone.empty() ? group.room_after : group.zone_after;
  std::ranges::copy(ChangesOf(group.open), std::back_inserter(here));
}

// Until its first change an object stands as that change finds it. What acts isn't seen before it plays,
// though a later step hides it.
void Outcomes::Start() {
  // Backwards, so that the earliest change of an object is applied last and wins. If a picture is
  // shown by the first event and hidden by the second, the state before hiding is set first,
  // visible, and then the state before showing, hidden: it begins hidden.
  for (auto change = changes_.rbegin(); change != changes_.rend(); ++change) {
    if (!change->before) continue;
    for (const std::string& object : change->names)
      if (scene_[object].look != "acts") change->before(scene_, object);
    SetInView(*change, change->before);
  }
}

// An event gets up to three handlers: one bound to no place for the items, one for its zone, if it
// has one, and one for the room.
void Outcomes::Subscribe(const Outcome& outcome) {
  const auto when_done = [this, &outcome](void (Outcomes::*change)(const Outcome&)) {
    return [this, &outcome, change] {
      if (progress_.IsEventDone(outcome.event)) (this->*change)(outcome);
    };
  };
  place_.AddSubscriber(outcome.event, when_done(&Outcomes::ChangeItems));
  if (!outcome.zone.empty())
    place_.AddSubscriber(outcome.event, when_done(&Outcomes::ChangeZone), place_.ObjectOf(outcome.zone));
  place_.AddSubscriber(outcome.event, when_done(&Outcomes::ChangeView), place_.name);
}

// Uses Apply and not Make: items don't fade, even while the player watches.
void Outcomes::ChangeItems(const Outcome& outcome) {
  for (const Changes& changes : {ZoneAfter(outcome), RoomAfter(outcome)})
    for (const Change& change : changes)
      if (change.IsOfItems()) place_.stage.Apply(change);
}

void Outcomes::ChangeZone(const Outcome& outcome) {
  // What the group puts back comes first, so that the changes after it have the last word on the
  // same object.
  for (const Change& change : NoLongerAlone(outcome.event)) Make(change);
  for (const Change& change : ZoneAfter(outcome))
    if (!change.IsOfItems()) Make(change);
  // What was the last thing to do in a minigame leads back to the room.
  const std::string zone = place_.ObjectOf(outcome.zone);
  // True only where the zone is a room of its own; a zone that opens over the room is checked in
  // ChangeView.
  if (place_.Get<Travel>().GetCurrentRoom() == zone) CheckZz(outcome.zone);
}

void Outcomes::ChangeView(const Outcome& outcome) {
  for (const Change& change : NoLongerAlone(outcome.event)) SetInView(change, change.after);
  for (const Change& change : ZoneAfter(outcome)) SetInView(change, change.after);
  for (const Change& change : RoomAfter(outcome))
    if (!change.IsOfItems()) Make(change);
  CheckZz(outcome.zone);
}

// Of a zone or a minigame.
bool Outcomes::IsFinished(const std::string& zone) const {
  return !staying_zones_.contains(zone) && std::ranges::all_of(outcomes_, [&](const Outcome& outcome) {
    if (outcome.zone == zone) return progress_.IsEventDone(outcome.event);
    return ZoneAround(outcome.zone) != zone || IsFinished(outcome.zone);
  });
}

// That its gate lies in, unless that is the room.
std::string Outcomes::ZoneAround(const std::string& zone) const {
  std::string space = place_.Gate(zone);
  while (!space.empty() && !space.starts_with("zz_")) space = scene_.Parent(space);
  return GetObjectName(space);
}

void Outcomes::CheckZz(const std::string& zone) {
  if (zone.empty() || !IsFinished(zone)) return;
  // Has to be asked before the gate is deleted, since the search starts from the gate. The check
  // then goes outwards, because closing an inner zone can finish the one around it, and ends at
  // the room.
  const std::string around = ZoneAround(zone);
  scene_.Delete(place_.Gate(zone));
  Leave(place_.ObjectOf(zone));
  CheckZz(around);
}

// What was done last is seen before the place closes, and what was taken has arrived in the bar: a press for
// another thing beside it would hit the room. It also waits for who reads a note or looks round elsewhere.
void Outcomes::Leave(const std::string& zone) {
  // Looks again every 0.4 seconds until nothing hinders it. If the player has left the zone by
  // then, neither branch applies and nothing is closed.
  place_.Get<Timing>().DelayFunc(0.4, [=, this] {
    Travel& travel = place_.Get<Travel>();
    const bool only_looks_round = place_.Get<Rooms>().GetCurrent() != travel.GetCurrentRoom();
    const bool is_room = travel.GetCurrentRoom() == zone;
    if (only_looks_round || travel.IsMoving() || place_.Get<int_inventory>().IsReceiving() ||
        !place_.Get<Notes>().NoteIsClose())
      return Leave(zone);
    if (is_room) {
      place_.Get<Interface>().PlaceComesByItself();
      travel.GotoRoom(place_.name);
    } else if (travel.GetCurrentSubRoom() == zone) {
      travel.ShutSubRoom();
    }
  });
}

void Outcomes::Happen(const std::string& event) {
  const bool was_watched = std::exchange(is_watched_, true);  // one event may lead to another
  place_.Get<Progress>().Happened(event);
  // Back to the former value, not to false: after a nested event the changes of the outer one
  // still fade.
  is_watched_ = was_watched;
}

void Outcomes::Make(const Change& change) {
  is_watched_ ? place_.stage.Fade(change) : place_.stage.Apply(change);
}

void Outcomes::SetInView(const Change& change, const Change::Set& set) {
  if (!change.is_seen || !set) return;
  for (const std::string& thing : change.names) {
    const std::string small = place_.props.InView(thing);
    set(scene_, small);
    // After the set, which may have switched input on: a small picture is only looked at, and the
    // press belongs to the gate it lies in.
    scene_[small].input = false;
  }
}

// --- Groups: an event changes what the whole group does as soon as that is complete.

Changes Outcomes::ZoneAfter(const Outcome& outcome) const {
  Changes after;
  if (const TogetherRecord* group = groups_.CompletedBy(outcome.event))
    after = group->zone_after;
  else if (groups_.Of(outcome.event))
    after = outcome.zone_alone;
  after.insert(after.end(), outcome.zone_after.begin(), outcome.zone_after.end());
  return after;
}

Changes Outcomes::RoomAfter(const Outcome& outcome) const {
  Changes after = outcome.room_after;
  if (const TogetherRecord* group = groups_.CompletedBy(outcome.event))
    after.insert(after.begin(), group->room_after.begin(), group->room_after.end());
  return after;
}

// How what stood there only while the event's group was incomplete stands again.
Changes Outcomes::NoLongerAlone(const std::string& event, bool happens_now) const {
  const TogetherRecord* group = groups_.CompletedBy(event, happens_now);
  Changes back;
  for (const Outcome& member : outcomes_)
    for (const Change& alone : member.zone_alone)
      if (group && alone.before && groups_.Of(member.event) == group)
        back.insert(back.begin(), {.names = alone.names, .after = alone.before, .is_seen = alone.is_seen});
  return back;
}
