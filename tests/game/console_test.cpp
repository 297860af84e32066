// The developers' console, by its keys and by what can be pressed on it.
#include "console/console.h"

#include "rules/collection.h"
#include "shared/profile.h"
#include "story_test.h"

class ConsoleTest : public StoryTest {
 protected:
  void Start(const std::string& level, const std::string& param = "") {
    console.reset();
    config["edition.collector"] = "true";
    StoryTest::Start(level, param);
    console.emplace(*app);
  }

  void Key(int key) {
    app->platform.messages.Send("Event_Level_CheatKeyPressed", {{"key", key}});
    Run(1);
  }
  void Tell(const std::string& line) {  // and closes the console, so that keys are short cuts again
    Key(open);
    Type(line);
    Key(open);
    WaitUntilFree();
  }
  // The plate with that word, on the bar or in the list.
  std::string PlateOf(const std::string& word) {
    for (const char* hub : {"cheater", "cheater_field", "cheater_list", "cheater_keyboard"})
      for (const std::string& plate : scene().Children(hub))
        if (scene()["txt_" + plate.substr(std::min(plate.size(), size_t(4)))].text == word) return plate;
    ADD_FAILURE() << "the console has no " << word;
    return "";
  }
  void PressWord(const std::string& word) { Press(PlateOf(word)); }
  void Type(const std::string& line) {
    if (!scene().Exists("ted_cheater")) PressWord("Log");
    Press("ted_cheater");
    PressWord("Clear");
    Press("ted_cheater");
    app->platform.input().Type(line);
    app->platform.input().Enter();
  }
  std::string Place() { return Get<room>().GetCurrent(); }
  void Enter(const std::string& place) {
    Get<Travel>().GotoRoom(place);
    WaitUntilFree();
  }
  // All that is kept, but for the hint's clock.
  nlohmann::json Stand() {
    nlohmann::json stand = ToJson(app->zt_global);
    for (auto& section : stand["progress"]) section["common"].erase("hinttimer");
    return stand;
  }
  bool PlaysOn(const Bot& bot) {
    const size_t before = bot.Missing().size();
    for (int i = 0; i < 200 && !bot.HasEnded() && bot.Missing().size() + 4 > before; ++i) Run(1);
    return bot.Missing().size() + 4 <= before;
  }

  static constexpr int open = 192, space = 32, f12 = 123;
  std::optional<Console> console;
};

TEST_F(ConsoleTest, GoesAnywhereAndTakesTheStoryToAnyMoment) {
  Start("level1");
  Key(open);
  const std::vector<ProgressRow> rows = app->game.progress_names_room;
  const size_t first = 9, last = 20;
  PressWord("Events");
  PressWord(rows[last].event);
  for (size_t i = 0; i < rows.size(); ++i)
    EXPECT_EQ(Done(rows[i].event), i <= last && !Collection::IsFind(rows[i].event)) << rows[i].event;

  PressWord("Events");
  PressWord("Show done");
  PressWord(rows[first].event);
  WaitUntilFree();
  for (size_t i = 0; i < rows.size(); ++i)
    EXPECT_EQ(Done(rows[i].event), i <= first && !Collection::IsFind(rows[i].event)) << rows[i].event;

  PressWord("Rooms");
  PressWord("rm_hall");
  WaitUntilFree();
  EXPECT_EQ(Place(), "rm_hall");
}

TEST_F(ConsoleTest, ALookChangesNothingWhateverIsDoneThere) {
  const auto look_round = [this] {
    if (!scene().Exists("cheater")) Key(open);
    for (const char* place : {"rm_guestroom", "ho_hodecoration", "mg_mgshell"}) {
      PressWord("Rooms");
      PressWord(place);
      WaitUntilFree();
      EXPECT_EQ(Place(), place);
      Key(space);
      WaitUntilFree();
      EXPECT_TRUE(std::string(place).starts_with("rm_") || Done("win_" + GetObjectName(place))) << place;
    }
  };
  Start("level1", "use_cipher");
  Press("gzz_agency_cardindex");
  const nlohmann::json before = Stand();
  look_round();
  PressWord("End look");
  WaitUntilFree();
  EXPECT_EQ(nlohmann::json::diff(before, Stand()).dump(), "[]");

  look_round();
  Start("level1");
  EXPECT_EQ(nlohmann::json::diff(before, Stand()).dump(), "[]") << "after the game was closed";

  look_round();
  PressWord("Next event");
  WaitUntilFree();
  EXPECT_TRUE(Done("use_cipher"));
  EXPECT_FALSE(Done("win_cardindex1") || Done("opn_guestroom") || Done("win_hodecoration"));
}

TEST_F(ConsoleTest, PointingAtAnEventShowsWhatThePressIncludes) {
  Start("level1", "use_cipher");
  Key(open);
  PressWord("Events");
  const auto light = [this](const char* event) { return scene()[PlateOf(event)].color_r; };
  for (const bool is_there : {true, false}) {
    app->platform.input().Move(is_there ? MiddleOf(PlateOf("get_keycard")) : Point{});
    Run(0.1);
    for (const char* event : {"use_cipher", "win_cardindex1", "get_keycard"})
      EXPECT_EQ(light(event) < 1, is_there) << event;
    EXPECT_EQ(light("get_collect2_obj_1"), 1) << "a find stands beside the story";
    EXPECT_EQ(light("get_monograms"), 1);
  }
}

TEST_F(ConsoleTest, ItsLineNamesAllThatIsOpenAndALongAnswerIsReadFromItsBeginning) {
  Start("level1", "use_letterknife");
  Get<CompositeItems>().ShowDeployInv("inv_ipfolder");
  Key(open);
  EXPECT_TRUE(scene()["txt_cheater_state"].text.starts_with("level1 / rm_agency / inv_ipfolder "))
      << scene()["txt_cheater_state"].text;
  Type("profile progress");
  EXPECT_NE(PlateOf("> profile progress"), "");
}

TEST_F(ConsoleTest, TheNextEventEndsWhatIsOpenOrPlaysAndTheStoryGoesOnFromThere) {
  for (const char* event : {"win_hodecoration", "win_mggripsack", "win_cardindex", "see_trip"}) {
    SCOPED_TRACE(event);
    Start("level1", event);
    if (const Hint step = Get<Hints>().hint[event]; !step.zz_gate.empty()) Press(step.zz_gate);
    Key('Q');
    EXPECT_TRUE(Done(event));
    Bot bot(*app);
    const size_t before = bot.Missing().size();
    while (!bot.HasEnded() && bot.Missing().size() + 3 > before) Run(1);
    EXPECT_FALSE(bot.HasEnded()) << bot.Report();
  }
}

TEST_F(ConsoleTest, AnEventInAnItemIsBegunWhereTheStoryGoesOn) {
  Start("level2", "use_lighter");
  EXPECT_EQ(Place(), "rm_outsidebutlershouse") << "not in the search that gave it";
  Start("level1", "use_smalldress");
  EXPECT_EQ(Place(), "rm_guestroom") << "there is no way from the room before";
}

TEST_F(ConsoleTest, TheCardShowsTheTaskOfThatMoment) {
  const auto task = [this] { return app->zt_global.Played().common.task_current; };
  for (const auto& [level, event, given] : std::vector<std::array<std::string, 3>>{
           {"level1", "dlg_rizidur1", ""},
           {"level1", "win_mgstar", "task1_4"},
           {"level2", "dlg_kathleen1", "task1_7"},  // from the chapter before
           {"level2", "use_glowingflask", "task2_4"},
       }) {
    GameTest::Start(level, event);  // without what follows by itself
    EXPECT_EQ(task(), given) << level << " " << event;
  }
  Start("levelext", "use_safeknob");
  EXPECT_EQ(task(), "task4_4");
  Tell("undo use_basementkey");
  EXPECT_EQ(task(), "task4_3");
}

TEST_F(ConsoleTest, WhatIsUndoneCanBePlayedAgain) {
  Start("level1", "win_hodecoration");
  Enter("ho_hodecoration");
  Key(space);
  WaitUntilFree();
  ASSERT_TRUE(Done("win_hodecoration"));

  Tell("undo win_hodecoration");
  Enter("ho_hodecoration");
  EXPECT_FALSE(Done("win_hodecoration"));
  EXPECT_TRUE(Get<Searches>().Found("hodecoration").empty());
  FindAll();
  EXPECT_TRUE(Done("win_hodecoration"));
}

TEST_F(ConsoleTest, AnAlbumThatTurnsItsPagesIsWonAtOnce) {
  Start("level1", "win_hoghost");
  Enter("ho_hoghost");
  Key(space);
  WaitUntilFree();
  EXPECT_TRUE(Done("win_hoghost"));
  EXPECT_FALSE(Get<int_lock>().IsLocked());
}

TEST_F(ConsoleTest, ItsLineReadsAndSetsWhatStandsOnTheScreenAndInTheProfile) {
  Start("level1");
  Key(open);
  const std::pair<const char*, const char*> lines[] = {{"spr_nothing", "can't execute"},
                                                       {"zt_level pos=4", "no property"},
                                                       {"zt_level z=x", "no sense"},
                                                       {"zt_level z=7", "z=7"},
                                                       {"profile feats/hints=3", "feats/hints = 3"},
                                                       {"profile feats/hints=oops", "parse error"},
                                                       {"profile nobody/knows", "not found"},
                                                       {"config odd=yes", "odd = yes"},
                                                       {"happen get_nothing", "no event get_nothing"},
                                                       {"press spr_nothing", "there is no spr_nothing"}};
  for (const auto& [line, answer] : lines) {
    SCOPED_TRACE(line);
    log.clear();
    Type(line);
    EXPECT_TRUE(
        std::ranges::any_of(log, [&](const std::string& told) { return told.find(answer) != told.npos; }));
  }
  EXPECT_EQ(app->zt_global.feats.hints, 3);
}

TEST_F(ConsoleTest, KeysAreLettersWhileSomebodyTypes) {
  Start("level1", "use_cipher");
  Key(open);
  PressWord("Events");
  Key('Q');
  PressWord("Clear");
  Key('Q');
  app->platform.input().Type("q");
  EXPECT_EQ(scene()["ted_cheater"].text, "q") << "whatever was pressed before";
  PressWord("Clear");
  PressWord("Keyboard");
  for (const char* key : {"shift", "Q", "w", "space", "back"}) PressWord(key);
  EXPECT_EQ(scene()["ted_cheater"].text, "Qw");
  Key(open);
  Key(f12);
  Key('Q');
  EXPECT_FALSE(Done("use_cipher")) << "during a review, too";
}

TEST_F(ConsoleTest, TheCornerOfAWideScreenOpensIt) {
  config["developer"] = "true";
  Start("level1");
  app->platform.settings.Set("wide_screen", true);
  app->platform.messages.Send("Command_Interface_UpdateTextures");
  PressAt({-165, 5});
  EXPECT_TRUE(scene().Exists("cheater"));
}

TEST_F(ConsoleTest, TheBotBeginsAChapterFromTheMenuAndPlaysOnUntilItIsStopped) {
  config["bot.start"] = "2";
  Start("menu");
  console->bot.emplace(*app);
  Run(30);
  EXPECT_EQ(app->zt_global.progress["std"].common.chapter, "level2");
  EXPECT_TRUE(Done(app->game.progress_names_room.front().event));
  Key('T');
  EXPECT_FALSE(console->bot);
  EXPECT_FALSE(app->platform.HasQuit());
}

TEST_F(ConsoleTest, TheBotLeavesAnEventToAPersonAndGoesOnAfterIt) {
  config["bot.clicker.get_monograms"] = "yes";
  config["developer"] = "true";
  Start("level1", "get_keycard");
  Key(open);
  PressWord("Events");
  PressWord("Bot");
  Run(400);
  EXPECT_TRUE(Done("get_keycard"));
  EXPECT_FALSE(Done("get_monograms") || console->bot->HasEnded());
  EXPECT_EQ(app->platform.speed, 1);
  Press("spr_cardindex_monograms");
  Run(20);
  EXPECT_TRUE(Done("use_keycard"));
}

TEST_F(ConsoleTest, TheBotWaitsAsLongAsTheGameStandsStill) {
  Start("level1");
  Bot bot(*app);
  const auto send = [this](const char* message) { app->platform.messages.Send(message); };
  send("Command_Pause_Show");
  Run(100);
  EXPECT_FALSE(bot.HasEnded()) << bot.Report();
  send("Command_Pause_Hide");
  EXPECT_TRUE(PlaysOn(bot)) << bot.Report();
  Key(f12);
  Run(100);
  EXPECT_FALSE(bot.HasEnded()) << bot.Report();
  Key(f12);
  EXPECT_TRUE(PlaysOn(bot)) << bot.Report();
}

TEST_F(ConsoleTest, TheBotGoesOnAfterAnEventThatItMaySkip) {
  config["bot.allow_skip"] = config["bot.game_prg_repeats_count"] = "2";
  for (const char* event : {"win_hoghost", "win_mgshell"}) {
    Start("level1", event);
    Bot bot(*app);
    EXPECT_TRUE(PlaysOn(bot)) << bot.Report();
    EXPECT_TRUE(Done(event));
  }
}

TEST_F(ConsoleTest, TheBotEndsWhereThereIsNoSuchChapter) {
  for (const char* chapter : {"4", "5"}) {
    config["bot.start"] = chapter;
    Start("menu");
    app->platform.config.Set("edition.collector", "false");
    Bot bot(*app);
    Run(30);
    EXPECT_TRUE(bot.HasEnded() && !bot.HasWon()) << bot.Report();
  }
}

TEST_F(ConsoleTest, TheBotPaysForItsHintsOnAPhone) {
  config["edition.free_to_play"] = "true";
  config["bot.hint_on_step"] = "1";
  Start("level1");
  Bot bot(*app);
  EXPECT_TRUE(PlaysOn(bot)) << bot.Report();
}
