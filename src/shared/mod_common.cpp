#include "shared/mod_common.h"

#include <nlohmann/json.hpp>

#include "platform/scene_file.h"
#include "shared/hub.h"

// --- Levels

void common::Start(const std::string& point, const std::string& param) {
  platform.strings.Load("assets/strings");
  platform.strings.Load("assets/strings_ce");
  LoadScene(scene, "assets/shared/common");
  scene.Create(Kind::plain, "cmn_timers");
  scene.Attach("cmn_timers", "zt_level_internal");
  subroom.Init();
  interface.Init();
  platform.phone.PortWindow("init", "");

  const std::string level = point.empty() ? "menu" : point;
  hub.Load(level, "assets/levels/" + level);
  if (EntryModule* entry = hub.Find<EntryModule>(level)) entry->Start(param);
  else platform.Log("There is no level called " + level);
}

void common::InitLevelModules(const std::string& level, const std::vector<std::string>& modules) {
  for (const std::string& name : modules) {
    hub.Load(name, "assets/levels/" + level + "/" + name);
    room.Define(name);
    game.relations[name] = {};
    if (Place* place = hub.Find<Place>(name)) place->Init();
  }
}

void common::LevelLoad(const std::string& level, const std::string& prg_type, const std::string& start_room,
                       const std::string& key_f_id, const std::vector<std::string>& menu_moduls) {
  InitLevelModules(level, game.room_names);
  InitLevelModules("menu", menu_moduls);
  if (!ProfileLoad()) ProfileSet(platform.profiles.Current());
  zt_global.currentprogress = hub.prg_current = prg_type;
  ProgressSection& section = zt_global.progress[prg_type];
  section.common.chapter = level;
  interface.InventoryAutoHideLoad();
  if (!key_f_id.empty()) JumpTo(prg_type);
  for (const ProgressRow& row : game.progress_names_room) {
    const EventRecord& record = section.events[row.event];
    if (record.done || record.start) AddSubscribersToQueue(row.event);
  }
  for (const std::string& name : game.room_names)
    if (Place* place = hub.Find<Place>(name)) place->Load();
  cmn.SetCursor(CURSOR_DEFAULT);
  room.SetAutosave(true);
  GotoStartRoom(start_room);
}

// The developers' jump to a chapter begins it anew.
void common::JumpTo(const std::string& prg_type) {
  ProgressSection& section = zt_global.progress[prg_type];
  section.common.currentroom.clear();
  for (const ProgressRow& row : game.progress_names_room) section.events[row.event] = {};
}

void common::MenuLoad(const std::string& is_fromgame, const std::vector<std::string>& modules) {
  ProfileLoad();
  InitLevelModules("menu", modules);
  cmn.SetCursor(CURSOR_DEFAULT);
  hub.is_inmenunow = true;
  GotoRoom(is_fromgame == "mysteryroom" ? "rm_mysteryroom" : is_fromgame.empty() ? "rm_intro" : "rm_menu", 0);
}

void common::LevelSwitch(const std::string& level, const std::string& param) {
  platform.messages.Send("Command_Level_CanShowLoading", {{"visible", true}});
  hub.application.Start(level, param);
}

// --- Profiles

void common::ProfileInit() {
  zt_global = {};
  zt_global.project = {platform.strings["window_title"], platform.config["project.version"]};
  for (const char* type : {"std", "ext", "scr", "exp"}) ProgressReset(type);
}

void common::ProgressReset(const std::string& prg, const ProgressCommon* save) {
  ProgressSection section;
  section.common.gamewin = save && save->gamewin;
  if (prg == "std") section.common.chapter = "level1";
  if (prg == "ext") section.common.chapter = "levelext";
  if (prg == "scr") section.common.chapter = "levelscr";
  zt_global.progress[prg] = section;
  zt_global.task_current.clear();
  zt_global.inventory_autohide = false;
}

void common::ProfileSet(const std::string& newprofile, bool needcheck) {
  platform.profiles.SetCurrent(newprofile);
  ProfileInit();
  if (!needcheck) ProfileCheck();
  ProfileSave();
}

void common::ProfileSave() {
  if (platform.profiles.Current() == "zt_noprofiles") return;
  if (!platform.profiles.Save(ToJson(zt_global))) platform.Log("The profile could not be saved");
}

std::string common::ProfileNameTrim(const std::string& profile_name) {
  const size_t first = profile_name.find_first_not_of(' ');
  if (first == std::string::npos) return "";
  return profile_name.substr(first, profile_name.find_last_not_of(' ') + 1 - first);
}

void common::ProfileCheck() {
  if (platform.profiles.Current() == "zt_noprofiles") platform.profiles.Add(platform.strings["str_profile_first"]);
  if (ProfileLoad()) return;
  platform.Log("The profile " + platform.profiles.Current() +
               " can't be read. Its file is kept, and the profile begins anew");
  platform.profiles.SetAside();
  scene.Attach("spr_common_corrupt", InterfaceWidget_Top_Name);
  scene["spr_common_corrupt"].event_mdown = [this] { scene.Delete("spr_common_corrupt"); };
}

// What the stored table lacks keeps its default.
bool common::ProfileLoad() {
  ProfileInit();
  const auto table = platform.profiles.Load();
  if (!table) return false;
  try {
    Profile loaded = ProfileFromJson(*table);
    loaded.project = zt_global.project;
    loaded.progress.merge(zt_global.progress);
    zt_global = std::move(loaded);
    return true;
  } catch (const std::exception&) {
    return false;
  }
}
