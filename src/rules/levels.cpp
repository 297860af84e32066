#include "rules/levels.h"

#include <algorithm>
#include <filesystem>

#include "interface/int_button_hint.h"
#include "interface/int_button_lock.h"
#include "interface/int_inventory.h"
#include "interface/interface.h"
#include "interface/windows.h"
#include "platform/files.h"
#include "platform/scene_file.h"
#include "rules/achievements.h"
#include "rules/collection.h"
#include "rules/finds.h"
#include "rules/gates.h"
#include "rules/hints.h"
#include "rules/key_tasks.h"
#include "rules/minigames.h"
#include "rules/progress.h"
#include "rules/replays.h"
#include "rules/rooms.h"
#include "rules/saves.h"
#include "rules/travel.h"
#include "shared/bus.h"
#include "shared/chapters.h"
#include "shared/cursors.h"
#include "shared/game_modes.h"
#include "shared/names.h"
#include "shared/place.h"
#include "shared/profile.h"

namespace {

// Each chapter has a guide of its own, which begins with the contents.
void EnterChapter(ProgressCommon& common, const std::string& level) {
  if (common.chapter != level) common.strategy_guide_page = -1;
  common.chapter = level;
}

}  // namespace

void Levels::Start(StartLevel start_another, const std::string& point, const std::string& param) {
  start_another_ = std::move(start_another);
  std::string level = point.empty() ? "menu" : point, start = param;
  // A look ends with its chapter, and not before the old level is gone: that may still have told of events.
  if (const Profile* story = zt_global.before_look.get()) {
    const std::string own = story->progress.at(story->currentprogress).common.chapter;
    if (level != own) {
      Get<Saves>().EndLook();
      if (level != "menu") level = own, start.clear();
    }
  }
  platform.strings.Load("assets/strings");
  platform.strings.Load("assets/strings_ce");
  if (!LoadScene(scene, "assets/shared/common")) throw BadFile("assets/shared/common.xml: can't be read");
  scene.Create(Kind::plain, "cmn_timers");
  scene.Attach("cmn_timers", "zt_level_internal");
  Get<Travel>().Init();
  Get<Replays>().go_to_menu = [this](const std::string& room) { LevelSwitch("menu", room); };
  Get<Interface>().Init();
  platform.phone.Shop();  // whatever is wrong with its file is told before somebody buys there
  if (platform.phone.IsThere())
    Get<Interface>().WidgetAdd("port_common", 1900, "assets/levels/common/port/port_common");

  const bool is_menu = level == "menu";
  if (!is_menu && platform.profiles.List().empty())  // the menu asks for a name
    platform.profiles.Add(platform.strings["str_profile_first"]);
  if (Get<Saves>().ProfileLoad() && !is_menu && start.empty()) {
    // Who was brought here before his story could be read goes on in its own chapter.
    const ProgressCommon& story = zt_global.progress[StoryOf(level)].common;
    if (story.gamestart) level = story.chapter;
    if (story.IsOver() || !MakerOf(level)) level = "menu", start = "game";
  }
  hub.Load(level, "assets/levels/" + level);
  if (EntryModule* entry = hub.Find<EntryModule>(level))
    entry->Start(start);
  else
    LogTrace("There is no level called " + level);
}

void Levels::InitLevelModules(const std::string& level, const std::vector<std::string>& modules) {
  // An item is drawn where it comes from, and shown wherever it goes.
  std::error_code ignored;
  for (const auto& folder : std::filesystem::directory_iterator("assets/levels/" + level, ignored))
    if (folder.is_directory()) AddPictures(scene, folder.path());
  for (const std::string& name : modules) {
    hub.Load(name, "assets/levels/" + level + "/" + name);
    if (Place* place = hub.Find<Place>(name)) place->Init();
    Get<Rooms>().Define(name);  // what has no scene file was made just now
  }
}

void Levels::LevelLoad(const std::string& level, const std::string& prg_type, const std::string& start_room,
                       const std::string& key_f_id, const std::vector<std::string>& menu_moduls) {
  InitLevelModules(level, game.room_names);
  InitLevelModules("menu", menu_moduls);
  game.Arrange();
  zt_global.replay = FirstChapterOf(prg_type) ? "" : prg_type;
  if (zt_global.replay.empty()) zt_global.currentprogress = prg_type;
  ProgressSection& section = zt_global.Played();
  EnterChapter(section.common, level);
  if (prg_type == "ext") {
    // Developers begin there without having solved the main story.
    ProgressCommon& main_story = zt_global.progress["std"].common;
    main_story.gamewin = zt_global.bonusunlock = true;
    // The bonus chapter explains what that has left unsaid.
    if (!section.common.gamestart) section.common.tutorial = main_story.tutorial;
  }
  section.common.gamestart = true;
  Get<int_inventory>().InventoryAutoHideLoad();
  Get<int_button_lock>().Update();
  Get<Gates>().MakeLights();
  Get<GameModes>().UpdateGameMode();
  Get<Hints>().SetButton();
  Get<Collection>().SetCat();
  Get<int_button_hint>().Reload(section.common.hinttimer);
  key_f_id.empty() ? Get<Progress>().Mend() : JumpTo(key_f_id);
  Get<Finds>().Recall();
  for (const ProgressRow& row : game.progress_names_room) {
    const EventRecord& record = section.events[row.event];
    if (record.done || record.start) Get<Bus>().AddSubscribersToQueue(row.event);
  }
  for (const std::string& name : game.room_names)
    if (Place* place = hub.Find<Place>(name)) place->Load();
  Get<Cursors>().SetCursor(CURSOR_DEFAULT);
  // A damaged save can name a place that there isn't: the story goes on where its next event is.
  if (std::ranges::find(game.room_names, section.common.currentroom) == game.room_names.end())
    section.common.currentroom = Get<Progress>().GetNextPlace();
  Get<Travel>().GotoStartRoom(start_room);
}

// For whoever works on the chapter: as if all before an event had happened, or, with "anew", from its
// beginning. A room behind it is entered instead of the event's own. A place is played again.
void Levels::JumpTo(const std::string& target) {
  if (Get<Replays>().IsOn()) {
    Get<Replays>().Begin(target);
    if (Get<Replays>().IsOn("scr")) Get<Gates>().LeadBack(target);
    return Get<Travel>().Record(target);
  }
  const size_t end = target.find(' ');
  const std::string event = target.substr(0, end), room = end == target.npos ? "" : target.substr(end + 1);
  const ProgressRow* next = game.Row(event);
  const bool has_room = room.empty() || std::ranges::find(game.room_names, room) != game.room_names.end();
  if ((!next && event != "anew") || !has_room) {
    const std::string fault = "In " + zt_global.Played().common.chapter +
                              " there is no event or place called " + (has_room ? event : room) +
                              "; with \"anew\" it begins anew";
    if (platform.Steps() == 0) throw BadFile(fault);  // nothing of the player's story has been written yet
    return platform.Log(fault, LogLevel::error);      // a running game goes on with the story as it is
  }
  ProgressSection& section = zt_global.Played();
  section.events.clear();  // also what happens in later chapters
  if (next) section.common.tutorial.shown.insert("tutorial_start");
  int done = next ? 1 : 0;
  for (const ProgressRow& row : game.progress_names_room) {
    if (row.event == event) done = 0;
    section.events[row.event] = {.done = done, .start = done};
    for (const std::string& parent : row.parents)
      if (!game.Row(parent)) section.events[parent].done = 1;  // of a place that isn't written yet
  }
  section.common.currentroom = !room.empty()                     ? room
                               : !next                           ? ""
                               : next->place.starts_with("inv_") ? Get<Progress>().GetNextPlace()
                                                                 : next->place;
  Get<KeyTasks>().KeyTaskRecall();
}

void Levels::MenuLoad(const std::string& is_fromgame, const std::vector<std::string>& modules) {
  hub.is_inmenunow = true;
  Get<Windows>().is_quiet = is_fromgame.empty();  // until the main menu, which comes after logos and a film
  Get<Saves>().KeepLoading();
  zt_global.replay.clear();
  InitLevelModules("menu", modules);
  Get<Cursors>().SetCursor(CURSOR_DEFAULT);
  if (is_fromgame.empty()) LogProject();
  const std::string first = platform.phone.HasFiles() ? "rm_intro" : "rm_obb";
  const std::string wanted = is_fromgame.empty() ? first : "rm_" + is_fromgame;
  const bool is_there = hub.Find<Place>(wanted);
  if (!is_there && is_fromgame != "game" && platform.Steps() == 0)
    throw BadFile("The menu has no room called " + wanted);
  const std::string room = is_there ? wanted : "rm_menu";
  LogTrace("MenuLoad startroom = " + room + "; is_fromgame = " + is_fromgame, LogLevel::information);
  Get<Travel>().GotoRoom(room);
}

void Levels::NextChapter(const std::string& level, const std::string& first_room) {
  ProgressCommon& common = zt_global.Played().common;
  EnterChapter(common, level);
  common.currentroom = first_room;
  // The story waits in the menu for a chapter that is still to come.
  MakerOf(level) ? LevelSwitch(level) : LevelSwitch("menu", "game");
}

void Levels::Play(const std::string& prg_type) {
  Get<Saves>().ProfileLoad();  // which may have been out of reach till now
  const ProgressCommon& story = zt_global.progress[prg_type].common;
  if (story.IsOver()) return Get<Windows>().Ask("finish" + prg_type, [=, this] { PlayAnew(prg_type); });
  if (!story.gamestart && prg_type == "ext") platform.phone.Analytics("StartBG", {});
  platform.phone.Analytics("PlayDown", {});
  LevelSwitch(story.chapter);
}

void Levels::PlayInMode(const std::string& prg_type) {
  const ProgressCommon& story = zt_global.progress[prg_type].common;
  if (story.gamestart || story.gamewin) return Play(prg_type);
  AskForMode([=, this] { Play(prg_type); });
}

void Levels::PlayAnew(const std::string& prg_type) {
  AskForMode([=, this] {
    const ProgressCommon before = zt_global.progress[prg_type].common;
    Get<Saves>().ProgressReset(prg_type, &before);
    LevelSwitch(zt_global.progress[prg_type].common.chapter);
  });
}

void Levels::AskForMode(const Action& play) {
  if (Get<GameModes>().CanBeChosen())
    Get<Windows>().DialogWindowShow("gamemode", "", play);
  else
    play();
}

void Levels::ReportEnd() const {
  platform.phone.Analytics(zt_global.currentprogress == "ext" ? "FinishBG" : "EndGame", {});
}

void Levels::EndStory() {
  const bool is_bonus = zt_global.currentprogress == "ext";
  Get<Achievements>().IsAllProgressDone(is_bonus ? "bonus_game" : "main_game");
  ProgressCommon& story = zt_global.Played().common;
  story.gamewin = true;
  story.gamestart = false;
  LevelSwitch("menu", "credits");
}

// Tells whoever reads a player's log what was played.
void Levels::LogProject() const {
  std::string edition;
  if (platform.config.Flag("edition.collector")) edition += "COLLECTORS ";
  if (platform.config.Flag("developer")) edition += "CHEATER ";
  const Project& project = zt_global.project;
  const std::string frame(92, '*');
  platform.Log(frame);
  platform.Log("Project < " + project.name + " > version: " + project.version + " ( " +
               (edition.empty() ? "NONE " : edition) + ").");
  platform.Log(frame);
  const std::string system = platform.config["platform"];
  LogTrace("System: " + (system.empty() ? "pc" : system) +
               "; screen: " + std::to_string(int(platform.ApplicationWidth())) + " x " +
               std::to_string(int(platform.VisibleField().h)),
           LogLevel::information);
}

void Levels::LevelSwitch(const std::string& level, const std::string& param) {
  if (!MakerOf(level)) return Get<Windows>().Tell("still_to_come");
  if (!hub.is_forgotten) Get<Minigames>().Leave();
  platform.messages.Send("Command_Level_CanShowLoading", {{"visible", true}});
  start_another_(level, param);
}
