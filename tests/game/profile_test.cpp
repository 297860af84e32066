// What the game remembers about a player, and that nothing of it is ever lost.
#include "shared/profile.h"

#include <sys/resource.h>

#include <csignal>
#include <filesystem>
#include <fstream>
#include <limits>

#include "interface/int_button_hint.h"
#include "interface/windows.h"
#include "platform/files.h"
#include "platform/profiles.h"
#include "rules/levels.h"
#include "rules/progress.h"
#include "rules/rooms.h"
#include "rules/saves.h"
#include "rules/travel.h"
#include "test_level.h"

namespace {

// While it lasts, no file can grow, as on a full disk.
class FullDisk {
 public:
  // Going over RLIMIT_FSIZE sends SIGXFSZ, which by default ends the process. With the signal
  // ignored the write merely fails with EFBIG, so the game sees an ordinary write error and the
  // test lives on.
  FullDisk() {
    std::signal(SIGXFSZ, SIG_IGN);
    getrlimit(RLIMIT_FSIZE, &before_);
    rlimit full = before_;
    // Only the soft limit drops, because an ordinary process may lower its hard limit but not
    // raise it again, and the destructor has to undo this. Eight bytes still fit into a file, so a
    // very short text can be written while a JSON table can't. Making folders, renaming and
    // removing go on working.
    full.rlim_cur = 8;
    setrlimit(RLIMIT_FSIZE, &full);
  }
  // The old limit returns at the end of the scope, so a test chooses with its braces when there is
  // room again.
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

// The tests name this level only by the string "test_menu". The explicit instantiation brings the
// template's members into being though no code here uses them.
template struct Registered<TestMenu, "test_menu">;

// The helpers look from two sides: Story() is the table in the running game's memory, while
// Players(), IsSaved() and FilesWith() go to the files under home. A test compares both to tell
// what the game knows from what would be left after a power failure.
class ProfileTest : public LevelTest {
 protected:
  // Makes the table that the current profile has on the disk.
  void Store(const nlohmann::json& table) {
    // The table is loaded before it is replaced, so this Profiles object has read the file that it
    // then overwrites. What was read is thrown away, so nothing of the old table is mixed into the
    // new one.
    Alone<Profiles> profiles(home + "/profiles");
    nlohmann::json before;
    profiles.Load(profiles.CurrentNumber(), before);
    // A failed ASSERT leaves only this helper. The calling test counts as failed but still runs
    // on.
    ASSERT_TRUE(profiles.Save(profiles.CurrentNumber(), table));
  }

  Lines Players() {
    Lines names;
    // A Profiles object of its own lists the folder, not the running game's, so a name that exists
    // only in the game's memory doesn't count.
    for (const Profiles::Player& player : Alone<Profiles>(home + "/profiles").List())
      names.push_back(player.name);
    return names;
  }

  // As it stands on the disk.
  bool IsSaved(const std::string& event, int player = 0) const {
    // Compared with the number 1, so a stored true or 7 would count as not saved: JSON booleans
    // and numbers are never equal here.
    return SavedTable(player)["progress"]["std"]["events"][event]["done"] == 1;
  }

  std::string Message() {
    // Without a dialog text the answer is "", so a test can expect silence and a message in the
    // same way. The text is the one that stands in the scene, whether or not it is new.
    return scene().Exists("txt_dialog_common") ? scene()["txt_dialog_common"].text : "";
  }

  std::string Path(const std::string& file) const { return home + "/profiles/" + file; }

  // The files that hold a text.
  std::vector<std::string> FilesWith(const std::string& text) {
    // The whole of home is searched, so copies are found whatever they are called and wherever
    // they lie. Tests plant a rare word such as "mark" and count the files that hold it; the word
    // must not occur in an ordinary table.
    std::vector<std::string> found;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(home))
      if (entry.is_regular_file() && ReadFile(entry.path()).find(text) != text.npos)
        found.push_back(entry.path());
    return found;
  }

  // Asked for anew at each use, since a reference that outlived app.reset() would dangle.
  ProgressSection& Story() { return app->zt_global.progress["std"]; }
};

TEST_F(ProfileTest, ANewPlayerBeginsWithTheDefaults) {
  const Profile& table = app->zt_global;
  EXPECT_EQ(Players(), Lines{"Player"});
  EXPECT_EQ(table.project.name, "The Agency");
  EXPECT_EQ(table.gamemode, casual);
  EXPECT_TRUE(table.gamemode_custom.skip && table.gamemode_custom.text);
  EXPECT_EQ(table.gamemode_custom.hint_value, 60);
  // Gathered into one map so that a single comparison checks keys and values: a missing section
  // fails as surely as a superfluous one.
  std::map<std::string, std::string> chapters;
  for (const auto& [type, section] : table.progress) chapters[type] = section.common.chapter;
  EXPECT_EQ(chapters,
            (std::map<std::string, std::string>{
                {"std", "test_level"}, {"ext", "levelext"}, {"scr", "levelscr"}, {"exp", "level"}}));

  // Only spaces at the ends are cut. The one inside "Ann Lee" stays, three spaces leave an empty
  // name, and a tab is not touched.
  for (const auto& [typed, name] : {std::pair{"  Ann Lee ", "Ann Lee"}, {"   ", ""}, {"\tAnn", "\tAnn"}})
    EXPECT_EQ(Saves::ProfileNameTrim(typed), name);
}

TEST_F(ProfileTest, AResetKeepsOnlyThatTheStoryWasWon) {
  Get<Progress>().SetEventDone("get_key");
  Story().common = {.gamestart = true, .gamewin = true, .chapter = "level3", .currentroom = "rm_yard"};
  ProgressCommon& bonus = app->zt_global.progress["ext"].common;
  bonus = {.gamestart = true, .task_current = "task4_1", .strategy_guide_page = 3};
  // The second argument points into the very section that is reset, so ProgressReset must take
  // gamewin from it before it clears the section.
  Get<Saves>().ProgressReset("std", &Story().common);
  EXPECT_TRUE(Story().common.gamewin);
  EXPECT_FALSE(Story().common.gamestart);
  EXPECT_EQ(Story().common.chapter, "level1");
  EXPECT_EQ(Story().common.currentroom, "");
  EXPECT_TRUE(Story().events.empty());
  EXPECT_TRUE(bonus.gamestart && bonus.task_current == "task4_1" && bonus.strategy_guide_page == 3);
  // Without the second argument nothing is carried over, so the victory goes as well.
  Get<Saves>().ProgressReset("std");
  EXPECT_FALSE(Story().common.gamewin);
  // The flag is now false and has to stay so: the argument carries the old value over and doesn't
  // simply set true.
  Get<Saves>().ProgressReset("std", &Story().common);
  EXPECT_FALSE(Story().common.gamewin);
}

TEST(ProfileFileTest, PlayersHaveTheseNamesOnTheirDisks) {
  Profile profile;
  // Indexing creates the section. Without it the paths under progress/std would be missing from
  // the list.
  profile.progress["std"];
  // flatten() turns the tree into one entry for each leaf, with its path as the key, and an empty
  // list or object counts as a leaf too. So "progress/std/events" appears although no event is in
  // it.
  const nlohmann::json saved = ToJson(profile).flatten();
  std::string names;
  // The leading slash is dropped and a space ends each name: "/feats/hints" becomes "feats/hints
  // ". The JSON object keeps its keys sorted, so the order doesn't depend on the order in which
  // ToJson writes them.
  for (const auto& [path, value] : saved.items()) names += path.substr(1) + " ";
  EXPECT_EQ(
      names,
      "achievements agreed bbt bonusunlock bot_level collection currentprogress expedition_page "
      "feats/hints feats/minigames feats/modes feats/quick_minigames feats/quick_scenes feats/scenes "
      "finished gamemode gamemode_custom/cursor gamemode_custom/hint gamemode_custom/hint_value "
      "gamemode_custom/plus_inv gamemode_custom/skip gamemode_custom/skip_value "
      "gamemode_custom/sparkle_area gamemode_custom/tasks gamemode_custom/text gamemode_custom/tutorial "
      "inventory_autohide level notification_test previous_scene progress/std/common/chapter "
      "progress/std/common/currentroom progress/std/common/gamestart progress/std/common/gamewin "
      "progress/std/common/hinttimer progress/std/common/looked_at "
      "progress/std/common/strategy_guide_page progress/std/common/task_current "
      "progress/std/common/task_is_new progress/std/common/tutorial/shown "
      "progress/std/common/tutorial/wanted progress/std/events project/name project/version puzzle_page "
      "replayed/kind replayed/left replayed/number replayed/place replayed/won secretunlock untold "
      "wrongapply ")
      << "whoever changes one takes from them what stands under it";
}

TEST_F(ProfileTest, AnOlderTableGetsWhatItLacksAndKeepsWhatItHas) {
  Store(
      {{"project", {{"name", "The Agency"}, {"version", "0.0.1"}}},
       {"gamemode", 3},
       {"gamemode_custom", {{"hint", false}}},
       {"feats", {{"minigames", {"cardindex", "oldnewspapers"}}}},
       {"progress",
        {{"std", {{"events", {{"use_key", {{"done", 1}}}}}}}, {"ext", {{"common", {{"gamewin", true}}}}}}}});
  // The game is dropped without Close(), which would save the running table and so compete with
  // the one just stored.
  app.reset();
  Start("test_level");
  const Profile& table = app->zt_global;
  EXPECT_EQ(table.gamemode, custom);
  EXPECT_FALSE(table.gamemode_custom.hint);
  EXPECT_TRUE(Get<Progress>().IsEventDone("use_key"));
  EXPECT_TRUE(app->zt_global.progress["ext"].common.gamewin);

  // From here on stand values that the stored table lacks. Its gamemode_custom has only hint, so
  // skip and hint_value must come from the defaults, and "ext" gets its chapter although the
  // section itself was there.
  EXPECT_TRUE(table.gamemode_custom.skip);
  EXPECT_EQ(table.gamemode_custom.hint_value, 60);
  EXPECT_EQ(app->zt_global.progress["ext"].common.chapter, "levelext");
  EXPECT_TRUE(table.progress.contains("scr"));
  EXPECT_EQ(table.feats.minigames, std::set<std::string>{"cardindex"}) << "the other is no riddle any more";
  EXPECT_NE(table.project.version, "0.0.1") << "the game's own version, not that of the save";
}

TEST_F(ProfileTest, WhatMakesNoSenseIsMendedAndWhatANewerVersionSavedIsKept) {
  // Three kinds of oddity in one table: values of the wrong type or range, which fall back singly
  // while a good neighbour like skip stays; unknown keys at the top, in common and in an event,
  // which must survive the next save; and a done of 7, which still counts as done.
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

  // JSON has no NaN, and the library would write null for it. The save is expected to hold 0, so
  // that the timer is a number when it is read again.
  app->zt_global.progress["std"].common.hinttimer = std::numeric_limits<double>::quiet_NaN();
  Get<Saves>().ProfileSave();
  const nlohmann::json saved = SavedTable();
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
    Alone<Profiles> profiles(home + "/profiles");
    // Ann becomes the current player, so the damage below hits her file. The first player's
    // finished get_key lies untouched until the end of the test.
    profiles.SetCurrent(profiles.Add("Ann"));
  }
  // From a text that breaks off, over JSON that is no object, to wrong types further down. Each
  // holds "mark", by which the copies are counted.
  const char* damages[] = {R"({"task_current": "mark", "progr)", R"(["mark"])", R"({"progress": "mark"})",
                           R"({"progress": {"std": "mark"}})",
                           R"({"progress": {"std": {"events": ["mark"]}}})"};
  size_t kept = 0;
  for (const std::string damage : damages) {
    SCOPED_TRACE(damage);
    Store({{"task_current", "whole"}});
    // The file is found by its content, so the test needn't know Ann's number. There is just one,
    // because the damage of the round before has replaced the earlier "whole".
    const std::vector<std::string> files = FilesWith("whole");
    ASSERT_EQ(files.size(), 1u);
    folder.Write(files.front().substr(home.size()), damage);

    Start("test_level");
    EXPECT_EQ(Get<Rooms>().GetCurrent(), "rm_hall");
    EXPECT_FALSE(Get<Progress>().IsEventDone("get_key"));
    // One more file in each round, from 1 to 5: a new copy must not replace an older one, and the
    // profile in use must no longer hold the mark.
    EXPECT_EQ(FilesWith("mark").size(), ++kept);
    ASSERT_EQ(scene()["txt_dialog_common"].text, "str_dialog_common_corrupt") << "the player is told";
    Press("dialog_common_button_center");

    Get<Progress>().SetEventDone("use_key");
    // The second start reads what the first has saved in place of the damaged file, so there is
    // nothing left to report and use_key is there.
    Start("test_level");
    EXPECT_FALSE(scene().Exists("txt_dialog_common")) << "once";
    EXPECT_TRUE(Get<Progress>().IsEventDone("use_key"));
    app->Close();
    app.reset();
  }
  Alone<Profiles>(home + "/profiles").SetCurrent(1);
  Start("test_level");
  EXPECT_TRUE(Get<Progress>().IsEventDone("get_key"));
}

TEST_F(ProfileTest, WhateverStandsInAProfileTheStoryGoesOnAndNothingIsLost) {
  // Here the table is sound JSON and only one value in it is wrong. Unlike in the test above, the
  // story around it has to survive: get_key stays done and a copy of the file keeps the lost
  // value.
  const std::pair<const char*, nlohmann::json> damages[] = {
      {"/progress/std/events/use_key/state", "mark"},
      {"/progress/std/events/use_key/state", {"mark"}},
      {"/progress/std/events/use_key/done", "mark"},
      {"/progress/std/events/use_key", {"mark"}},
      {"/progress/std/common", "mark"},
      {"/progress/ext/common", {"mark"}},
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
    nlohmann::json table = SavedTable();
    // Indexing by a JSON pointer creates the missing steps of the path, so a place like
    // /replayed/left/ho_stars needn't exist beforehand.
    table[nlohmann::json::json_pointer(where)] = damage;
    Store(table);

    Start("test_level");
    EXPECT_TRUE(Done("get_key")) << "the rest of it counts";
    EXPECT_EQ(Get<Rooms>().GetCurrent(), "rm_hall");
    // Writing to places that some of the rounds have damaged, then starting again, shows that they
    // are usable and get saved, not merely skipped while reading.
    Get<Progress>().RecordOf("use_key").state["board"] = 1;
    app->zt_global.replayed.left["ho_stars"] = {{"board", 1}};
    Start("test_level");
    EXPECT_EQ(Get<Progress>().RecordOf("use_key").state["board"], 1);
    const std::vector<std::string> kept = FilesWith("mark");
    // Still one copy after two starts: the second found a mended table and made no other. It is
    // removed below so that the next round again counts from nothing.
    ASSERT_EQ(kept.size(), 1u);
    std::filesystem::remove(kept.front());
  }
  Start("test_level");
  EXPECT_EQ(FilesWith("get_key").size(), 1u) << "what is whole needs no copy";

  app.reset();
  // The table names only an event, with true instead of 1 and no collection at all. The find must
  // be worked out from the event that is done.
  Store({{"progress", {{"std", {{"events", {{"get_collect2_obj_7", {{"done", true}}}}}}}}}});
  Start("test_level");
  EXPECT_TRUE(Done("get_collect2_obj_7")) << "not written so by any game, but clear";
  EXPECT_TRUE(app->zt_global.collection.contains("get_collect2_obj_7")) << "the events tell the finds, too";
}

TEST_F(ProfileTest, AStoryWhosePlaceIsLostGoesOnWhereItsNextEventIs) {
  // With these two done the story has to go on in rm_attic. A mere fallback to the first room
  // would give rm_hall and fail.
  for (const char* event : {"get_key", "use_key"}) Get<Progress>().SetEventDone(event);
  for (const char* lost : {"-1", "", "rm_credits"}) {
    SCOPED_TRACE(lost);
    Story().common.currentroom = lost;
    Start("test_level");
    EXPECT_EQ(Get<Rooms>().GetCurrent(), "rm_attic");
  }
}

TEST_F(ProfileTest, GamesThatWereSavedWhenBothStoriesHadOneTaskKeepIt) {
  for (const char* played : {"std", "ext"}) {
    // The task, the guide page and the tutorial stand at the top of the table here, outside any
    // story. Only the story named by currentprogress gets the task and the page, but both get the
    // tutorial. With "ext", ext has "task" and 3, while std has "" and -1.
    Store({{"task_current", "task"},
           {"strategy_guide_page", 3},
           {"tutorial", {{"wanted", 2}, {"shown", {"tutorial_start"}}}},
           {"currentprogress", played}});
    app.reset();
    Start("test_menu");
    for (const char* story : {"std", "ext"}) {
      const ProgressCommon& common = app->zt_global.progress[story].common;
      EXPECT_EQ(common.task_current, played == story ? "task" : "");
      EXPECT_EQ(common.strategy_guide_page, played == story ? 3 : -1);
      EXPECT_EQ(common.tutorial.wanted, TutorialRecord::matters);
      EXPECT_TRUE(common.tutorial.shown.contains("tutorial_start"));
    }
    // The old entry must be taken over only once. If each load applied it again, "next" would turn
    // back into "task".
    app->zt_global.progress[played].common.task_current = "next";
    Start("test_menu");
    EXPECT_EQ(app->zt_global.progress[played].common.task_current, "next");
  }
}

TEST_F(ProfileTest, WhatCantBeKeptAsideIsNeverOverwritten) {
  for (const char* level : {"test_level", "test_menu"}) {
    SCOPED_TRACE(level);
    app.reset();
    std::filesystem::remove_all(home + "/profiles");
    Alone<Profiles>(home + "/profiles").Add("Ann");
    Store({{"progress", "mark"}});
    const std::string file = FilesWith("mark").front();
    // The copy would get the file's name with ".damaged" added. A folder of that name blocks it,
    // so the damaged file is the only place where its content exists.
    std::filesystem::create_directory(file + ".damaged");  // in the way
    Start(level);
    // Saving, switching the level and closing are each an occasion to write. After them all the
    // marked file must still be there, while the game runs from its first room.
    Get<Saves>().ProfileSave();
    Get<Levels>().LevelSwitch("test_level");
    Run(1);
    EXPECT_EQ(Get<Rooms>().GetCurrent(), "rm_hall");
    app->Close();
    EXPECT_EQ(FilesWith("mark").size(), 1u);
  }
}

TEST_F(ProfileTest, ALevelSwitchCarriesOverWhatWasWrittenAfterAskingForIt) {
  Get<Levels>().LevelSwitch("test_menu");
  // LevelSwitch only notes the wish, and the switch comes with Run. What is written in between
  // belongs to the story, so it must reach both the disk and the next level.
  Story().common.currentroom = "rm_yard";
  Run(1);
  EXPECT_EQ(SavedTable()["progress"]["std"]["common"]["currentroom"], "rm_yard");
  Get<Levels>().LevelSwitch("test_level");
  Run(1);
  EXPECT_EQ(Get<Rooms>().GetCurrent(), "rm_yard");
}

TEST_F(ProfileTest, ClosingTheGameSavesIt) {
  Get<Progress>().SetEventDone("get_key");
  // Still 0, because no time has run since the event was set. That makes the 1 below the work of
  // Close().
  EXPECT_EQ(SavedTable()["progress"]["std"]["events"]["get_key"]["done"], 0);
  app->Close();
  EXPECT_EQ(SavedTable()["progress"]["std"]["events"]["get_key"]["done"], 1);
}

TEST_F(ProfileTest, WhatHappensIsSavedAtOnce) {
  for (const char* event : {"get_key", "use_key"}) {
    Get<Progress>().Happened(event);
    // A tenth of a second is all the game gets, with neither a level switch nor a Close() to save
    // it.
    Run(0.1);
    EXPECT_EQ(SavedTable()["progress"]["std"]["events"][event]["done"], 1) << "though the computer may fail";
  }
}

TEST_F(ProfileTest, WhateverChangesComesToTheDiskByItself) {
  Start("level1", "use_cipher");
  // Reads the file anew at each call, so the same expression shows the timer before and after.
  const auto saved_hint = [this] { return double(SavedTable()["progress"]["std"]["common"]["hinttimer"]); };
  // The mode is changed while the level stands still, so saving must not depend on the level's own
  // clock.
  app->platform.PauseLevel(true);  // as the options do
  app->zt_global.gamemode = advanced;
  Run(0.2);
  EXPECT_EQ(SavedTable()["gamemode"], advanced);
  app->platform.PauseLevel(false);
  Get<int_button_hint>().Reload(1);
  app->platform.messages.Send("Command_Pause_Show");
  // No time runs between the message and this line: showing the pause must itself write the timer.
  EXPECT_EQ(saved_hint(), 1);
  app->platform.messages.Send("Command_Pause_Hide");
  // Nothing is done in these seconds but waiting. The timer runs out, and that alone has to bring
  // the 0 to the disk.
  Run(75);
  EXPECT_EQ(saved_hint(), 0) << "it is ready, also after a power failure";
}

TEST_F(ProfileTest, AFullDiskCostsNothing) {
  Get<Progress>().SetEventDone("get_key");
  Get<Travel>().GotoRoom("rm_attic");
  Run(1);
  // Taken after a save that worked. The comparison below then shows that failed writes have
  // neither shortened nor emptied the old file.
  const nlohmann::json before = SavedTable();
  {
    const FullDisk full;
    Get<Progress>().SetEventDone("use_key");
    for (const bool is_told : {true, false}) {
      // Each round begins with a new level, so a dialog left from the round before can't be
      // mistaken for a second warning.
      Get<Levels>().LevelSwitch("test_level");
      Run(1);
      Get<Travel>().GotoRoom("rm_yard");
      Run(1);
      EXPECT_EQ(scene().Exists("txt_dialog_common"), is_told) << "the player is told once";
    }
  }
  EXPECT_TRUE(WasLogged("could not be saved"));
  EXPECT_EQ(SavedTable(), before);
  EXPECT_TRUE(Get<Progress>().IsEventDone("use_key")) << "the game goes on with what it knows";
  EXPECT_EQ(Get<Rooms>().GetCurrent(), "rm_yard");
  Start("test_level");
  EXPECT_TRUE(Get<Progress>().IsEventDone("use_key")) << "saved as soon as there is room";

  for (const std::string again : {"1", "2"}) {
    Get<Progress>().Happened("get_" + again);
    Run(1);
    // Declared after a save that worked and gone at the end of the round. So get_1 is written,
    // use_1 fails, get_2 is written again and use_2 fails: two separate shortages, each with its
    // own warning.
    const FullDisk full;
    Get<Progress>().Happened("use_" + again);
    Run(1);
    EXPECT_EQ(Message(), "str_dialog_common_cannotsave") << "told each time that it begins";
    Press("dialog_common_button_center");
    // Emptied by hand, since Message() would otherwise find the old text in the next round, even
    // if no new warning came.
    scene()["txt_dialog_common"].text = "";
  }
}

TEST_F(ProfileTest, AWarningThatAFilmHeldBackComesInTheNextLevel) {
  const FullDisk full;
  // Set before the save fails, so the warning falls due while windows are held back. It must be
  // remembered, not dropped, and appear once the next level runs.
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
  // Home itself is now a plain file, so no folder or profile can be made beneath it. The story
  // lives in memory only and has to survive the level switch there.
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
  const int player = app->zt_global.owner, ann = app->platform.profiles.Add("Ann");
  Get<Saves>().ProfileSet(ann);
  // The switch replaces the whole table in memory, events and settings alike. Ann begins without
  // get_key, and her hardcore mode must not reach the first player.
  EXPECT_FALSE(Story().events["get_key"].done);
  app->zt_global.gamemode = hardcore;
  Get<Saves>().ProfileSave();
  Get<Saves>().ProfileSet(player);
  EXPECT_TRUE(Story().events["get_key"].done);
  EXPECT_EQ(app->zt_global.gamemode, casual);
  Get<Saves>().ProfileSet(ann);
  EXPECT_EQ(app->zt_global.gamemode, hardcore);
}

TEST_F(ProfileTest, AChangeOfPlayersOnAFullDiskCostsNothing) {
  Get<Progress>().SetEventDone("get_key");
  Run(1);
  const int player = app->zt_global.owner;
  int ann = 0;
  {
    const FullDisk full;
    Get<Progress>().SetEventDone("use_key");
    Run(1);
    // The name has 13 bytes, more than the 8 that FullDisk lets through, so not even a file with
    // the bare name could be written. "Ann" would fit and make the test too easy.
    ann = app->platform.profiles.Add("Ann the First");
    Get<Saves>().ProfileSet(ann);
    Run(1);
    EXPECT_EQ(app->zt_global.owner, ann) << "who was added plays";
    EXPECT_FALSE(Done("get_key")) << "a story of her own";
    Get<Progress>().SetEventDone("get_hat");
    Run(1);
    EXPECT_EQ(Message(), "str_dialog_common_cannotsave");
    Press("dialog_common_button_center");
    // Going to and fro without room for either table: both stories must wait in memory, and the
    // warning already given isn't repeated for the other player.
    for (const int next : {player, ann}) {
      Get<Saves>().ProfileSet(next);
      Run(1);
      EXPECT_FALSE(Get<Windows>().IsOpen("wnd_dialog_common")) << "he knows";
    }
  }
  Start("test_level");  // written as soon as there is room
  EXPECT_EQ(Players(), (Lines{"Player", "Ann the First"}));
  EXPECT_TRUE(Done("get_hat") && !Done("get_key"));
  // Both tables were written late, so each must have gone to its own owner: use_key is the first
  // player's and get_hat is Ann's.
  EXPECT_TRUE(IsSaved("use_key", player) && !IsSaved("get_hat", player));
}

TEST_F(ProfileTest, WhatCantBeReadNowIsThereAgainLater) {
  Get<Progress>().SetEventDone("get_key");
  app->Close();
  for (const char* level : {"menu", "test_level"}) {
    SCOPED_TRACE(level);
    app.reset();
    // The real file is parked under another name and a folder takes its place. So something stands
    // there that can't be read as a file, though nothing in the story is damaged.
    std::filesystem::rename(Path("1.json"), Path("away"));
    std::filesystem::create_directory(Path("1.json"));
    Start(level, level == std::string("menu") ? "menu" : "");
    EXPECT_EQ(Message(), "str_dialog_common_unreadable");
    EXPECT_FALSE(Done("get_key"));
    // A change made while the true table is out of reach. It is too slight to make a story of its
    // own, so it is dropped when the file can be read again.
    app->zt_global.agreed.insert("hint");
    std::filesystem::remove(Path("1.json"));
    std::filesystem::rename(Path("away"), Path("1.json"));
    // The menu looks again by itself within three seconds. In a level the story isn't exchanged
    // under the player's hands but at the next switch.
    if (hub().is_inmenunow)
      Run(3);
    else
      Get<Levels>().LevelSwitch(level), Run(1);
    EXPECT_TRUE(Done("get_key"));
    EXPECT_TRUE(app->zt_global.agreed.empty()) << "said without it";
    EXPECT_EQ(Players(), Lines{"Player"});
    app->Close();
    EXPECT_TRUE(IsSaved("get_key"));
  }
}

TEST_F(ProfileTest, WhoPlaysWithoutHisUnreadableStoryGetsAnother) {
  Get<Progress>().SetEventDone("get_key");
  app->Close();
  app.reset();
  std::filesystem::rename(Path("1.json"), Path("away"));
  std::filesystem::create_directory(Path("1.json"));
  Start("test_level");
  // Unlike the small change in the test before, this is real play. Neither story may replace the
  // other, so what was played now moves to a new "Player 2" and 1.json keeps get_key.
  Get<Progress>().Happened("get_hat");
  Run(1);
  std::filesystem::remove(Path("1.json"));
  std::filesystem::rename(Path("away"), Path("1.json"));
  Start("test_level");
  EXPECT_EQ(Players(), (Lines{"Player", "Player 2"}));
  EXPECT_TRUE(Done("get_hat") && !Done("get_key"));
  EXPECT_TRUE(IsSaved("get_key", 1) && !IsSaved("get_hat", 1));
}

// What becomes of the folder while the game runs, and which player's file has the story afterwards.
TEST_F(ProfileTest, TheRunningStoryBelongsToItsPlayerWhateverHappensToTheFolder) {
  const std::string folder = home + "/profiles", away = home + "/away";
  // Each case breaks the folder in the middle of a story and may mend it later. Where ends is
  // empty, the game has to cope with what it finds.
  const struct {
    const char* name;
    std::function<void()> happens, ends;
  } cases[] = {{"unreadable",
                [&] { std::filesystem::rename(folder, away), std::ofstream(folder) << "a file in the way"; },
                [&] { std::filesystem::remove(folder), std::filesystem::rename(away, folder); }},
               {"deleted", [&] { std::filesystem::remove_all(folder); }, [] {}},
               {"current lost", [&] { std::filesystem::remove(Path("current")); }, [] {}},
               {"current another", [&] { std::ofstream(Path("current")) << 1; }, [] {}}};
  for (const auto& [name, happens, ends] : cases) {
    SCOPED_TRACE(name);
    app.reset();
    // With an empty folder in each round the numbers start afresh, so player 1 is the other one
    // whose file must stay free of Ann's events.
    std::filesystem::remove_all(folder);
    Start("test_level");
    const int ann = app->platform.profiles.Add("Ann");
    Get<Saves>().ProfileSet(ann);
    Get<Progress>().Happened("get_key");
    Run(1);
    happens();
    // One event before the trouble, one during it and one after. When the folder was deleted,
    // get_key too has to be written again from memory.
    Get<Progress>().Happened("use_key");
    Get<Levels>().LevelSwitch("test_level");
    Run(1);
    EXPECT_TRUE(Done("get_key") && Done("use_key"));
    ends();
    Get<Progress>().Happened("opn_attic");
    Run(1);
    for (const char* event : {"get_key", "use_key", "opn_attic"}) {
      // The owner decides where the story goes, not the file "current", which in the last case
      // names player 1.
      EXPECT_TRUE(IsSaved(event, ann));
      EXPECT_FALSE(IsSaved(event, 1));
    }
    EXPECT_EQ(Players().back(), "Ann");
    Start("test_level");
    EXPECT_TRUE(Done("opn_attic")) << "she goes on";
  }
}

TEST_F(ProfileTest, AFullDiskIsToldOnceAlsoWhileTheFirstRoomStillComes) {
  app.reset();
  std::filesystem::remove_all(home + "/profiles");
  // Lasts to the end of the test, so later saves fail as well and could each bring the window
  // back.
  const FullDisk full;
  Start("level1", "anew");
  while (!Get<Windows>().IsOpen("wnd_dialog_common")) Run(0.1);
  Run(1);
  Press("dialog_common_button_center");
  Run(2);
  EXPECT_FALSE(Get<Windows>().IsOpen("wnd_dialog_common"));
}

TEST_F(ProfileTest, WhatIsPlayedFromTheFirstStartOnAFullDiskIsKept) {
  app.reset();
  std::filesystem::remove_all(home + "/profiles");
  {
    const FullDisk full;
    Start("test_level");
    Get<Progress>().Happened("get_key");
    Run(1);
    EXPECT_EQ(Message(), "str_dialog_common_cannotsave");
  }
  // The first save with room. The player has existed only in memory until now, and the menu must
  // not take him for a newcomer and ask for a name.
  Get<Levels>().LevelSwitch("menu", "menu");
  Run(2);
  EXPECT_FALSE(scene().Exists("wnd_dialog_addprofile")) << "he has a name";
  Start("test_level");
  EXPECT_TRUE(Done("get_key"));
}

TEST_F(ProfileTest, ABackupThatIsPutBackUnderTheGameAndWhatIsPlayedAreBothKept) {
  Get<Progress>().Happened("get_key");
  Run(1);
  // The backup has get_key but not use_key, while the running game has both. Once it is put back,
  // the disk is behind the game and neither may overwrite the other.
  std::filesystem::copy(home + "/profiles", home + "/backup");
  Get<Progress>().Happened("use_key");
  Run(1);
  std::filesystem::remove_all(home + "/profiles");
  std::filesystem::rename(home + "/backup", home + "/profiles");
  {
    Alone<Profiles> second(home + "/profiles");  // another game
    // Takes the next free number in the restored folder, so the running game can't simply use that
    // one for the story it sets apart.
    second.Add("Player 2");
  }
  Get<Progress>().Happened("opn_attic");
  Run(1);
  EXPECT_EQ(Message(), "str_dialog_common_playapart");
  Start("test_level");
  // Two players may share a name, since their numbers tell them apart: the first "Player 2" was
  // added by the other game, the second holds the running story.
  EXPECT_EQ(Players(), (Lines{"Player", "Player 2", "Player 2"}));
  EXPECT_TRUE(Done("opn_attic") && Done("use_key"));
  EXPECT_TRUE(IsSaved("get_key", 1) && !IsSaved("use_key", 1));
  EXPECT_EQ(SavedTable(2), nlohmann::json()) << "nobody's but his own";
}

TEST_F(ProfileTest, AnotherFileInTheWayIsNoFullDisk) {
  Start("test_level");
  // The stray file concerns the name, not the table. 1.json can still be written, so there is
  // nothing to warn of.
  std::ofstream(Path("1.name")) << "Ann";
  Get<Progress>().Happened("get_key");
  Run(1);
  EXPECT_EQ(Message(), "");
  EXPECT_TRUE(IsSaved("get_key"));
}

// Another computer has played on, or a backup was put back.
TEST_F(ProfileTest, ANewerStoryCountsWhereNothingNewWasDone) {
  for (const bool is_closed : {false, true})
    for (const std::string level : {"menu", "level1"}) {
      SCOPED_TRACE(level);
      Start(level, level == "menu" ? "menu" : "");
      Run(5);
      nlohmann::json newer = SavedTable();
      newer["progress"]["std"]["events"]["get_key"] = {{"done", 1}};
      // A key the game doesn't know. If it is still there after the game's own save, the newer
      // table was really taken over and not overwritten.
      newer["evening"] = level;
      folder.Write("profiles/1.json", newer.dump());
      // The memory now differs from the disk, but only in something slight. That must not count as
      // play, or a second player would be split off.
      Story().common.looked_at.insert("not_letter");  // which is soon read again
      // Three ways to come upon the newer file: a new start, the menu's own look after a while,
      // and a level switch.
      if (is_closed) {
        Run(1);
        Start("test_level");
      } else if (hub().is_inmenunow) {
        Run(3);
      } else {
        Get<Levels>().LevelSwitch(level);
        Run(1);
      }
      EXPECT_EQ(Story().events["get_key"].done, 1);
      Get<Progress>().Happened("use_key");
      Run(1);
      EXPECT_EQ(SavedTable()["evening"], level);
      EXPECT_TRUE(IsSaved("use_key", 1));
      EXPECT_EQ(Players(), Lines{"Player"});
      // Without this the next round would begin with get_key already done and prove nothing.
      std::filesystem::remove(Path("1.json"));
      app.reset();
    }
}

TEST_F(ProfileTest, WhatWasPlayedIsKeptThoughSomebodyElsePlaysBeforeTheDiskAnswers) {
  const int ann = app->platform.profiles.Add("Ann");
  for (const bool is_beside : {false, true}) {
    SCOPED_TRACE(is_beside);
    app->platform.files.WriteBeside(is_beside);
    const std::string event = is_beside ? "use_key" : "get_key";
    folder.Write("profiles/1.json", R"({"evening": 1})");
    // The disk already holds a different table when this event is set, and Ann takes over before
    // any time has run. The clash comes to light only when its owner no longer plays.
    Get<Progress>().SetEventDone(event);
    Get<Saves>().ProfileSet(ann);
    app->platform.files.WriteBeside(false);
    Run(1);
    EXPECT_EQ(Message(), "str_dialog_common_playapart");
    EXPECT_EQ(app->zt_global.owner, ann);
    EXPECT_EQ(SavedTable(1)["evening"], 1);
    // The story set apart gets the next free number. With Player as 1 and Ann as 2 that is 3 in
    // the first round and 4 in the second, where is_beside adds one.
    EXPECT_TRUE(IsSaved(event, ann + 1 + is_beside));
    EXPECT_FALSE(IsSaved(event, ann));
    Get<Saves>().ProfileSet(1);
    Press("dialog_common_button_center");
  }
  EXPECT_EQ(Players(), (Lines{"Player", "Ann", "Player 2", "Player 3"}));
}

TEST_F(ProfileTest, NobodyGoesOnAsAnotherPlayerWithoutHearingOfIt) {
  for (const bool is_closed : {true, false}) {
    SCOPED_TRACE(is_closed);
    // Another value in each round, so that the file differs again from what the game knows.
    folder.Write("profiles/1.json", is_closed ? R"({"evening": 1})" : R"({"evening": 2})");
    Get<Windows>().is_quiet = true;  // as in a film
    Get<Progress>().Happened("get_key");
    Run(1);
    if (is_closed)
      Start("test_level");
    else
      Get<Levels>().LevelSwitch("test_level"), Run(1);
    // After a new start he is player 1 again with the table from the disk, so there is nothing to
    // tell. If the game runs on, he continues as player 3, and the message held back by the quiet
    // must come now.
    EXPECT_EQ(Message(), is_closed ? "" : "str_dialog_common_playapart");
    EXPECT_EQ(app->zt_global.owner, is_closed ? 1 : 3);
    EXPECT_EQ(Done("get_key"), !is_closed);
    EXPECT_TRUE(IsSaved("get_key", is_closed ? 2 : 3) && !IsSaved("get_key", 1));
  }
}

TEST_F(ProfileTest, AStoryThatCanBeReadOnlyAfterPlayWasPressedGoesOnWhereItStands) {
  Get<Progress>().Happened("get_key");
  for (const bool is_over : {false, true}) {
    SCOPED_TRACE(is_over);
    Story().common = {.gamestart = !is_over, .gamewin = is_over, .chapter = "test_level"};
    Start("menu", "menu");
    app.reset();
    std::filesystem::rename(Path("1.json"), Path("away"));
    std::filesystem::create_directory(Path("1.json"));
    Start("menu", "menu");
    // Play is pressed while the story is unknown. Beginning a new one here must not touch the real
    // one, which becomes readable right after.
    Get<Levels>().Play("std");
    std::filesystem::remove(Path("1.json"));
    std::filesystem::rename(Path("away"), Path("1.json"));
    Run(1);
    // A story under way opens in its room, while one already won leaves the player in the menu.
    // Chapter and gamestart stay as they were saved.
    EXPECT_EQ(Get<Rooms>().GetCurrent(), is_over ? "rm_menu" : "rm_hall");
    EXPECT_TRUE(Done("get_key"));
    EXPECT_EQ(Story().common.chapter, "test_level");
    EXPECT_EQ(Story().common.gamestart, !is_over);
  }
}

TEST_F(ProfileTest, AFileThatIsStillBeingCopiedIsNoDamagedOne) {
  Get<Progress>().Happened("get_key");
  Run(1);
  app.reset();
  // Half of a JSON object can't be parsed, just like a file whose copying hasn't finished.
  const std::string whole = ReadFile(Path("1.json")), part = whole.substr(0, whole.size() / 2);
  for (const bool is_slow : {false, true}) {
    SCOPED_TRACE(is_slow);
    if (is_slow)
      folder.Write("profiles/1.json", part);
    else
      std::ofstream(Path("1.json")) << part;
    Start("menu", "menu");
    // The same half gives two messages, depending on how it was written. In both cases the story
    // must come back once the whole file is there.
    EXPECT_EQ(Message(), is_slow ? "str_dialog_common_corrupt" : "str_dialog_common_unreadable");
    Run(3);
    std::ofstream(Path("1.json")) << whole;
    Run(3);
    EXPECT_EQ(Story().events["get_key"].done, 1);
    app->Close();
    // Close() saves too, so this also shows that the emptier table from the time of the half file
    // wasn't written over the whole one.
    EXPECT_EQ(SavedTable()["progress"]["std"]["events"]["get_key"]["done"], 1);
    app.reset();
  }
}
