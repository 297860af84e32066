// Starting a level: building all that it has, and entering it where the player left it.
#include "platform/files.h"
#include "platform/scene_file.h"
#include "shared/hub.h"

// Brings up what all levels share, then loads the entry module and passes it the parameter. The
// common scene is required, so a failure to load it throws, while an unknown level is only logged.
void common::Start(const std::string& point, const std::string& param) {
  platform.strings.Load("assets/strings");
  platform.strings.Load("assets/strings_ce");
  if (!LoadScene(scene, "assets/shared/common")) throw BadFile("assets/shared/common.xml: can't be read");
  scene.Create(Kind::plain, "cmn_timers");
  scene.Attach("cmn_timers", "zt_level_internal");
  subroom.Init();
  interface.Init();
  platform.phone.PortWindow("init", "");

  const std::string level = point.empty() ? "menu" : point;
  hub.Load(level, "assets/levels/" + level);
  if (EntryModule* entry = hub.Find<EntryModule>(level))
    entry->Start(param);
  else
    cmn.LogTrace("There is no level called " + level);
}

void common::InitLevelModules(const std::string& level, const std::vector<std::string>& modules) {
  for (const std::string& name : modules) {
    hub.Load(name, "assets/levels/" + level + "/" + name);
    if (Place* place = hub.Find<Place>(name)) place->Init();
    room.Define(name);  // what has no scene file was made just now
  }
}

void common::LevelLoad(const std::string& level, const std::string& prg_type, const std::string& start_room,
                       const std::string& key_f_id, const std::vector<std::string>& menu_moduls) {
  // Modules come first, because AddSubscribersToQueue further down finds just the handlers that
  // are subscribed by then.
  InitLevelModules(level, game.room_names);
  InitLevelModules("menu", menu_moduls);
  // Without a profile, a first one is made. If that fails, the level still starts.
  if (platform.profiles.Current() == "zt_noprofiles" &&
      !platform.profiles.Add(platform.strings["str_profile_first"]))
    cmn.LogTrace("No profile can be made, so nothing will be saved");
  ProfileLoad();
  zt_global.currentprogress = hub.prg_current = prg_type;
  ProgressSection& section = zt_global.progress[prg_type];
  section.common.chapter = level;
  interface.InventoryAutoHideLoad();
  // This must follow ProfileLoad, whose records it overwrites, and precede the loop below, which
  // reads them.
  if (!key_f_id.empty()) JumpTo(prg_type, key_f_id);
  for (const ProgressRow& row : game.progress_names_room) {
    const EventRecord& record = section.events[row.event];
    // Handlers of events begun or done are queued in story order. They run when their place is
    // next served, which brings its objects to the recorded state.
    if (record.done || record.start) AddSubscribersToQueue(row.event);
  }
  for (const std::string& name : game.room_names)
    if (Place* place = hub.Find<Place>(name)) place->Load();
  cmn.SetCursor(CURSOR_DEFAULT);
  room.SetAutosave(true);
  GotoStartRoom(start_room);
}

// Begins the chapter anew, or, for whoever works on it, as if all before an event had happened.
void common::JumpTo(const std::string& prg_type, const std::string& event) {
  // A string of digits that names no event passes, and then every event below is reset. Other
  // unknown names are refused before anything changes.
  if (!game.Row(event) && event.find_first_not_of("0123456789") != event.npos)
    return cmn.LogTrace("There is no event " + event);
  ProgressSection& section = zt_global.progress[prg_type];
  section.common.currentroom.clear();
  int done = game.Row(event) ? 1 : 0;
  for (const ProgressRow& row : game.progress_names_room) {
    // From the named event on, nothing is done: with rows a, b, c and the event b, a is recorded
    // as done and started, b and c as neither. This relies on the rows being in story order.
    if (row.event == event) done = 0;
    section.events[row.event] = {.done = done, .start = done};
  }
}

void common::MenuLoad(const std::string& is_fromgame, const std::vector<std::string>& modules) {
  ProfileLoad();
  InitLevelModules("menu", modules);
  cmn.SetCursor(CURSOR_DEFAULT);
  hub.is_inmenunow = true;
  // An empty string leads to the intro, "mysteryroom" to its own room, and any other value to the
  // menu.
  GotoRoom(is_fromgame == "mysteryroom" ? "rm_mysteryroom" : is_fromgame.empty() ? "rm_intro" : "rm_menu");
}

void common::LevelSwitch(const std::string& level, const std::string& param) {
  platform.messages.Send("Command_Level_CanShowLoading", {{"visible", true}});
  hub.application.Start(level, param);
}
