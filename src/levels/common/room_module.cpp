/*
 * Turns a room's records into live play and into handlers that can rebuild a saved game. Each
 * record makes its objects, puts presses on them and leaves an Outcome with Subscribe. A use, the
 * last press of a click or a due story step goes through PlayThen, which plays under a lock, to
 * Happened; taking goes there directly. Happened records the event, runs its handlers and then the
 * closing steps, and ends in Story, which starts whatever has become due. A zone must be recorded
 * before what lies in it, because Subscribe looks it up at once.
 */
#include "levels/common/room_module.h"

#include <algorithm>

#include "shared/hub.h"

std::string RoomModule::Own() const { return GetObjectName(name); }
// The middle part of object names: the zone, or the room for what lies in the room itself.
std::string RoomModule::Where(const std::string& zone) const { return zone.empty() ? Own() : zone; }
std::string RoomModule::Gate(const std::string& zone) const { return "gzz_" + Own() + "_" + zone; }

// The order counts: records need placeholders_, NeedForChanges needs the changes that the records
// left in changes_, and Undo writes to objects that must exist by then.
void RoomModule::Init() {
  placeholders_ = std::make_unique<Placeholders>(scene, Own());
  placeholders_->Need(Kind::sprite, name, "room", name);
  placeholders_->Need(Kind::plain, "obj_" + Own() + "_gates", "");
  Describe();
  NeedForChanges();
  Undo(changes_);  // until its first change an object stands as that change finds it
  CheckRecords();

  const std::string decoration = "obj_" + Own() + "_anim";
  cmn.AddSubscriber(
      "update_performance_mode_" + Own(),
      [this, decoration] { scene[decoration].active = platform.settings["performance_mode"] != 1; }, name);
}

void RoomModule::Open() {
  const std::string opened = "opn_" + Own();
  // The first visit is an event of its own. Happened ends in Story as well, so both ways start
  // what is due.
  if (cmn.IsEventDone(opened))
    Story();
  else
    Happened(opened, {});
}

std::vector<std::string> RoomModule::ZoneEvents(const std::string& zone) const {
  const auto found = zones_.find(GetObjectName(zone));
  // A zone that stays gives no events, which makes CheckZz leave its gate alone.
  return found == zones_.end() || found->second.stays ? std::vector<std::string>() : found->second.events;
}

// Mistakes in a room would otherwise show only as a game that can't go on, or that forgets.
void RoomModule::CheckRecords() {
  // Faults are logged and nothing more; the room goes on with what it has.
  const auto fault = [this](const std::string& what) { cmn.LogTrace(name + ": " + what); };
  // Open records this event without any Outcome, so it has to be made known by hand.
  std::set<std::string> known = {"opn_" + Own()};
  for (const Outcome& outcome : outcomes_) {
    known.insert(outcome.event);
    if (!outcome.zone.empty() && !zones_.contains(outcome.zone))
      fault(outcome.event + " is in the zone " + outcome.zone + ", which has no record");
    if (!game.Row(outcome.event) && !never_.contains(outcome.event))
      fault(outcome.event + " is missing in the chapter's list");
  }
  const auto expect = [&](const std::string& event, const char* where) {
    if (!known.contains(event)) fault(event + ", named " + where + ", has no record");
  };
  // The other direction: what the chapter lists for this room must have a record, or it could not
  // be done here.
  for (const ProgressRow& row : game.progress_names_room)
    if (row.place == name) expect(row.event, "in the chapter's list");
  for (const TogetherRecord& group : groups_)
    for (const Name& event : group.events) expect(event, "in a group");
  for (const TakeRecord& take : takes_)
    for (const Name& other : take.also) expect("get_" + std::string(other), "with another item");
}

void RoomModule::Press(const std::string& object, CursorId cursor, Action press) {
  Object& pressed = scene[object];
  pressed.input = true;
  pressed.event_mdown = std::move(press);
  pressed.event_menter = [this, cursor] { cmn.SetCursor(cursor); };
  pressed.event_mleave = [this] { cmn.SetCursor(CURSOR_DEFAULT); };
}

// --- Steps and changes

void RoomModule::RunSteps(const Steps& steps, Action end) {
  if (steps.empty()) {
    // With nothing to play, the end runs inside the call.
    if (end) end();
    return;
  }
  // A copy, since the caller's list may be gone when a clip ends. Each step must call `next` once:
  // if it doesn't, the chain stops there, and under PlayThen the lock stays on.
  const Steps rest(steps.begin() + 1, steps.end());
  steps.front().run(*this, [this, rest, end = std::move(end)] { RunSteps(rest, end); });
}

void RoomModule::Apply(const Change& change) {
  for (const std::string& changed : change.names) {
    // Used for give and remove, whose names are items without their prefix; the other kinds name
    // whole objects.
    const std::string item = "inv_" + changed;
    switch (change.kind) {
      case Change::Kind::set:
        change.after(scene[changed]);
        break;
      case Change::Kind::destroy:
        scene.Delete(changed);
        break;
      case Change::Kind::give:
        interface.InventoryItemAdd(item);
        break;
      case Change::Kind::remove:
        interface.InventoryItemRemove(item);
        break;
    }
  }
}

void RoomModule::Undo(const Changes& changes) {
  // Backwards, so that the earliest change has the last word. If an object is first shown and
  // later hidden, Hide sets alp to 1, then Show sets it to 0, and it starts unseen.
  for (auto change = changes.rbegin(); change != changes.rend(); ++change) {
    // Delete, Give and Remove have no earlier state to go back to.
    if (!change->before) continue;
    for (const std::string& object : change->names) change->before(scene[object]);
    SetInView(*change, change->before);
  }
}

// What lies in a zone is drawn small in the room's view of it.
std::string RoomModule::InView(const std::string& thing) const {
  // "spr_desktop_note" becomes "spr_agency_desktop_note", a name that Placeholders puts into the
  // zone's gate.
  return "spr_" + Own() + "_" + GetObjectName(thing);
}

void RoomModule::SetInView(const Change& change, Change::Set set) {
  if (!set) return;
  for (const std::string& thing : change.names) {
    Object& small = scene[InView(thing)];
    set(small);
    // Reveal turns input on, but in the room's view a press is meant for the gate.
    small.input = false;
  }
}

void RoomModule::PlayClip(const std::string& clip, const std::string& sound, Action end) {
  const auto over = [this, clip, end = std::move(end)] {
    // Must come before the end: that may lead to the event's handlers, where Ended shows the same
    // clip again on its last picture.
    scene[clip].alp = 0;
    end();
  };
  cmn.AnimPlay(clip, over, sound);
}
void RoomModule::Pause(double seconds, Action end) { cmn.DelayFunc(seconds, std::move(end)); }
void RoomModule::ShowRemark(const std::string& id) { cmn.ShowBbt(id); }
void RoomModule::LeaveZone() { common.CloseSubRoom(); }

// --- Events

// The handlers serve live play and the rebuilding of a saved game alike: each sets how things stand
// afterwards, and running it again changes nothing. Items change at once, wherever the player is; the
// objects of a zone and of the room when their place is on screen.
void RoomModule::Subscribe(const Outcome& given) {
  // The handlers below keep a reference to this entry, so outcomes_ must not move its elements
  // when it grows. The same holds for uses_ and clicks_.
  const Outcome& outcome = outcomes_.emplace_back(given);
  // Gathered for Init, which makes the objects that these name and sets their start state.
  for (const Changes* list : {&given.zone_alone, &given.zone_after, &given.room_after})
    changes_.insert(changes_.end(), list->begin(), list->end());
  // Events outside the chapter's list don't count for the zone; one that can't happen would keep
  // the gate there for good.
  if (const auto zone = zones_.find(given.zone); zone != zones_.end() && game.Row(given.event))
    zone->second.events.push_back(given.event);

  const std::string zone = "zz_" + given.zone;
  // Subscribed without a place, unlike the two below, because the inventory doesn't depend on what
  // is on screen.
  cmn.AddSubscriber(given.event, [this, &outcome] {
    if (outcome.items) outcome.items();
    for (const Changes& changes : {ZoneAfter(outcome), RoomAfter(outcome)})
      for (const Change& change : changes)
        if (change.IsOfItems()) Apply(change);
  });
  const auto change_zone = [this, &outcome] {
    if (outcome.in_place) outcome.in_place();
    // First what stood there while the group was incomplete is taken back, then the new state is
    // set; the other way round, Undo could wipe out what the group has just changed.
    Undo(NoLongerAlone(outcome));
    for (const Change& change : ZoneAfter(outcome))
      if (!change.IsOfItems()) Apply(change);
  };
  if (!given.zone.empty()) cmn.AddSubscriber(given.event, change_zone, zone);
  const auto change_room = [this, &outcome, zone] {
    // Without a zone there is no zone handler, so the room's handler does that work.
    if (outcome.zone.empty() && outcome.in_place) outcome.in_place();
    if (outcome.in_view) outcome.in_view();
    for (const Change& change : NoLongerAlone(outcome)) SetInView(change, change.before);
    for (const Change& change : ZoneAfter(outcome)) SetInView(change, change.after);
    for (const Change& change : RoomAfter(outcome))
      if (!change.IsOfItems()) Apply(change);
    // Asked after every event; the gate goes with the last one of its zone.
    cmn.CheckZz(name, zone);
  };
  cmn.AddSubscriber(given.event, change_room, name);
}

// A thing appears with the uses, presses and wins that its own event waits for.
void RoomModule::AppearFor(const std::string& event, const std::string& zone,
                           const std::vector<std::string>& things) {
  const ProgressRow* row = game.Row(event);
  std::vector<std::string> openers;
  // Other parents, such as "get", hide nothing: with the parents "get_key" and "clk_drawer" the
  // thing waits for the drawer alone.
  for (const std::string& parent : row ? row->parents : std::vector<std::string>())
    if (const std::string kind = GetObjectPrefix(parent); kind == "use" || kind == "clk" || kind == "win")
      openers.push_back(parent);
  if (openers.empty()) return;

  const Change reveal = Reveal.To(things);
  // Through this entry Undo hides the thing at the start and takes its input away.
  changes_.push_back(reveal);
  // Every opener subscribes and all of them are asked for, so they may come in any order.
  const auto is_open = [this, openers] {
    return std::ranges::all_of(openers,
                               [this](const std::string& opener) { return cmn.IsEventDone(opener); });
  };
  const auto appear = [=, this] {
    if (is_open()) Apply(reveal);
  };
  const auto appear_in_view = [=, this] {
    if (is_open()) SetInView(reveal, reveal.after);
  };
  for (const std::string& opener : openers) {
    cmn.AddSubscriber(opener, appear, zone.empty() ? name : "zz_" + zone);
    if (!zone.empty()) cmn.AddSubscriber(opener, appear_in_view, name);
  }
}

// What the changes name and no record or scene file has made.
void RoomModule::NeedForChanges() {
  for (const Change& change : changes_) {
    for (const std::string& changed : change.names) {
      // An item that is given may have no take or use record that would have made its object.
      if (change.kind == Change::Kind::give) cmn.ItemMake(changed);
      // Objects that are merely deleted get no placeholder.
      if (!change.before) continue;
      placeholders_->Need(Kind::sprite, changed, "open");
      if (scene.Parent(changed).starts_with("zz_") && GetObjectPrefix(changed) == "spr" &&
          scene[changed].look != "note")  // it stays, and would look like something left to take
        placeholders_->Need(Kind::sprite, InView(changed), "small");
    }
  }
}

void RoomModule::NeedClips(const Steps& steps) {
  for (const Step& step : steps) {
    placeholders_->Need(Kind::clip, step.clip, "clip");
    scene[step.clip].alp = 0;  // playing shows it
  }
}

// An event of a group changes what the whole group does as soon as that is complete.
Changes RoomModule::ZoneAfter(const Outcome& outcome) const {
  Changes after;
  // In a group of two, the first event brings its own zone_alone and the second the group's
  // zone_after. An event's own zone_after is added behind either, so it wins where both touch one
  // object.
  if (const TogetherRecord* group = GroupOf(outcome.event))
    after = IsComplete(*group) ? group->zone_after : outcome.zone_alone;
  after.insert(after.end(), outcome.zone_after.begin(), outcome.zone_after.end());
  return after;
}

Changes RoomModule::RoomAfter(const Outcome& outcome) const {
  Changes after = outcome.room_after;
  const TogetherRecord* group = GroupOf(outcome.event);
  // Put in front, so that here too the event's own changes are applied last.
  if (group && IsComplete(*group))
    after.insert(after.begin(), group->room_after.begin(), group->room_after.end());
  return after;
}

// What stood there only while the event's group was incomplete.
Changes RoomModule::NoLongerAlone(const Outcome& outcome) const {
  const TogetherRecord* group = GroupOf(outcome.event);
  if (!group || !IsComplete(*group)) return {};
  Changes alone;
  // Gathers from all members, because the event that completes the group has to take back what the
  // earlier ones left.
  for (const Outcome& member : outcomes_)
    if (GroupOf(member.event) == group)
      alone.insert(alone.end(), member.zone_alone.begin(), member.zone_alone.end());
  return alone;
}

Hint& RoomModule::HintFor(const std::string& event, const std::string& type, const std::string& zone) {
  // Replaces an earlier hint for the event. The caller fills in what is particular to its type
  // through the reference.
  Hint& hint = cmn.hint[event] = {.type = type, .room = name};
  if (!zone.empty()) {
    hint.zz = "zz_" + zone;
    hint.zz_gate = Gate(zone);
  }
  return hint;
}

void RoomModule::Happened(const std::string& event, const Steps& then) {
  // Recorded before the handlers run: they ask IsComplete, CheckZz and the shared glows about this
  // very event, and would otherwise find it undone.
  cmn.SetEventDone(event);
  cmn.CallEventHandler(event);
  RunSteps(then, [this] { Story(); });
}

// The player waits while an event plays.
void RoomModule::PlayThen(const Steps& plays, const std::string& event, const Steps& then) {
  Steps all = plays;
  const TogetherRecord* group = GroupOf(event);
  // The event is not recorded yet, so it is named to IsComplete; without that the last of a group
  // would not count itself and the opening would not play.
  if (group && IsComplete(*group, event)) all.insert(all.end(), group->open.begin(), group->open.end());
  if (all.empty()) return Happened(event, then);
  cmn.Lock(true);
  RunSteps(all, [=, this] {
    // Unlocked before Happened, since the lock is a switch and not a count: Happened can reach
    // Story, whose next step locks again, and unlocking afterwards would lift that lock.
    cmn.Lock(false);
    Happened(event, then);
  });
}

const TogetherRecord* RoomModule::GroupOf(const std::string& event) const {
  // An event that two groups name belongs to the first of them.
  for (const TogetherRecord& group : groups_)
    if (std::ranges::find(group.events, event, &Name::text) != group.events.end()) return &group;
  return nullptr;
}

bool RoomModule::IsComplete(const TogetherRecord& group, const std::string& about_to_happen) const {
  return std::ranges::all_of(
      group.events, [&](const Name& event) { return event == about_to_happen || cmn.IsEventDone(event); });
}

void RoomModule::together(const TogetherRecord& record) {
  groups_.push_back(record);
  NeedClips(record.open);
  // A group has no handlers of its own. Its events apply these changes; here they are noted for
  // NeedForChanges and Undo.
  changes_.insert(changes_.end(), record.zone_after.begin(), record.zone_after.end());
  changes_.insert(changes_.end(), record.room_after.begin(), record.room_after.end());
}

// --- Zones and notes

void RoomModule::zone(const ZoneRecord& record) {
  const std::string own = record.name, zone = "zz_" + own, gate = Gate(own);
  placeholders_->Need(Kind::sprite, zone, "zone", zone);
  placeholders_->Need(Kind::sprite, gate, "gate", zone);
  room.Define(zone);
  zones_[own].stays = record.stays;
  Press(gate, CURSOR_LOUPE, [this, zone] { cmn.GotoSubRoom(zone); });
  ZoneTable& table = subroom.Define(zone);
  // Story steps are bound to the place on screen, so one can become due as soon as a zone opens or
  // closes.
  table.Open = table.Close = [this] { Story(); };
}

void RoomModule::note(const NoteRecord& record) {
  const std::string own = record.name, small = "spr_" + own;
  placeholders_->Need(Kind::sprite, small, "note");
  placeholders_->Need(Kind::sprite, small + "_big", "sheet", "not_" + own);
  scene[small].input = true;
  cmn.NoteSet(small);
  if (record.takes.IsEmpty()) return;
  // The handler is read after NoteSet, to be wrapped: one press first takes the item, if it is
  // still there, and then opens the note.
  const Handler open = scene[small].event_mdown;
  scene[small].event_mdown = [this, open, small, item = std::string(record.takes)] {
    if (!cmn.IsEventDone("get_" + item)) TakeNow(item);
    open({small});
  };
}

// --- Taking

void RoomModule::take(const TakeRecord& record) {
  takes_.push_back(record);
  const std::string item = record.item, zone = record.zone, event = "get_" + item;
  const std::string sprite = "spr_" + Where(zone) + "_" + item;
  // Empty for a thing in the room itself, for which Need then makes nothing.
  const std::string small = zone.empty() ? "" : InView(sprite);
  cmn.ItemMake(item);
  placeholders_->Need(Kind::sprite, sprite, "card", "inv_" + item);
  placeholders_->Need(Kind::sprite, small, "small");
  Press(sprite, CURSOR_GET, [this, item] { TakeNow(item); });
  // Press has just turned input on; if the thing waits for an opener, the change noted here lets
  // Undo turn it off again.
  AppearFor(event, zone, {sprite});

  Subscribe({.event = event,
             .zone = zone,
             .zone_after = record.zone_after,
             .room_after = record.room_after,
             .items = [this, item, sprite] { interface.InventoryItemAdd("inv_" + item, sprite); },
             .in_view = [=, this] { scene.Delete(small); }});
  HintFor(event, "get", zone).get_obj = sprite;
}

void RoomModule::TakeNow(const std::string& item) {
  const auto record = std::ranges::find(takes_, item, [](const TakeRecord& take) { return take.item.text; });
  if (record == takes_.end()) return;
  cmn.PlayAudio("sfx", "audio/aud_get_inv_sfx");
  // Done before the others are taken, which ends the recursion when two items name each other: the
  // second finds the first one's event done.
  Happened("get_" + item, record->then);
  for (const Name& other : record->also)
    if (!cmn.IsEventDone("get_" + std::string(other))) TakeNow(other);
}

// --- Using

std::string RoomModule::GlowOf(const UseRecord& record) const {
  if (!record.glow.IsEmpty()) return record.glow;
  return "anm_" + Where(record.zone) + "_" + std::string(record.item) + "_hh";
}

void RoomModule::use(const UseRecord& record) {
  const UseRecord& kept = uses_.emplace_back(record);
  const std::string item = record.item, zone = record.zone, event = "use_" + item, glow = GlowOf(record);
  const std::string place = "obj_" + Where(zone) + "_" + event, clip = "anm_" + Where(zone) + "_" + event;
  cmn.ItemMake(item);
  placeholders_->Need(Kind::plain, place, "place");
  // The usual clip shares position and size with the place where the item is dropped.
  if (record.plays.empty()) placeholders_->Need(Kind::clip, clip, "clip", "inv_" + item, place);
  NeedClips(record.plays);
  placeholders_->Need(Kind::clip, glow, "glow", "", place);
  scene[clip].alp = 0;
  Press(place, CURSOR_USE, [this, &kept] { PressPlace(kept); });
  if (!record.row) {
    // Keeps CheckRecords from reporting an event that the chapter leaves out on purpose.
    never_.insert(event);
    scene[place].input = scene[place].visible = false;
  }

  const auto leaves_its_mark = [=, this, &kept] {
    scene.Delete(place);
    if (kept.clip_goes)
      scene.Delete(clip);
    else
      Ended.Apply(scene[clip]);
    // Places can share a glow; it goes with the last of them.
    const bool needed = std::ranges::any_of(uses_, [&](const UseRecord& other) {
      // This use is recorded as done by now, so it does not hold the glow itself.
      return GlowOf(other) == glow && !cmn.IsEventDone("use_" + std::string(other.item));
    });
    if (!needed) scene.Delete(glow);
  };
  Subscribe({.event = event,
             .zone = zone,
             .zone_after = record.zone_after,
             .room_after = record.room_after,
             .zone_alone = record.zone_alone,
             .items = [=, this] { interface.InventoryItemRemove("inv_" + item); },
             .in_place = leaves_its_mark});
  Hint& hint = HintFor(event, "use", zone);
  hint.inv_obj = "inv_" + item;
  hint.use_place = place;
}

void RoomModule::UseItem(const std::string& item) {
  // One item may have several uses; the first record that accepts the drop ends the search.
  for (const UseRecord& record : uses_)
    if (record.item == item && TryUse(record)) return;
}

bool RoomModule::TryUse(const UseRecord& record) {
  const std::string item = record.item, zone = record.zone, event = "use_" + item;
  const std::string dropped = "inv_" + item;
  // Too early for this use: neither the place nor the gate is tried, and the next record gets its
  // turn.
  if (!cmn.IsParentEventsDone(event)) return false;
  if (common.ApplyObj(dropped, "obj_" + Where(zone) + "_" + event, !zone.empty())) {
    // Gone at the drop, before the clip plays. The event's handler removes it again, which a
    // rebuilt game needs.
    interface.InventoryItemRemove(dropped);
    // A glow named in the record may serve other places too, so it is left as it is.
    if (record.glow.IsEmpty()) scene[GlowOf(record)].alp = 0;
    const Steps usual = {Play("anm_" + Where(zone) + "_" + event, "aud_" + event + "_" + Own())};
    PlayThen(record.plays.empty() ? usual : record.plays, event, record.then);
    return true;
  }
  // Over the closed zone's gate: the zone opens, and the item flies back.
  if (zone.empty() || !common.ApplyObj(dropped, Gate(zone), false)) return false;
  cmn.GotoSubRoom("zz_" + zone);
  return true;
}

// Without an item a place only tells what it lacks.
void RoomModule::PressPlace(const UseRecord& record) {
  cmn.Lock(true);
  const auto tell = [this, &record] {
    cmn.Lock(false);
    cmn.ShowBbt("bbt_" + Where(record.zone) + "_use_" + std::string(record.item));
  };
  cmn.AnimPlay(GlowOf(record), tell, record.glow_sound);
}

// --- Pressing something open

void RoomModule::click(const ClickRecord& record) {
  const ClickRecord& kept = clicks_.emplace_back(record);
  NeedClips(record.plays);
  NeedClips(record.open);
  for (size_t spot = 0; spot < record.spots.size(); ++spot) {
    placeholders_->Need(Kind::plain, record.spots[spot], "shut");
    Press(record.spots[spot], CURSOR_HAND, [this, &kept, spot] { PressSpot(kept, spot); });
  }
  AppearFor(record.event, record.zone, {record.spots.begin(), record.spots.end()});
  Subscribe({.event = record.event,
             .zone = record.zone,
             .zone_after = record.zone_after,
             .room_after = record.room_after,
             .in_place = [this, &kept] {
               for (const Name& spot : kept.spots) scene[spot.text].input = false;
             }});
  // Needs at least one spot: front() has no meaning on an empty list.
  HintFor(record.event, "click", record.zone).clk_place = record.spots.front();
}

void RoomModule::PressSpot(const ClickRecord& record, size_t spot) {
  const bool single = record.spots.size() == 1;
  // One spot with three plays needs three presses, with none it needs one; three spots need one
  // press each.
  const size_t needed = single ? std::max<size_t>(1, record.plays.size()) : record.spots.size();
  const size_t presses = ++pressed_[record.event];
  // One spot goes through the plays by count, so its second press takes play 1; with several spots
  // each has the play at its own index, in whatever order they are pressed.
  const size_t play = single ? presses - 1 : spot;
  // A lone spot stays open until its last press; one of several is used up at once.
  scene[record.spots[spot].text].input = presses < needed && single;
  Steps plays;
  if (play < record.plays.size()) plays.push_back(record.plays[play]);
  if (presses == needed) {
    plays.insert(plays.end(), record.open.begin(), record.open.end());
    // The last press plays its own step and the opening in one go, under one lock.
    return PlayThen(plays, record.event, record.then);
  }
  // Moves the hint to a spot that still takes a press; of several, the last in the list stays.
  for (const Name& next : record.spots)
    if (scene[next.text].input) cmn.hint[record.event].clk_place = next;
  cmn.Lock(true);
  RunSteps(plays, [this] { cmn.Lock(false); });
}

// --- The story

void RoomModule::story(const StoryRecord& record) {
  story_.push_back(record);
  NeedClips(record.plays);
  Subscribe({.event = record.event,
             .zone = record.zone,
             .zone_after = record.zone_after,
             .room_after = record.room_after});
  // The hint leads to the zone's gate; a step in the room's own view needs none, since it starts
  // by itself.
  if (!record.zone.IsEmpty()) HintFor(record.event, "click", record.zone);
}

// Goes on with the first step that is due and can be seen from where the player is.
void RoomModule::Story() {
  // Steps may close a zone, which calls Story again; the flag keeps a second step from starting
  // inside the first.
  if (story_runs_) return;
  const std::string open_zone = GetObjectName(common.GetCurrentSubRoom());
  for (const StoryRecord& record : story_) {
    // The zone must match exactly, so a step of the room's own view also waits until an open zone
    // is closed.
    if (cmn.IsEventDone(record.event) || !cmn.IsParentEventsDone(record.event) || record.zone != open_zone)
      continue;
    story_runs_ = true;
    Steps then = record.then;
    // Put behind the record's own steps, so the flag falls just before Happened calls Story, which
    // can then go on to the next step.
    then.push_back(Step([this](RoomModule&, Action next) {
      story_runs_ = false;
      next();
    }));
    return PlayThen(record.plays, record.event, then);
  }
}
