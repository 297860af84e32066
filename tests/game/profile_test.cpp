// What the game remembers about a player, and that nothing of it is ever lost.
#include "shared/profile.h"

#include <sys/resource.h>

#include <csignal>
#include <filesystem>
#include <fstream>
#include <limits>

#include "interface/windows.h"
#include "platform/files.h"
#include "platform/profiles.h"
#include "rules/levels.h"
#include "rules/mod_room.h"
#include "rules/progress.h"
#include "rules/saves.h"
#include "rules/travel.h"
#include "test_level.h"

namespace {

// While it lasts, no file can grow, as on a full disk.
class FullDisk {
 public:
  FullDisk() {
    std::signal(SIGXFSZ, SIG_IGN);
    getrlimit(RLIMIT_FSIZE, &before_);
    rlimit full = before_;
    full.rlim_cur = 8;
    setrlimit(RLIMIT_FSIZE, &full);
  }
  ~FullDisk() { setrlimit(RLIMIT_FSIZE, &before_); }

 private:
  rlimit before_;
};

class TestMenu : public EntryModule {
 public:
  using EntryModule::EntryModule;
  void Start(const std::string&) override { Get<Levels>().MenuLoad("game", {}); }
};

}  // namespace

template struct Registered<TestMenu, "test_menu">;

class ProfileTest : public LevelTest {
 protected:
  // Makes the table that the current profile has on the disk.
  void Store(const nlohmann::json& table) {
    Profiles profiles(home + "/profiles");
    profiles.Load();
    ASSERT_TRUE(profiles.Save(table));
  }

  // The files that hold a text.
  std::vector<std::string> FilesWith(const std::string& text) {
    std::vector<std::string> found;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(home))
      if (entry.is_regular_file() && ReadFile(entry.path()).find(text) != text.npos)
        found.push_back(entry.path());
    return found;
  }

  ProgressSection& Story() { return app->zt_global.progress["std"]; }
};

TEST_F(ProfileTest, ANewPlayerBeginsWithTheDefaults) {
  const Profile& table = app->zt_global;
  EXPECT_EQ(app->platform.profiles.List(), (Lines{"Player"}));
  EXPECT_EQ(table.project.name, "The Agency");
  EXPECT_EQ(table.gamemode, casual);
  EXPECT_TRUE(table.gamemode_custom.skip && table.gamemode_custom.text);
  EXPECT_EQ(table.gamemode_custom.hint_value, 60);
  std::map<std::string, std::string> chapters;
  for (const auto& [type, section] : table.progress) chapters[type] = section.common.chapter;
  EXPECT_EQ(chapters,
            (std::map<std::string, std::string>{
                {"std", "test_level"}, {"ext", "levelext"}, {"scr", "levelscr"}, {"exp", "level"}}));

  for (const auto& [typed, name] : {std::pair{"  Ann Lee ", "Ann Lee"}, {"   ", ""}, {"\tAnn", "\tAnn"}})
    EXPECT_EQ(Saves::ProfileNameTrim(typed), name);
}

TEST_F(ProfileTest, AResetKeepsOnlyThatTheStoryWasWon) {
  Get<Progress>().SetEventDone("get_key");
  Story().common = {.gamestart = true, .gamewin = true, .chapter = "level3", .currentroom = "rm_yard"};
  ProgressCommon& bonus = app->zt_global.progress["ext"].common;
  bonus = {.gamestart = true, .task_current = "task4_1", .strategy_guide_page = 3};
  Get<Saves>().ProgressReset("std", &Story().common);
  EXPECT_TRUE(Story().common.gamewin);
  EXPECT_FALSE(Story().common.gamestart);
  EXPECT_EQ(Story().common.chapter, "level1");
  EXPECT_EQ(Story().common.currentroom, "");
  EXPECT_TRUE(Story().events.empty());
  EXPECT_TRUE(bonus.gamestart && bonus.task_current == "task4_1" && bonus.strategy_guide_page == 3);
  Get<Saves>().ProgressReset("std");
  EXPECT_FALSE(Story().common.gamewin);
  Get<Saves>().ProgressReset("std", &Story().common);
  EXPECT_FALSE(Story().common.gamewin);
}

TEST_F(ProfileTest, AnOlderTableGetsWhatItLacksAndKeepsWhatItHas) {
  Store(
      {{"project", {{"name", "The Agency"}, {"version", "0.0.1"}}},
       {"gamemode", 3},
       {"gamemode_custom", {{"hint", false}}},
       {"progress",
        {{"std", {{"events", {{"use_key", {{"done", 1}}}}}}}, {"ext", {{"common", {{"gamewin", true}}}}}}}});
  app.reset();
  Start("test_level");
  const Profile& table = app->zt_global;
  EXPECT_EQ(table.gamemode, custom);
  EXPECT_FALSE(table.gamemode_custom.hint);
  EXPECT_TRUE(Get<Progress>().IsEventDone("use_key"));
  EXPECT_TRUE(app->zt_global.progress["ext"].common.gamewin);

  EXPECT_TRUE(table.gamemode_custom.skip);
  EXPECT_EQ(table.gamemode_custom.hint_value, 60);
  EXPECT_EQ(app->zt_global.progress["ext"].common.chapter, "levelext");
  EXPECT_TRUE(table.progress.contains("scr"));
  EXPECT_NE(table.project.version, "0.0.1") << "the game's own version, not that of the save";
}

TEST_F(ProfileTest, WhatMakesNoSenseIsMendedAndWhatANewerVersionSavedIsKept) {
  Store({{"gamemode", 77},
         {"level", 1e300},
         {"wrongapply", nullptr},
         {"gamemode_custom", {{"hint_value", "soon"}, {"skip", false}}},
         {"weather", {{"rain", true}}},
         {"progress",
          {{"std",
            {{"common", {{"hinttimer", nullptr}, {"moon", 3}}},
             {"events",
              {{"get_key", {{"done", 7}, {"start", 0}}},
               {"use_key",
                {{"done", 1}, {"start", 0}, {"state", {{"board", {1, 2}}}}, {"colour", "red"}}}}}}}}}});
  app.reset();
  Start("test_level");
  const Profile& table = app->zt_global;
  EXPECT_EQ(table.gamemode, casual);
  EXPECT_EQ(table.gamemode_custom.hint_value, 60);
  EXPECT_FALSE(table.gamemode_custom.skip);
  EXPECT_TRUE(Get<Progress>().IsEventDone("get_key")) << "the key has been used";
  EXPECT_EQ(Get<Progress>().RecordOf("use_key").state["board"][1], 2);

  app->zt_global.progress["std"].common.hinttimer = std::numeric_limits<double>::quiet_NaN();
  Get<Saves>().ProfileSave();
  const nlohmann::json saved = Saved();
  EXPECT_EQ(saved["weather"]["rain"], true);
  EXPECT_EQ(saved["progress"]["std"]["common"]["moon"], 3);
  EXPECT_EQ(saved["progress"]["std"]["common"]["hinttimer"], 0);
  EXPECT_EQ(saved["progress"]["std"]["events"]["use_key"]["colour"], "red");
  EXPECT_EQ(saved["progress"]["std"]["events"]["use_key"]["state"]["board"].size(), 2u);
}

TEST_F(ProfileTest, ADamagedProfileIsKeptAsideAndCostsNoOther) {
  Get<Progress>().SetEventDone("get_key");
  app->Close();
  app.reset();
  {
    Profiles profiles(home + "/profiles");
    ASSERT_TRUE(profiles.Add("Ann") && profiles.SetCurrent("Ann"));
  }
  const char* damages[] = {
      R"({"task_current": "mark", "progr)", R"(["mark"])", R"({"task_current": "mark", "progress": 5})",
      R"({"task_current": "mark", "progress": {"std": {"events": {"get_key": "done"}}}})"};
  size_t kept = 0;
  for (const std::string damage : damages) {
    SCOPED_TRACE(damage);
    Store({{"task_current", "whole"}});
    const std::vector<std::string> files = FilesWith("whole");
    ASSERT_EQ(files.size(), 1u);
    std::ofstream(files.front()) << damage;

    Start("test_level");
    EXPECT_EQ(Get<room>().GetCurrent(), "rm_hall");
    EXPECT_FALSE(Get<Progress>().IsEventDone("get_key"));
    EXPECT_EQ(FilesWith("mark").size(), ++kept);
    ASSERT_EQ(scene()["txt_dialog_common"].text, "str_dialog_common_corrupt") << "the player is told";
    Press("dialog_common_button_center");

    Get<Progress>().SetEventDone("use_key");
    Start("test_level");
    EXPECT_FALSE(scene().Exists("txt_dialog_common")) << "once";
    EXPECT_TRUE(Get<Progress>().IsEventDone("use_key"));
    app->Close();
    app.reset();
  }
  Profiles(home + "/profiles").SetCurrent("Player");
  Start("test_level");
  EXPECT_TRUE(Get<Progress>().IsEventDone("get_key"));
}

TEST_F(ProfileTest, WhateverStandsInAProfileTheStoryGoesOnAndNothingIsLost) {
  const std::pair<const char*, nlohmann::json> damages[] = {
      {"/progress/std/events/use_key/state", "mark"},
      {"/progress/std/events/use_key/state", {"mark"}},
      {"/progress/std/common/currentroom", {{"mark", 1}}},
      {"/progress/std/common/tutorial", "mark"},
      {"/progress/std/common/strategy_guide_page", "mark"},
      {"/progress/ext/common", {{"chapter", {"mark"}}}},
      {"/replayed/left/ho_stars", "mark"},
      {"/feats", {{"modes", "mark"}}},
      {"/collection", "mark"},
      {"/currentprogress", {"mark"}}};
  for (const auto& [where, damage] : damages) {
    SCOPED_TRACE(where);
    Get<Progress>().SetEventDone("get_key");
    app->Close();
    app.reset();
    nlohmann::json table = Saved();
    table[nlohmann::json::json_pointer(where)] = damage;
    Store(table);

    Start("test_level");
    EXPECT_TRUE(Done("get_key")) << "the rest of it counts";
    EXPECT_EQ(Get<room>().GetCurrent(), "rm_hall");
    Get<Progress>().RecordOf("use_key").state["board"] = 1;
    app->zt_global.replayed.left["ho_stars"] = {{"board", 1}};
    Start("test_level");
    EXPECT_EQ(Get<Progress>().RecordOf("use_key").state["board"], 1);
    const std::vector<std::string> kept = FilesWith("mark");
    ASSERT_EQ(kept.size(), 1u);
    std::filesystem::remove(kept.front());
  }
  Start("test_level");
  EXPECT_EQ(FilesWith("get_key").size(), 1u) << "what is whole needs no copy";
}

TEST_F(ProfileTest, AStoryWhosePlaceIsLostGoesOnWhereItsNextEventIs) {
  for (const char* event : {"get_key", "use_key"}) Get<Progress>().SetEventDone(event);
  for (const char* lost : {"-1", "", "rm_credits"}) {
    SCOPED_TRACE(lost);
    Story().common.currentroom = lost;
    Start("test_level");
    EXPECT_EQ(Get<room>().GetCurrent(), "rm_attic");
  }
}

TEST_F(ProfileTest, GamesThatWereSavedWhenBothStoriesHadOneTaskKeepIt) {
  for (const char* played : {"std", "ext"}) {
    Store({{"task_current", "task"},
           {"strategy_guide_page", 3},
           {"tutorial", {{"wanted", 2}, {"shown", {"tutorial_start"}}}},
           {"currentprogress", played}});
    app.reset();
    Start("test_menu");
    for (const char* story : {"std", "ext"}) {
      const ProgressCommon& common = app->zt_global.progress[story].common;
      EXPECT_EQ(common.task_current, played == story ? "task" : "");
      EXPECT_EQ(common.strategy_guide_page, played == story ? 3 : 0);
      EXPECT_EQ(common.tutorial.wanted, TutorialRecord::matters);
      EXPECT_TRUE(common.tutorial.shown.contains("tutorial_start"));
    }
    app->zt_global.progress[played].common.task_current = "next";
    Start("test_menu");
    EXPECT_EQ(app->zt_global.progress[played].common.task_current, "next");
  }
}

TEST_F(ProfileTest, WhatCantBeKeptAsideIsNeverOverwritten) {
  for (const char* level : {"test_level", "test_menu"}) {
    SCOPED_TRACE(level);
    Store({{"task_current", "mark"}, {"progress", 5}});
    app.reset();
    const std::string file = FilesWith("mark").front();
    std::filesystem::create_directory(file + ".damaged");  // in the way
    Start(level);
    Get<Saves>().ProfileSave();
    Get<Levels>().LevelSwitch("test_level");
    Run(1);
    EXPECT_EQ(Get<room>().GetCurrent(), "rm_hall");
    app->Close();
    EXPECT_EQ(FilesWith("mark").size(), 1u);
  }
}

TEST_F(ProfileTest, ALevelSwitchCarriesOverWhatWasWrittenAfterAskingForIt) {
  Get<Levels>().LevelSwitch("test_menu");
  Story().common.currentroom = "rm_yard";
  Run(1);
  EXPECT_EQ(Saved()["progress"]["std"]["common"]["currentroom"], "rm_yard");
  Get<Levels>().LevelSwitch("test_level");
  Run(1);
  EXPECT_EQ(Get<room>().GetCurrent(), "rm_yard");
}

TEST_F(ProfileTest, ClosingTheGameSavesIt) {
  Get<Progress>().SetEventDone("get_key");
  EXPECT_EQ(Saved()["progress"]["std"]["events"]["get_key"]["done"], 0);
  app->Close();
  EXPECT_EQ(Saved()["progress"]["std"]["events"]["get_key"]["done"], 1);
}

TEST_F(ProfileTest, WhatHappensIsSavedAtOnce) {
  for (const char* event : {"get_key", "use_key"}) {
    Get<Progress>().Happened(event);
    Run(0.1);
    EXPECT_EQ(Saved()["progress"]["std"]["events"][event]["done"], 1) << "though the computer may fail";
  }
}

TEST_F(ProfileTest, AFullDiskCostsNothing) {
  Get<Progress>().SetEventDone("get_key");
  Get<Travel>().GotoRoom("rm_attic");
  Run(1);
  const nlohmann::json before = Saved();
  {
    const FullDisk full;
    Get<Progress>().SetEventDone("use_key");
    for (const bool is_told : {true, false}) {
      Get<Levels>().LevelSwitch("test_level");
      Run(1);
      Get<Travel>().GotoRoom("rm_yard");
      Run(1);
      EXPECT_EQ(scene().Exists("txt_dialog_common"), is_told) << "the player is told once";
    }
  }
  EXPECT_TRUE(WasLogged("could not be saved"));
  EXPECT_EQ(Saved(), before);
  EXPECT_TRUE(Get<Progress>().IsEventDone("use_key")) << "the game goes on with what it knows";
  EXPECT_EQ(Get<room>().GetCurrent(), "rm_yard");
  Start("test_level");
  EXPECT_TRUE(Get<Progress>().IsEventDone("use_key")) << "saved as soon as there is room";
}

TEST_F(ProfileTest, AWarningThatAFilmHeldBackComesInTheNextLevel) {
  const FullDisk full;
  Get<Windows>().is_quiet = true;
  Get<Progress>().SetEventDone("get_key");
  Run(1);
  EXPECT_FALSE(scene().Exists("txt_dialog_common"));
  Get<Levels>().LevelSwitch("test_level");
  Run(1);
  Get<Travel>().GotoRoom("rm_yard");
  Run(1);
  EXPECT_TRUE(scene().Exists("txt_dialog_common"));
}

TEST_F(ProfileTest, WithoutAFolderToWriteToTheGameCanStillBePlayed) {
  app.reset();
  std::filesystem::remove_all(home);
  std::ofstream(home) << "a file in the way";
  Start("test_level");
  Get<Progress>().SetEventDone("get_key");
  Get<Levels>().LevelSwitch("test_level");
  Run(1);
  EXPECT_TRUE(Get<Progress>().IsEventDone("get_key"));
  EXPECT_FALSE(scene().Exists("txt_dialog_common")) << "nothing was damaged";
  EXPECT_TRUE(WasLogged("saved"));
}

TEST_F(ProfileTest, EachPlayerHasATableOfHisOwn) {
  Get<Progress>().SetEventDone("get_key");
  Get<Saves>().ProfileSave();
  ASSERT_TRUE(app->platform.profiles.Add("Ann"));
  Get<Saves>().ProfileSet("Ann");
  EXPECT_FALSE(Story().events["get_key"].done);
  app->zt_global.gamemode = hardcore;
  Get<Saves>().ProfileSave();
  Get<Saves>().ProfileSet("Player");
  EXPECT_TRUE(Story().events["get_key"].done);
  EXPECT_EQ(app->zt_global.gamemode, casual);
  Get<Saves>().ProfileSet("Ann");
  EXPECT_EQ(app->zt_global.gamemode, hardcore);
}

TEST_F(ProfileTest, AChangeOfPlayersOnAFullDiskCostsNothing) {
  ASSERT_TRUE(app->platform.profiles.Add("Ann"));
  Get<Progress>().SetEventDone("get_key");
  Run(1);
  {
    const FullDisk full;
    Get<Progress>().SetEventDone("use_key");
    Run(1);
    Get<Saves>().ProfileSet("Ann");
    Run(1);
    EXPECT_EQ(app->zt_global.owner, "Ann") << "who was chosen plays";
  }
  Start("test_level");  // written as soon as there is room
  Get<Saves>().ProfileSet("Player");
  EXPECT_TRUE(Get<Progress>().IsEventDone("use_key")) << "what was played on the full disk";
}

TEST_F(ProfileTest, WhoseFolderGoesWhileHePlaysIsTold) {
  std::filesystem::remove_all(home + "/profiles");
  Get<Progress>().SetEventDone("use_key");
  Get<Saves>().ProfileSave();
  Run(2);
  EXPECT_TRUE(WasLogged("could not be saved"));
  EXPECT_TRUE(scene().Exists("txt_dialog_common"));
}
