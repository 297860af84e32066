// Going from place to place: rooms, and the zoom zones over them.
#include <algorithm>

#include "shared/hub.h"

// --- One change at a time: a request that comes meanwhile waits

bool common::IsMoving() const { return is_switching_ || subroom.IsAnim(); }

// Runs waiting requests until one starts a movement; the end of that movement, in RoomSwitched or
// subroom::Rest, calls this again. A waiting room goes before waiting zones. Each request is taken
// out before it runs, as GotoRoom may have to store itself anew.
void common::GoOn() {
  while (!IsMoving() && (next_room_ || !next_zones_.empty())) {
    Action next = std::exchange(next_room_, nullptr);
    if (!next) {
      next = std::move(next_zones_.front());
      next_zones_.erase(next_zones_.begin());
    }
    next();
  }
}

// --- Rooms

bool common::RoomExists(const std::string& name) {
  if (hub.Find<Place>(name) && scene.Exists(name)) return true;
  // A new profile has no saved room, so an empty name is refused without a line in the log.
  if (!name.empty()) cmn.LogTrace("There is no room " + name);
  return false;
}

// A hidden-object scene costs energy in the edition that sells it; one that was left open does not
// keep the player out.
bool common::MayEnter(const std::string& name) {
  const Config& config = platform.config;
  if (GetObjectPrefix(name) != "ho" || !config.Flag("edition.free_to_play")) return true;
  if (config["edition.currency"] == "coins") return true;
  // No room is shown yet. The second check is still made then, but its answer can't refuse the
  // player; from a shown room it is the only check, and it decides.
  const bool resumes = room.GetCurrent().empty();
  const std::string place = "location:" + room.GetCurrent();
  if (resumes && !platform.phone.CheckEnergy("openho", name, place, true)) return true;
  return platform.phone.CheckEnergy("openho", name, place, false) || resumes;
}

void common::GotoRoom(const std::string& name, bool record) {
  if (!RoomExists(name)) return;
  // With a zone open, the request is stored and the zones close; the last Closed leads to GoOn,
  // which runs it again from the top. There is one slot, so a later room replaces an earlier one.
  // Energy is asked about only past this point, when the switch can begin.
  if (IsMoving() || IsInSubRoom()) {
    next_room_ = [=, this] { GotoRoom(name, record); };
    return CloseSubRoomAll();
  }
  if (!MayEnter(name)) return;

  // Set before the handlers run, so that a room or zone they ask for waits for RoomSwitched.
  is_switching_ = true;
  const std::string shown = room.GetCurrent();
  if (!hub.is_inmenunow && record) {
    previousroom_ = shown;
    currentroom_ = name;
    zt_global.progress[zt_global.currentprogress].common.currentroom = name;
    CallRoomEventHandlers(name);
  }
  platform.phone.Analytics("ChangeLocation", {{"name_out", shown}, {"name_input", name}});
  if (name.starts_with("ho") || name.starts_with("mg")) zt_global.previous_scene = name;
  room.Switch(name);
}

void common::RoomSwitched() {
  is_switching_ = false;
  GoOn();
}

void common::GotoStartRoom(const std::string& start_room) {
  const std::string saved = zt_global.progress[zt_global.currentprogress].common.currentroom;
  GotoRoom(RoomExists(saved) ? saved : start_room);
}

// --- Zoom zones

std::vector<std::string> common::GetListSubRoom() const { return subroom.GetOpen(); }

// A closing zone doesn't count here: with zz_b closing over zz_a this gives "zz_a", while
// subroom.GetCurrentSubRoom still gives "zz_b".
std::string common::GetCurrentSubRoom() const {
  const std::vector<std::string> open = GetListSubRoom();
  return open.empty() ? "" : open.back();
}

void common::GotoSubRoom(const std::string& zz_object, const ZoneOpening& params) {
  if (!scene.Exists(zz_object)) return cmn.LogTrace("There is no zone " + zz_object);
  ZoneOpening opening = params;
  // Fixed before the request may have to wait, or the zone would zoom out of wherever the pointer
  // has gone by then.
  if (!opening.zz_position_start) opening.zz_position_start = platform.input().Position();
  if (IsMoving()) return next_zones_.push_back([=, this] { GotoSubRoom(zz_object, opening); });
  const std::vector<std::string> open = GetListSubRoom();
  if (std::ranges::find(open, zz_object) != open.end()) return;
  subroom.Open(zz_object, opening);
}

void common::CloseSubRoom() {
  if (!IsMoving()) return subroom.Close();
  // Meant is the zone that is on top now, not one that has come there by then.
  next_zones_.push_back([this, zone = subroom.GetCurrentSubRoom()] {
    // Two calls while zz_a opens queue two closings: the first closes it, the second finds another
    // name or "empty" and does nothing.
    if (subroom.GetCurrentSubRoom() == zone) CloseSubRoom();
  });
}

void common::CloseSubRoomAll() {
  // Dropped first, or a waiting zone would open as soon as these are gone. A waiting room stays,
  // as GotoRoom stores it just before it calls this.
  next_zones_.clear();
  subroom.CloseAll();
}

void common::FrameSubroom_Click() {
  if (!IsMoving()) CloseSubRoom();
}

void common::GoBack() {
  if (IsMoving() || cmn.IsLocked() || !interface.HideInt().empty()) return;
  if (!cmn.NoteIsClose())
    cmn.NoteScale({.event = "close", .source_name = cmn.GetOpenedNoteName()});
  else if (IsInSubRoom())
    CloseSubRoom();
}

bool common::ApplyObj(const std::string& objname, const std::string& toobjname,
                      std::optional<bool> check_inzz) {
  if (IsMoving() || !cmn.NoteIsClose()) return false;
  // Without a value it doesn't matter if a zone is open; true wants one open, false wants none.
  if (check_inzz && *check_inzz != IsInSubRoom()) return false;
  return scene.Overlap(objname, toobjname);
}

void common::LogTrace(int level, const std::string& text) {
  static constexpr const char* tags[] = {"[ cmn.UNKNOWN ]", "[ cmn.INFO ]   ", "[ cmn.MESSAGE ]",
                                         "[ cmn.WARNING ]", "[ cmn.ERROR ]  "};
  const bool on = platform.config.Flag("developer") && platform.config.Flag("level_designer");
  // Level 4 takes tags[3], the warning; the range check keeps other numbers from indexing past the
  // table.
  if (on && level >= 1 && level <= 5) platform.Log(std::string(tags[level - 1]) + " || " + text);
}
