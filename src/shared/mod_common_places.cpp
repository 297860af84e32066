// Going from place to place: rooms, and the zoom zones over them.
#include "shared/hub.h"

// --- Rooms

bool common::RoomExists(const std::string& name) { return hub.Find<Place>(name) && scene.Exists(name); }

// A hidden-object scene costs energy in the edition that sells it; one that was left open does not
// keep the player out.
bool common::MayEnter(const std::string& name) {
  const Config& config = platform.config;
  if (GetObjectPrefix(name) != "ho" || !config.Flag("edition.free_to_play")) return true;
  if (config["edition.currency"] == "coins") return true;
  const bool resumes = room.GetCurrent().empty();
  const std::string place = "location:" + room.GetCurrent();
  if (resumes && !platform.phone.CheckEnergy("openho", name, place, true)) return true;
  return platform.phone.CheckEnergy("openho", name, place, false) || resumes;
}

void common::GotoRoom(const std::string& name, int need_fade, std::optional<int> dontsave) {
  if (!RoomExists(name)) return platform.Log("There is no room " + name);
  if (room.IsSwitching()) return room.AfterSwitch([=, this] { GotoRoom(name, need_fade, dontsave); });
  if (!MayEnter(name)) return;

  const std::string shown = room.GetCurrent();
  if (!hub.is_inmenunow && !dontsave) {
    previousroom_ = GetObjectPrefix(shown) == "zz" ? currentroom_ : shown;
    currentroom_ = name;
    zt_global.progress[zt_global.currentprogress].common.currentroom = name;
    CallRoomEventHandlers(name);
  }
  platform.phone.Analytics("ChangeLocation", {{"name_out", shown}, {"name_input", name}});
  if (name.starts_with("ho") || name.starts_with("mg")) zt_global.previous_scene = name;
  room.Switch(name);
}

void common::GotoStartRoom(const std::string& start_room) {
  const std::string saved = zt_global.progress[zt_global.currentprogress].common.currentroom;
  GotoRoom(RoomExists(saved) ? saved : start_room, 0);
}

// --- Zoom zones

std::string common::GetCurrentSubRoom() const { return hub.list_zz.empty() ? "" : hub.list_zz.back(); }
const std::vector<std::string>& common::GetListSubRoom() const { return hub.list_zz; }

void common::GotoSubRoom(const std::string& zz_object, const ZoneOpening& params) {
  if (subroom.IsAnim()) return subroom.WhenStill([=, this] { GotoSubRoom(zz_object, params); });
  if (subroom.IsOpen(zz_object)) return;
  if (GetObjectPrefix(room.GetCurrent()) == "zz") previous_zz_ = room.GetCurrent();
  hub.list_zz.push_back(zz_object);
  CallRoomEventHandlers(zz_object);
  subroom.Open(zz_object, params);
}

void common::CloseSubRoom() {
  if (subroom.IsAnim()) return subroom.WhenStill([this] { CloseSubRoom(); });
  subroom.Close();
  if (!hub.list_zz.empty()) hub.list_zz.pop_back();
}

void common::CloseSubRoomAll() {
  subroom.CloseAll();
  hub.list_zz.clear();
}

bool common::ApplyObj(const std::string& objname, const std::string& toobjname, std::optional<bool> check_inzz) {
  if (subroom.IsAnim() || !cmn.NoteIsClose()) return false;
  if (check_inzz && *check_inzz != IsInSubRoom()) return false;
  return scene.Overlap(objname, toobjname);
}

void common::LogTrace(int level, const std::string& text) {
  static constexpr const char* tags[] = {"[ cmn.UNKNOWN ]", "[ cmn.INFO ]   ", "[ cmn.MESSAGE ]", "[ cmn.WARNING ]",
                                         "[ cmn.ERROR ]  "};
  const bool on = platform.config.Flag("developer") && platform.config.Flag("level_designer");
  if (on && level >= 1 && level <= 5) platform.Log(std::string(tags[level - 1]) + " || " + text);
}
