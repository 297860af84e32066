/*
 * Records progress events, makes the objects of inventory items, and passes locks, sounds and
 * cursors on to the interface and the platform. The events' flags lie in the section of
 * zt_global.progress that hub.prg_current selects, so changing that changes every answer given
 * here. Questions look a record up and leave the section as it is, while setting a flag goes
 * through RecordOf, which makes a record that is lacking. What must come before an event is read
 * from the chapter's list instead.
 */
#include "levels/common/mod_common_impl.h"

#include "shared/hub.h"

// --- Progress events

ProgressSection& common_impl::Section() const { return zt_global.progress[hub.prg_current]; }

EventRecord& common_impl::RecordOf(const std::string& event) {
  // The gap is only logged: the index below then makes an empty record, so the caller gets a
  // reference in either case.
  if (!Section().events.contains(event)) common.LogTrace(4, "no record of the event " + event);
  return Section().events[event];
}

void common_impl::SetEventDone(const std::string& event) {
  RecordOf(event).done = 1;
  if (GetObjectPrefix(event) != "win") return;
  // Counts at each call, whether or not the event was done before, so a win has to be recorded
  // once.
  ++zt_global.level;
  platform.phone.Analytics("levelUp", {{"level", std::to_string(zt_global.level)}});
}

bool common_impl::IsEventDone(const std::string& event) const {
  const auto record = Section().events.find(event);
  return record != Section().events.end() && record->second.done == 1;
}

void common_impl::SetEventStart(const std::string& event) { RecordOf(event).start = 1; }

bool common_impl::IsEventStart(const std::string& event) const {
  const auto record = Section().events.find(event);
  return record != Section().events.end() && record->second.start > 0;
}

bool common_impl::IsParentEventsDone(const std::string& event) const {
  const ProgressRow* row = game.Row(event);
  // An event that the chapter doesn't list waits for nothing.
  if (!row) return true;
  for (const std::string& parent : row->parents)
    if (!parent.empty() && !IsEventDone(parent)) return false;
  return true;
}

void common_impl::CheckZz(const std::string& room_module, const std::string& zone) {
  const Place* place = hub.Find<Place>(room_module);
  const std::vector<std::string> events = place ? place->ZoneEvents(zone) : std::vector<std::string>();
  // No events can mean an unknown zone or one that stays; without this line the loop would find
  // nothing undone and the gate would go.
  if (events.empty()) return;
  for (const std::string& event : events)
    if (!IsEventDone(event)) return;
  // "rm_agency" and "zz_desktop" give "gzz_agency_desktop".
  scene.Delete("gzz_" + GetObjectName(room_module) + "_" + GetObjectName(zone));
  if (common.IsInSubRoom()) common.CloseSubRoom();
}

void common_impl::ItemMake(const std::string& item) {
  const std::string name = "inv_" + item;
  if (!scene.Exists(name)) {
    Object& made = scene.Create(Kind::sprite, name);
    made.look = "card";
    made.title = name;
    made.draw_width = 106;
    made.draw_height = 84;
  }
  // Set at each call, also on an object that exists. The room is looked up at the drop, so one
  // handler serves whichever room is shown then.
  scene[name].event_drop = [this, item] {
    if (Place* place = hub.Find<Place>(room.GetCurrent())) place->UseItem(item);
  };
}

// --- Input locks

void common_impl::Lock(bool state) { interface.LockShow(state); }
bool common_impl::IsLocked() const { return scene["obj_int_lock"].input; }
void common_impl::CustomLock(bool state, const std::string& name) { interface.CustomLockShow(name, state); }

// --- Sounds and cursors

void common_impl::PlayAudio(const std::string& channel, const std::string& path, bool loop, double fade) {
  platform.sounds.Play(channel, "assets/" + path, loop, fade);
}

void common_impl::SetCursor(CursorId cursor) {
  // Indexed by CursorId, so the rows must keep the order of that enum.
  static const Cursor cursors[] = {{"", 0},
                                   {"cursor", 2},
                                   {"cursor_loupe", 10},
                                   {"cursor_get", 4},
                                   {"cursor_hand", 4},
                                   {"cursor_use", 4},
                                   {"cursor_down", 14},
                                   {"cursor_up", 14},
                                   {"cursor_left", 14},
                                   {"cursor_right", 14},
                                   {"cursor_dialog_character", 10}};
  // The hard modes don't give away what can be pressed.
  const bool telling =
      zt_global.gamemode != hardcore && (zt_global.gamemode != custom || zt_global.gamemode_custom.cursor);
  // In hardcore CURSOR_GET becomes CURSOR_DEFAULT, but CURSOR_NULL still gives the row without a
  // picture.
  platform.cursor = cursors[telling || cursor == CURSOR_NULL ? cursor : CURSOR_DEFAULT];
  // The folder is put before the name in the platform's copy; the table keeps its bare names for
  // the next call.
  if (!platform.cursor.picture.empty())
    platform.cursor.picture = "assets/interface/cursors/" + platform.cursor.picture;
}

// --- The hub

void cmn::GotoRoom(const std::string& name, bool record) { common.GotoRoom(name, record); }
void cmn::GotoSubRoom(const std::string& zone, const ZoneOpening& params) {
  common.GotoSubRoom(zone, params);
}
void cmn::AddSubscriber(const std::string& event, Action func, const std::string& place) {
  common.AddSubscriber(event, std::move(func), place);
}
void cmn::CallEventHandler(const std::string& event, const std::string& place) {
  common.CallEventHandler(event, place);
}
void cmn::LogTrace(const std::string& line) const { platform.Log(platform.LocalTime() + " " + line); }
