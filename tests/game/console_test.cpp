// The developers' console, by its keys and by what can be pressed on it.
#include "console/console.h"

#include <span>

#include "bot/progress_tools.h"
#include "interface/int_button_hint.h"
#include "interface/int_button_skip.h"
#include "interface/windows.h"
#include "platform/files.h"
#include "rules/achievements.h"
#include "rules/collection.h"
#include "rules/saves.h"
#include "rules/talks.h"
#include "shared/audio.h"
#include "shared/profile.h"
#include "story_test.h"

// Adds the console to the fixture for stories. Keys reach it as messages and words as presses on
// its plates, so the tests go the way a developer does. Most leave it closed until they send the
// key that opens it.
class ConsoleTest : public StoryTest {
 protected:
  // The console is built on the app, so the old one goes before the start and a new one is made
  // after it. The edition is set beforehand, since the chapters are read during the start.
  void Start(const std::string& level, const std::string& param = "") {
    console.reset();
    config["edition.collector"] = "true";
    StoryTest::Start(level, param);
    console.emplace(*app);
  }

  // Goes round the keyboard and tells the console directly. The second that follows lets the
  // answer take effect, and tests that need less time send the message themselves.
  void Key(int key) {
    app->platform.messages.Send("Event_Level_CheatKeyPressed", {{"key", key}});
    Run(1);
  }
  // The same key opens and closes, so the console must be closed when this is called.
  void Tell(const std::string& line) {  // and closes the console, so that keys are short cuts again
    Key(open);
    Type(line);
    Key(open);
    WaitUntilFree();
  }
  // The plate with that word, on the bar or in the list.
  std::string PlateOf(const std::string& word) {
    // A plate and its text share all but the first four letters: spr_x has its word in txt_x. The
    // smaller of the two lengths keeps substr from throwing at a shorter name. If a word stands
    // twice, the hub named first wins.
    for (const char* hub : {"cheater", "cheater_field", "cheater_list", "cheater_keyboard"})
      for (const std::string& plate : scene().Children(hub))
        if (scene()["txt_" + plate.substr(std::min(plate.size(), size_t(4)))].text == word) return plate;
    // The failure is noted and the test goes on with an empty name, so the word that was missed
    // stands in the report.
    ADD_FAILURE() << "the console has no " << word;
    return "";
  }
  void PressWord(const std::string& word) { Press(PlateOf(word)); }
  // The line keeps what was typed last, and typing adds to it, so it is cleared first. The page
  // with the line is opened only if it isn't there yet.
  void Type(const std::string& line) {
    if (!scene().Exists("ted_cheater")) PressWord("Log");
    Press("ted_cheater");
    PressWord("Clear");
    Press("ted_cheater");
    app->platform.input().Type(line);
    app->platform.input().Enter();
  }
  std::string Place() { return Get<Rooms>().GetCurrent(); }
  void Enter(const std::string& place) {
    Get<Travel>().GotoRoom(place);
    WaitUntilFree();
  }
  // All that is kept, but for the hint's clock.
  nlohmann::json Stand() {
    // Tests compare two of these by their difference, which is "[]" when nothing has changed.
    nlohmann::json stand = ToJson(app->zt_global);
    for (auto& section : stand["progress"]) section["common"].erase("hinttimer");
    return stand;
  }
  // True if the bot gets at least four events further within 200 seconds. With 50 missing before,
  // 46 will do. The 4 is added on the left, because a difference of sizes would wrap round when
  // fewer than four are missing.
  bool PlaysOn(const Bot& bot) {
    const size_t before = bot.Missing().size();
    for (int i = 0; i < 200 && !bot.HasEnded() && bot.Missing().size() + 4 > before; ++i) Run(1);
    return bot.Missing().size() + 4 <= before;
  }

  static constexpr int open = 192, space = 32, f2 = 113, f12 = 123;
  // Optional, so that it can be taken down before the app it was built on.
  std::optional<Console> console;
};

TEST_F(ConsoleTest, GoesAnywhereAndTakesTheStoryToAnyMoment) {
  Start("level1");
  Key(open);
  const std::vector<ProgressRow> rows = app->game.progress_names_room;
  // Places in the chapter's list. The story is first taken forward to row 20 and then back to row
  // 9.
  const size_t first = 9, last = 20;
  PressWord("Events");
  PressWord(rows[last].event);
  // Pressing a row makes all rows up to it happen, itself included. Finds of the collection stand
  // beside the story and stay undone.
  for (size_t i = 0; i < rows.size(); ++i)
    EXPECT_EQ(Done(rows[i].event), i <= last && !Collection::IsFind(rows[i].event)) << rows[i].event;

  PressWord("Events");
  // By now row 9 is among the events that are done, which the page shows only after this press.
  PressWord("Show done");
  // Going back undoes rows 10 to 20, while the row that was pressed stays done.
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
    // The key would close a console that is already open.
    if (!scene().Exists("cheater")) Key(open);
    for (const char* place : {"rm_guestroom", "ho_hodecoration", "mg_mgshell"}) {
      PressWord("Rooms");
      PressWord(place);
      WaitUntilFree();
      EXPECT_EQ(Place(), place);
      // Space wins what is open there. A plain room has nothing to win, so the check below asks
      // for win_hodecoration and win_mgshell alone.
      Key(space);
      WaitUntilFree();
      EXPECT_TRUE(std::string(place).starts_with("rm_") || Done("win_" + GetObjectName(place))) << place;
    }
  };
  Start("level1", "use_cipher");
  // The look begins from an open close-up, so that this is part of what has to come back.
  Press("gzz_agency_cardindex");
  const nlohmann::json before = Stand();
  look_round();
  PressWord("End look");
  WaitUntilFree();
  EXPECT_EQ(nlohmann::json::diff(before, Stand()).dump(), "[]");

  look_round();
  // No event is named, so the game goes on from what was saved. The look must not have got into
  // the file, even though nobody ended it.
  Start("level1");
  EXPECT_EQ(nlohmann::json::diff(before, Stand()).dump(), "[]") << "after the game was closed";

  look_round();
  // Ends the look first and then goes on in the story itself: use_cipher is done, and what was won
  // during the look is not.
  PressWord("Next event");
  WaitUntilFree();
  EXPECT_TRUE(Done("use_cipher"));
  EXPECT_FALSE(Done("win_cardindex1") || Done("opn_guestroom") || Done("win_hodecoration"));
}

// Whatever the old level still tells, on its way to the credits or to the next chapter, belongs to the look.
TEST_F(ConsoleTest, ALookThatWinsTheChapterLeavesTheStoryAsItWas) {
  // The fourth word is the gate that has to be pressed to leave the chapter. It is empty where the
  // end comes without a press.
  for (const auto& [level, event, place, gate] : std::vector<std::array<const char*, 4>>{
           {"levelext", "use_safeknob", "rm_repairroom", ""},
           {"level1", "use_cipher", "rm_corridor", "obj_corridor_clk_rizidursoffice"}}) {
    SCOPED_TRACE(level);
    Start(level, event);
    const nlohmann::json before = Stand();
    // The rest of the chapter has happened in the look, but for its end.
    Get<ProgressTools>().Look(place);
    // Marks every row as done except the last, for which the comparison is false. What follows by
    // itself, or by the gate, then completes the chapter.
    for (const ProgressRow& row : app->game.progress_names_room)
      Get<Progress>().RecordOf(row.event).done = row.event != app->game.progress_names_room.back().event;
    Run(1);
    WaitUntilFree();
    if (*gate) Press(gate);
    WaitUntilFree();
    // As long as a look goes on, the profile is meant to differ. The comparison below means
    // something only once it has ended.
    ASSERT_FALSE(app->zt_global.before_look);
    EXPECT_EQ(nlohmann::json::diff(before, Stand()).dump(), "[]");
    Start(level);
    EXPECT_EQ(nlohmann::json::diff(before, Stand()).dump(), "[]") << "after the game was closed";
  }
}

TEST_F(ConsoleTest, WhatChangesThePlayerEndsALookFirst) {
  // Asked through the app each time, because every start puts another app in its place, and a
  // plain reference would point into the old one.
  const auto& player = [this]() -> Profile& { return app->zt_global; };
  const std::pair<const char*, std::function<bool()>> cheats[] = {
      {"Home:  On to the bonus chapter as it stands", [&] { return player().currentprogress == "ext"; }},
      {"U:  The bonus chapter and all replays are unlocked", [&] { return player().secretunlock; }},
      {"Both stories have been won", [&] { return player().progress["ext"].common.gamewin; }},
      {"All achievements are earned",
       [&] { return player().achievements.size() == Achievements::All().size(); }},
      {"Reminders that take days come after minutes, or as usual",
       [&] { return player().notification_test; }}};
  for (const auto& [cheat, is_there] : cheats) {
    SCOPED_TRACE(cheat);
    Start("level1", "use_cipher");
    // Going to a room by the line is a look, which the cheat has to end before it changes the
    // player.
    Tell("room rm_hall");
    Key(open);
    PressWord("Cheats");
    PressWord(cheat);
    WaitUntilFree();
    EXPECT_FALSE(player().before_look);
    EXPECT_TRUE(is_there());
    Start("menu", "game");
    // Ending the look puts the old profile back. If the cheat came before that, its change would
    // be lost here.
    EXPECT_TRUE(is_there()) << "after the game was closed";
  }
}

TEST_F(ConsoleTest, WhatIsSaidToHappenLeavesAStoryThatCanBePlayed) {
  for (const char* event : {"get_letterknife", "win_hoghost", "use_poker"}) {
    SCOPED_TRACE(event);
    Start("level1", "anew");
    Tell(std::string("happen ") + event);
    bool is_before = true;
    // The event's own row is still checked as before, since the flag changes after the check. Rows
    // behind it may be done or not.
    for (const ProgressRow& row : app->game.progress_names_room) {
      EXPECT_TRUE(Done(row.event) || !is_before || Collection::IsFind(row.event)) << row.event;
      is_before = is_before && row.event != event;
    }
  }
}

TEST_F(ConsoleTest, TheEndKeyBeginsAReplayAnew) {
  constexpr int end = 35;
  Start("level1", "use_poker");
  // Only the main story is compared, because the replay that follows keeps its own stand.
  const nlohmann::json before = Stand()["progress"]["std"];
  // Starting at a place instead of an event begins a replay of it.
  Start("level1", "ho_hoghost");
  ASSERT_EQ(Place(), "ho_hoghost");
  FindNext();
  WaitUntilFree();
  // Something must have been found, or the empty list after the key would prove nothing.
  ASSERT_FALSE(Get<Searches>().Found("hoghost").empty());
  Key(end);
  WaitUntilFree();
  EXPECT_EQ(Place(), "ho_hoghost");
  EXPECT_TRUE(Get<Searches>().Found("hoghost").empty());
  EXPECT_EQ(nlohmann::json::diff(before, Stand()["progress"]["std"]).dump(), "[]");
  for (const std::string& line : log) EXPECT_FALSE(line.starts_with("mistake")) << line;
}

TEST_F(ConsoleTest, AChapterThatBeginsAnewKnowsNothingOfBefore) {
  constexpr int f2 = 113;
  Start("level1", "use_cipher");
  // An achievement not yet announced and a hint button that is still filling are put there by
  // hand. Neither may follow the player into level2.
  app->zt_global.untold = {Achievements::All().front()};
  Get<int_button_hint>().Reload(1);
  Key(f2);
  WaitUntilFree();
  EXPECT_EQ(app->zt_global.Played().common.chapter, "level2");
  EXPECT_TRUE(app->zt_global.untold.empty());
  EXPECT_EQ(Get<int_button_hint>().GetTime(), 0);
}

TEST_F(ConsoleTest, TheLastEventLeadsOn) {
  for (const char* chapter : {"level1", "level3"}) {
    // The chapter is started once just to read the name of its last event, and then again at that
    // event.
    Start(chapter, "anew");
    const std::string last = app->game.progress_names_room.back().event;
    Start(chapter, last);
    Key('Q');
    const ProgressCommon& story = app->zt_global.progress["std"].common;
    // After level1 comes level2. After level3 there is no further chapter, so the story counts as
    // won.
    EXPECT_TRUE(chapter == std::string("level1") ? story.chapter == "level2" : story.gamewin) << chapter;
  }
}

TEST_F(ConsoleTest, AMisspeltBeginningCostsNothing) {
  Start("level1", "use_cipher");
  const std::string saved = ReadFile(home + "/profiles/1.json");
  // Two are unknown names, use_lighter belongs to level2, and the last has a good event with a
  // misspelt room. All must be refused before the profile is written.
  for (const char* beginning : {"win_mgshel", "x", "use_lighter", "use_cipher rm_hal"}) {
    EXPECT_THROW(Start("level1", beginning), BadFile) << beginning;
    EXPECT_EQ(ReadFile(home + "/profiles/1.json"), saved) << beginning;
  }
  EXPECT_THROW(Start("menu", "extras"), BadFile);

  // The same mistake behind a key must not throw, since a game is running. It is told in the log,
  // and the key leads to the next chapter as usual.
  config["jump.F2"] = "use_lihgter";
  Start("level1");
  Key(f2);
  WaitUntilFree();
  EXPECT_TRUE(std::ranges::any_of(
      log, [](const std::string& line) { return line.find("called use_lihgter") != line.npos; }));
  EXPECT_EQ(app->zt_global.Played().common.chapter, "level2") << "a running game goes on";
}

TEST_F(ConsoleTest, PointingAtAnEventShowsWhatThePressIncludes) {
  Start("level1", "use_cipher");
  Key(open);
  PressWord("Events");
  // A plate in full light has 1 for its red, and one that the press would include has less.
  const auto light = [this](const char* event) { return scene()[PlateOf(event)].color_r; };
  // The second round moves the pointer off to the corner, and the plates must get their light
  // back.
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
  // The echo of the command stands above its answer, so finding it shows that the long answer
  // wasn't scrolled to its end.
  EXPECT_NE(PlateOf("> profile progress"), "");
}

TEST_F(ConsoleTest, TheNextEventEndsWhatIsOpenOrPlaysAndTheStoryGoesOnFromThere) {
  for (const char* event : {"win_hodecoration", "win_mggripsack", "win_cardindex", "see_trip"}) {
    SCOPED_TRACE(event);
    Start("level1", event);
    // Some events happen in a close-up, which is opened first so that the key finds it open.
    if (const Hint step = Get<Hints>().hint[event]; !step.zz_gate.empty()) Press(step.zz_gate);
    Key('Q');
    EXPECT_TRUE(Done(event));
    Bot bot(*app);
    // The bot has to play three events more. The loop has no limit of its own and relies on the
    // bot ending itself when it can't get on.
    const size_t before = bot.Missing().size();
    while (!bot.HasEnded() && bot.Missing().size() + 3 > before) Run(1);
    EXPECT_FALSE(bot.HasEnded()) << bot.Report();
  }
}

TEST_F(ConsoleTest, WhatTheStoryHasLeftTakesNoPress) {
  Start("level1", "use_cipher");
  GoTo("zz_cardindex");
  Get<ProgressTools>().ProgressStep();
  // An empty name means that nothing at this point takes a press. The cipher's place is still on
  // the screen, but its event has happened.
  EXPECT_EQ(app->platform.input().ReachedAt(MiddleOf("obj_cardindex_use_cipher")), "");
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
    // This start leaves the console alone, which is possible because none has been made yet. The
    // start after the loop makes one for the undo.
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
  // A search that is won by a key must earn nothing, neither an achievement nor a place among the
  // feats.
  EXPECT_TRUE(app->zt_global.achievements.empty()) << "nobody has found it so fast";
  EXPECT_TRUE(app->zt_global.feats.scenes.empty());

  Tell("undo win_hodecoration");
  Enter("ho_hodecoration");
  EXPECT_FALSE(Done("win_hodecoration"));
  // Undoing takes back the finds as well. If they stayed, the search would open with nothing left
  // to find.
  EXPECT_TRUE(Get<Searches>().Found("hodecoration").empty());
  FindAll();
  EXPECT_TRUE(Done("win_hodecoration"));

  Start("level2", "win_mgchemistry");
  Run(10);
  // The puzzle is open at this moment and holds its own stand, which it could write back after the
  // undo.
  Get<ProgressTools>().Undo({"win_mgchemistry"});
  EXPECT_TRUE(Get<Progress>().RecordOf("win_mgchemistry").state.empty()) << "also of who is still at it";
}

TEST_F(ConsoleTest, AnAlbumThatTurnsItsPagesIsWonAtOnce) {
  Start("level1", "win_hoghost");
  Enter("ho_hoghost");
  Key(space);
  WaitUntilFree();
  EXPECT_TRUE(Done("win_hoghost"));
  // Turning the pages holds the lock, and winning at once must not leave it behind.
  EXPECT_FALSE(Get<int_lock>().IsLocked());
}

TEST_F(ConsoleTest, ItsLineReadsAndSetsWhatStandsOnTheScreenAndInTheProfile) {
  Start("level1");
  Record told;
  // This listener is what makes Event_Told "sent" rather than "Nobody hears", and it keeps the
  // fields for the last two checks.
  const auto subscription =
      app->platform.messages.Subscribe("Event_Told", [&](const Record& fields, Record&) { told = fields; });
  Key(open);
  // The order matters, as lines build on earlier ones. The folder is given, taken, and then not in
  // the bar. spr_new is created, hung into the room, hidden and deleted, and each answer fits just
  // that moment.
  const std::pair<const char*, const char*> lines[] = {
      {"spr_nothing", "can't execute"},
      {"zt_level pos=4", "no property"},
      {"zt_level z=x", "no sense"},
      {"zt_level z=7", "z=7"},
      {"profile feats/hints=3", "feats/hints = 3"},
      {"profile feats/hints=oops", "parse error"},
      {"profile nobody/knows", "not found"},
      {"profile feats=3", "feats can't be 3"},
      {"profile feats/modes=[\"hardcore\",\"custom\"]", "[\"custom\",\"hardcore\"]"},
      {"profile feats/modes=[]", "feats/modes = []"},
      {"config tutorial=yes", "can't be yes"},
      {"zone rm_agency", "is no zone"},
      {"room inv_ipfolder", "is no room"},
      {"config tutorial=true", "tutorial = true"},
      {"config bot.clicker.get_nothing=1", "no event called get_nothing"},
      {"config bot.clicker.use_lighter=1", "bot.clicker.use_lighter = 1"},
      {"happen get_nothing", "no event get_nothing"},
      {"press spr_nothing", "there is no spr_nothing"},
      {"press 512,300", "pressed"},
      {"press 1300,300", "outside the screen"},
      {"point 100,90", "pointed at"},
      {"drag spr_nothing rm_agency", "there is no"},
      {"drag 300,200 500,300", "dragged"},
      {"give inv_nothing", "There is no item"},
      {"give inv_ipfolder", "given"},
      {"take inv_ipfolder", "taken"},
      {"take inv_ipfolder", "not in the bar"},
      {"note spr_nothing", "There is no note"},
      {"message nothing", "There is no message"},
      {"tip tutorial_hint", "shown"},
      {"send Event_Level_CheatKeyPressed", "sent"},
      {"send Event_Told key=85 word=yes", "sent"},
      {"send Event_Nothing", "Nobody hears"},
      {"send Event_Level_CheatKeyPressed key=85", "sent"},
      {"create ", "one word"},
      {"create spr_new", "spr_new in"},
      {"attach spr_new spr_new", "can't hang under itself"},
      {"attach spr_new obj_agency_anim", "in obj_agency_anim"},
      {"spr_new alp=0", "alp=0"},
      {"parents spr_new", "spr_new: alp=0 visible=on active=on input=off HIDDEN"},
      {"parents obj_hall_gates", "room_hub: alp=1 visible=off active=on input=off HIDDEN PARKED"},
      {"delete spr_new", "deleted"},
      {"film spr_new", "There is no film"},
      {"sound aud_nothing", "There is no sound"},
      {"talk rizidur1", "Who speaks?"},
      {"talk nothing rizidur", "There is no text"}};
  for (const auto& [line, answer] : lines) {
    SCOPED_TRACE(line);
    // Emptied before each line, so that an answer from an earlier one can't be taken for this
    // one's.
    log.clear();
    Type(line);
    // The answer may be part of a longer line and needn't be the last one.
    EXPECT_TRUE(
        std::ranges::any_of(log, [&](const std::string& told) { return told.find(answer) != told.npos; }));
  }
  // The line that set it to oops was refused and must have left the 3 as it was.
  EXPECT_EQ(app->zt_global.feats.hints, 3);
  // The message was sent with key=85, which is the letter U. Sent without a key, it did nothing.
  EXPECT_TRUE(app->zt_global.secretunlock) << "by the key U";
  EXPECT_EQ(told.at("key").Number(), 85);
  EXPECT_EQ(told.at("word").Text(), "yes");
}

TEST_F(ConsoleTest, AfterClearOneTypesOnAndWhatIsNowhereDimsNothing) {
  Start("level1", "use_cipher");
  Key(open);
  PressWord("Events");
  PressWord("Clear");
  // No press on the field comes between, so the field must have kept the typing through Clear.
  app->platform.input().Type("44");
  Run(1);
  EXPECT_EQ(scene()["ted_cheater"].text, "44");
  const std::string other = PlateOf("use_cipher");
  EXPECT_LT(scene()[other].color_r, 1);
  // The line now reads "44?", which is found nowhere. Dimming every plate would tell nothing, so
  // all get their light back.
  app->platform.input().Type("?");
  Run(1);
  EXPECT_EQ(scene()["txt_cheater_found"].text, "Not found");
  EXPECT_EQ(scene()[other].color_r, 1);
}

TEST_F(ConsoleTest, WhatHappenedLastIsUndoneFirst) {
  constexpr int page_up = 33;
  Start("level1", "use_cipher");
  std::vector<std::string> possible;
  // Events that could happen next: not done, but with all they wait for done. Two of them are
  // independent of each other.
  for (const ProgressRow& row : app->game.progress_names_room)
    if (!Done(row.event) && Get<Progress>().IsParentEventsDone(row.event)) possible.push_back(row.event);
  ASSERT_GE(possible.size(), 2u);
  // The one further down the list happens first. Undoing by the list and undoing by time then give
  // different results, and time has to win.
  const std::string later = possible[1], earlier = possible[0];
  Get<Progress>().SetEventDone(later);
  Get<Progress>().SetEventDone(earlier);
  Key(page_up);
  EXPECT_TRUE(Done(later) && !Done(earlier));
  Key(page_up);
  EXPECT_FALSE(Done(later));
}

TEST_F(ConsoleTest, AChapterCanBeUndoneToItsBeginning) {
  constexpr int page_up = 33;
  config["developer"] = "true";
  const auto done = [this] {
    return std::ranges::count_if(app->game.progress_names_room,
                                 [this](const ProgressRow& row) { return Done(row.event); });
  };
  Start("level1", "use_poker");
  // Each press must leave fewer events done. With fewer than four left, some may happen again by
  // themselves at once: if 3 stay 3, the beginning is reached and the count is set to 0 to end the
  // loop.
  for (auto before = done(); before > 0;) {
    Key(page_up);
    WaitUntilFree();
    const auto left = done();
    ASSERT_TRUE(left < before || before < 4) << Get<ProgressTools>().ProgressFind();
    before = left < before ? left : 0;
  }
}

TEST_F(ConsoleTest, AnItemThatIsUndoneIsSeenForTheFirstTimeAgain) {
  Start("level1", "use_poker");
  // The item is marked as seen by hand, since starting at a later event doesn't look at anything.
  std::set<std::string>& seen = app->zt_global.Played().common.looked_at;
  seen.insert("inv_ipbrokendoorbell");
  Tell("undo get_ipbrokendoorbell");
  EXPECT_FALSE(app->zt_global.Played().common.looked_at.contains("inv_ipbrokendoorbell"));
}

TEST_F(ConsoleTest, SkippingEndsATalkOrTheIntroAndASecondPressNothingElse) {
  const auto skip_twice = [this] {
    for (int times = 0; times < 2; ++times) {
      // Sent without the helper, which would let a whole second pass. The two presses are to lie
      // 0.45 seconds apart, as from an impatient hand.
      app->platform.messages.Send("Event_Level_CheatKeyPressed", {{"key", 'S'}});
      Run(0.45);
    }
  };
  Start("level1", "use_cipher");
  int ended = 0;
  const auto talk = [&](const Action& then) {
    Get<Talks>().DialogCharacterStart("rizidur1", {"rizidur"}, then);
  };
  // The second talk begins the moment the first has ended. The second press comes so soon after
  // that it must not end this one too, so the count stays at 1.
  talk([&] {
    ++ended;
    talk([&] { ++ended; });
  });
  Run(1);
  skip_twice();
  EXPECT_EQ(ended, 1);

  // The start below doesn't know about the console, so it is taken down and made again by hand.
  console.reset();
  GameTest::Start("menu");
  console.emplace(*app);
  skip_twice();
  EXPECT_EQ(Place(), "rm_menu");
  // Long enough for the menu to start something by itself if the second press had reached it.
  Run(15);
  EXPECT_EQ(Get<Interface>().GetIntShown(), "") << "its film";
}

TEST_F(ConsoleTest, WhatIsSwitchedOffStaysSoUntilItIsSwitchedBack) {
  Start("level1", "use_cipher");
  Listen();
  // Covers all four switches at once. A text that shows its font begins with a bracket.
  const auto is_off = [&] {
    return !scene()["zt_interface"].visible && !scene()["obj_hall_anim"].visible &&
           !scene()["spr_fireplace_glow1"].visible && heard.volumes["mus"] == 0 &&
           scene()["txt_int_button_cd"].text.starts_with("[");
  };
  const auto switch_all = [&] {
    Key(open);
    for (const char* cheat : {"I:  The interface goes or comes",
                              "Alt+4:  Fire, smoke, drips and whatever else moves in the air go or come",
                              "Alt+7:  Each text shows its font, or its words", "All sounds go or come"}) {
      PressWord("Cheats");
      PressWord(cheat);
      PressWord("Cheats");
    }
    Key(open);
  };
  switch_all();
  EXPECT_TRUE(is_off());
  Key('Q');
  WaitUntilFree();
  // A talk turns the music down and up again in this way. Turning it up must not bring back what
  // was switched off.
  Get<Audio>().VolumeFadingOn();
  Get<Audio>().VolumeFadingOff();
  EXPECT_TRUE(is_off()) << "after a talk, and in the next level";
  // The same presses once more, since each cheat turns its own state round.
  switch_all();
  EXPECT_TRUE(scene()["zt_interface"].visible && scene()["obj_hall_anim"].visible);
  EXPECT_GT(heard.volumes["mus"], 0);
  EXPECT_FALSE(scene()["txt_int_button_cd"].text.starts_with("["));
}

TEST_F(ConsoleTest, APuzzleThatIsWonByAKeyCountsAsSkipped) {
  Start("level1", "win_mggripsack");
  Enter("mg_mggripsack");
  // The skip button is made to wait, so that the key has something to cut short. That must not
  // count as a hint.
  Get<int_button_skip>().Reload(1);
  Key('H');
  EXPECT_EQ(Get<int_button_skip>().GetTime(), 0);
  EXPECT_EQ(app->zt_global.feats.hints, 0);
  // Space wins one part at a time, so it is pressed until the event is done, four times at most.
  for (int part = 0; part < 4 && !Done("win_mggripsack"); ++part) {
    Key(space);
    WaitUntilFree();
  }
  EXPECT_TRUE(Done("win_mggripsack"));
  EXPECT_TRUE(app->zt_global.feats.minigames.empty());
}

TEST_F(ConsoleTest, TheChosenObjectIsMovedWhileItIsSeen) {
  Start("level1", "use_cipher");
  app->platform.input().Move(MiddleOf("spr_int_button_menu_icon"));
  // Chooses whatever lies under the pointer, which is why the pointer was moved there first.
  Key('Z');
  const Point before = scene().FieldPosition("spr_int_button_menu_icon");
  constexpr int left = 100, down = 98, shift = 16;
  // The first step is 1 to the left. Shift comes as a key of its own and makes the next steps 10
  // long, so down adds 10 to y.
  Key(left);
  Key(shift);
  Key(down);
  const Point after = scene().FieldPosition("spr_int_button_menu_icon");
  EXPECT_EQ(after.x - before.x, -1);
  EXPECT_EQ(after.y - before.y, 10);
}

TEST_F(ConsoleTest, AllAchievementsButOneAreAnnouncedEachTime) {
  Start("level1", "use_cipher");
  const auto announced = [this] {
    log.clear();
    Key(open);
    PressWord("Cheats");
    const std::vector<std::string> plates = scene().Children("cheater_list");
    // The plate wanted is the one that follows this in the list, hence the index 1 from the place
    // that was found.
    const auto all = std::ranges::find(plates, PlateOf("All achievements are earned"));
    Press(all[1]);
    Key(open);
    return app->zt_global.achievements;
  };
  // The second round shows that the cheat starts from nothing again and doesn't add the one that
  // was left out.
  for (int times = 0; times < 2; ++times) {
    EXPECT_EQ(announced().size(), Achievements::All().size() - 1);
    EXPECT_FALSE(app->zt_global.achievements.contains(Achievements::All().front()));
  }
}

TEST_F(ConsoleTest, KeysAreLettersWhileSomebodyTypes) {
  Start("level1", "use_cipher");
  Key(open);
  PressWord("Events");
  // With a page open the key is a letter and not the short cut for the next event, which the last
  // line of the test relies on.
  Key('Q');
  PressWord("Clear");
  Key('Q');
  app->platform.input().Type("q");
  EXPECT_EQ(scene()["ted_cheater"].text, "q") << "whatever was pressed before";
  PressWord("Clear");
  PressWord("Keyboard");
  // Shift holds for one letter, so Q and w give "Qw". The space is added and taken back again.
  for (const char* key : {"shift", "Q", "w", "space", "back"}) PressWord(key);
  EXPECT_EQ(scene()["ted_cheater"].text, "Qw");
  Key(open);
  Key(f12);
  Key('Q');
  EXPECT_FALSE(Done("use_cipher")) << "during a review, too";
}

TEST_F(ConsoleTest, EscapeDuringAReviewReachesNothingButTheNote) {
  Start("level1", "use_cipher");
  Press("gzz_agency_cardindex");
  WaitUntilFree();
  Key(open);
  PressWord("Events");
  Key(f12);
  // Sets a mark with a note at this point, and the typing goes into the note.
  PressAt({500, 400});
  app->platform.input().Type("odd");
  // The first Escape may end the typing, but the second finds nothing left to close. The close-up
  // beneath must stay, as is checked after the review.
  for (int times = 0; times < 2; ++times) {
    Escape();
  }
  EXPECT_FALSE(app->platform.input().IsTyping());
  // The mark is dragged by 50. While it is held, the cursor changes its kind, and it gets it back
  // at the release.
  app->platform.input().Press({500, 400});
  app->platform.input().Move({550, 400});
  EXPECT_EQ(app->platform.cursor.kind, 0) << "the mark hangs at the pointer";
  app->platform.input().Release({550, 400});
  Run(0.1);
  EXPECT_NE(app->platform.cursor.kind, 0);
  Key(f12);
  WaitUntilFree();
  EXPECT_EQ(Get<Travel>().GetCurrentSubRoom(), "zz_cardindex");
  Key('Q');
  EXPECT_FALSE(Done("use_cipher")) << "a letter again, since a page is open";
}

TEST_F(ConsoleTest, ThePointerTellsWhatCanBePressedAndThePreviewNamesThePlace) {
  Start("level1", "use_cipher");
  Key(open);
  PressWord("Rooms");
  app->platform.input().Move(MiddleOf(PlateOf("rm_hall")));
  Run(0.1);
  EXPECT_TRUE(app->platform.cursor.picture.ends_with("cursor_hand"));
  EXPECT_EQ(scene()["txt_cheater_preview_name"].text, "The hall");
}

TEST_F(ConsoleTest, TheLineStaysAfterItHasLedElsewhere) {
  Start("level1");
  Key(open);
  for (const char* line : {"happen use_cipher", "undo use_cipher", "room rm_hall"}) {
    Type(line);
    WaitUntilFree();
    EXPECT_EQ(scene()["ted_cheater"].text, line);
  }
}

TEST_F(ConsoleTest, TheLogTellsWhatAShortCutHasDone) {
  Start("level1", "use_cipher");
  log.clear();
  constexpr int num_lock = 144, page_up = 33;
  // Undoing takes back what the Q has just done. Two presses of num lock bring the speed down to
  // 0.2.
  for (const int key : {int('Q'), page_up, num_lock, num_lock}) Key(key);
  for (const char* line : {" Happened: use_cipher", " Undone: use_cipher", " The speed of time is 0.2"})
    EXPECT_TRUE(std::ranges::any_of(log, [&](const std::string& told) {
      // Something with a colon, such as the key's name, must stand before the answer. In a bare "
      // Happened: use_cipher" the first colon lies behind the beginning and the check fails.
      return told.find(line) != told.npos && told.find(":") < told.find(line);
    })) << line;
}

TEST_F(ConsoleTest, TheCornerOfAWideScreenOpensIt) {
  config["developer"] = "true";
  Start("level1");
  app->platform.settings.Set("wide_screen", true);
  // The corner is made when the interface fits itself to the screen, so this has to follow the
  // setting.
  app->platform.messages.Send("Command_Interface_UpdateTextures");
  // The x is below 0 because a wide screen reaches further left than the ordinary picture.
  PressAt({-165, 5});
  EXPECT_TRUE(scene().Exists("cheater"));
}

TEST_F(ConsoleTest, TheBotBeginsAChapterFromTheMenuAndPlaysOnUntilItIsStopped) {
  config["bot.start"] = "2";
  Start("menu");
  // The bot is put into the console itself and not beside it, since the key T stops the one that
  // the console holds.
  console->bot.emplace(*app);
  Run(30);
  EXPECT_EQ(app->zt_global.progress["std"].common.chapter, "level2");
  EXPECT_TRUE(Done(app->game.progress_names_room.front().event));
  Key('T');
  EXPECT_FALSE(console->bot);
  EXPECT_FALSE(app->platform.HasQuit());
}

TEST_F(ConsoleTest, TheBotGoesBackToTheStoryFromARoomBesideIt) {
  Start("level1", "use_cipher");
  // A room that is no part of the story, from which the bot must find its own way back.
  Get<Travel>().GotoRoom("rm_achievements", false);
  Run(2);
  Key('T');
  Run(10);
  EXPECT_TRUE(Done("use_cipher"));
}

TEST_F(ConsoleTest, TheBotLeavesAnEventToAPersonAndGoesOnAfterIt) {
  // A setting with the name of an event leaves that event to a person.
  config["bot.clicker.get_monograms"] = "yes";
  config["developer"] = "true";
  Start("level1", "get_keycard");
  Key(open);
  PressWord("Events");
  PressWord("Bot");
  // Far longer than the bot needs to give up on an event. Here it has to wait instead, with time
  // at its usual speed, so that a person can play.
  Run(400);
  EXPECT_TRUE(Done("get_keycard"));
  EXPECT_FALSE(Done("get_monograms") || console->bot->HasEnded());
  EXPECT_EQ(app->platform.speed, 1);
  // The press of the person. From here on the bot has to notice by itself that it may go on.
  Press("spr_cardindex_monograms");
  Run(20);
  EXPECT_TRUE(Done("use_keycard"));
}

TEST_F(ConsoleTest, TheBotWaitsAsLongAsTheGameStandsStill) {
  Start("level1");
  Bot bot(*app);
  const auto send = [this](const char* message) { app->platform.messages.Send(message); };
  send("Command_Pause_Show");
  // A bot that counted this as time without progress would have given up. The same holds for the
  // review and for the open page further down.
  Run(100);
  EXPECT_FALSE(bot.HasEnded()) << bot.Report();
  send("Command_Pause_Hide");
  EXPECT_TRUE(PlaysOn(bot)) << bot.Report();
  Key(f12);
  Run(100);
  EXPECT_FALSE(bot.HasEnded()) << bot.Report();
  Key(f12);
  EXPECT_TRUE(PlaysOn(bot)) << bot.Report();
  Key(open);
  PressWord("Events");
  const std::vector<std::string> missing = bot.Missing();
  Run(100);
  EXPECT_EQ(bot.Missing(), missing);
  Key(open);
  EXPECT_TRUE(PlaysOn(bot)) << bot.Report();
}

TEST_F(ConsoleTest, TheBotKeepsASpeedThatWasChosenAndEndsWhenSomebodyLooksRound) {
  Start("level1");
  EXPECT_EQ(app->platform.speed, 1);
  {
    Bot bot(*app);
    EXPECT_EQ(app->platform.speed, 5);
    // Chosen while the bot runs, which had set 5. It must neither put its own speed back nor, when
    // it goes, the 1 from before.
    app->platform.speed = 2.5;
    Run(10);
    EXPECT_EQ(app->platform.speed, 2.5);
    // Somebody who looks round moves the story away from under the bot, so it ends instead of
    // playing on in the look.
    Get<ProgressTools>().Look("rm_hall");
    Run(1);
    EXPECT_TRUE(bot.HasEnded());
  }
  EXPECT_EQ(app->platform.speed, 2.5);
}

TEST_F(ConsoleTest, TheBotLeavesAPuzzleUntouchedToAPerson) {
  config["bot.stop_on_mg"] = "1";
  config["bot.all_objs_touch"] = "3";
  // One sort of puzzle has buttons of its own and the other doesn't, and the bot has to stop
  // before touching either.
  for (const std::string event : {"win_cardindex", "win_cardindex1"}) {  // with buttons, and without
    Start("level1", event);
    Bot bot(*app);
    for (int i = 0; i < 100 && !bot.HasEnded(); ++i) Run(1);
    EXPECT_NE(bot.Report().find("at " + event + ": this one is yours"), std::string::npos) << bot.Report();
  }
  // Pressing the gate into the close-up is allowed, as the bot has to get there. Any other press
  // on the card index would have changed the puzzle.
  EXPECT_TRUE(std::ranges::none_of(log, [](const std::string& line) {
    return line.find("_cardindex_") != line.npos && line.find("is pressed") != line.npos &&
           line.find("gzz_") == line.npos;
  }));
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

TEST_F(ConsoleTest, TheBotSkipsTheLastEventIntoTheNextChapterAndToTheCredits) {
  config["bot.allow_skip"] = "1";
  for (const char* chapter : {"level1", "level3"}) {
    Start(chapter, "anew");
    const std::string last = app->game.progress_names_room.back().event;
    Start(chapter, last);
    Bot bot(*app);
    // An own way that says it has acted keeps the bot from playing the event. It stays undone
    // until the tries are used up and the bot skips it.
    bot.own_ways[last].force = [] { return true; };  // it can't be played
    app->platform.config.Set("bot.game_prg_repeats_count", "3");
    Run(15);
    const ProgressCommon& story = app->zt_global.progress["std"].common;
    EXPECT_TRUE(chapter == std::string("level1") ? story.chapter == "level2" : story.gamewin) << chapter;
  }
}

TEST_F(ConsoleTest, TheBotGivesUpWhatComesUpForEver) {
  Start("level1", "use_cipher");
  Bot bot(*app);
  // The window opens itself again whenever it is closed. The function refers to itself, so it
  // needs a named type instead of auto, and it has to outlive the run.
  const Action tell = [&] { Get<Windows>().Tell("corrupt", [&] { tell(); }); };
  tell();
  Run(60);
  EXPECT_TRUE(bot.HasEnded()) << bot.Report();
}

TEST_F(ConsoleTest, TheBotTakesItsOwnWaysAtFourMoments) {
  config["bot.game_prg_repeats_count"] = "10";
  config["bot.game_lock_check_max"] = "3";
  config["bot.all_objs_touch"] = "0";
  Start("level1", "use_cipher");
  std::vector<std::string> moments;
  // Makes an own way that notes its moment and says whether it has acted. Repeats in a row are
  // noted once. The moment is copied into the function, because the parameter is gone by the time
  // the bot calls it.
  const auto tell = [&](const std::string& moment, bool acts) {
    return [&, moment, acts] {
      if (moments.empty() || moments.back() != moment) moments.push_back(moment);
      return acts;
    };
  };
  Bot bot(*app);
  // Force declines, so the bot asks for the action, which claims to have acted though nothing
  // happens. That repeats as force, action, force, action until the tries are used up and stack is
  // asked.
  bot.own_ways["use_cipher"] = {.force = tell("force", false),
                                .action = tell("action", true),
                                .stack = tell("stack", true),
                                .lock = tell("lock", true)};
  Run(60);
  const std::vector<std::string> expected = {"force", "action", "force", "action"};
  EXPECT_TRUE(std::ranges::equal(expected, std::span(moments).first(4)));
  EXPECT_TRUE(std::ranges::find(moments, "stack") != moments.end()) << "given up";
  {
    // With the lock held the bot can't act at all, so the moment for a lock comes instead. The
    // handle goes at the end of the block.
    const int_lock::Held held = Get<int_lock>().Hold();
    Run(60);
    EXPECT_EQ(moments.back(), "lock");
  }
  // Each time it was about to give up, an own way said that it had acted, so the bot is still
  // there.
  EXPECT_FALSE(bot.HasEnded()) << bot.Report();
}

TEST_F(ConsoleTest, ABrokenOffBotGoesOnWhereItWas) {
  config["bot.force_quit"] = "1";
  Start("level2");
  {
    Bot bot(*app);
    // The chapter is noted in the profile first. The second after that lets it reach the file,
    // which is where the next line reads it.
    for (int i = 0; i < 200 && app->zt_global.bot_level.empty(); ++i) Run(1);
    Run(1);
    EXPECT_EQ(Bot::BrokenOffIn(home), "level2");
    // An end that was meant clears the note, so after the save nothing is left to go on with.
    bot.BotStop("at its end");
  }
  Get<Saves>().ProfileSave();
  EXPECT_EQ(Bot::BrokenOffIn(home), "");
}

TEST_F(ConsoleTest, TheBotEndsWhereThereIsNoSuchChapter) {
  for (const char* chapter : {"4", "5"}) {
    config["bot.start"] = chapter;
    Start("menu");
    // Set after the start, because the fixture's own start switches the collector's edition on.
    // Without it there is no chapter 4, and 5 doesn't exist in either.
    app->platform.config.Set("edition.collector", "false");
    Bot bot(*app);
    Run(30);
    EXPECT_TRUE(bot.HasEnded() && !bot.HasWon()) << bot.Report();
  }
}

TEST_F(ConsoleTest, TheBotGetsOnWhereItsHintsCostSomethingOrThereAreNone) {
  config["bot.hint_on_step"] = "1";
  // On the phone hints have their price, and in the hardcore mode there are none. The bot is told
  // to use them and has to get on without.
  for (const bool is_phone : {true, false}) {
    config["edition.free_to_play"] = is_phone ? "true" : "false";
    Start("level1");
    if (!is_phone) app->zt_global.gamemode = hardcore;
    Bot bot(*app);
    EXPECT_TRUE(PlaysOn(bot)) << bot.Report();
  }
}

TEST_F(ConsoleTest, TheBotPicksUpWhatItIsToldToOfTheCollection) {
  config["bot.all_objs_touch"] = "0";
  for (const bool wants_pieces : {false, true}) {
    // The two settings are turned against each other: in the first round it takes finds and leaves
    // pieces, in the second the reverse.
    config["bot.get_collect"] = wants_pieces ? "0" : "1";
    config["bot.get_screensaver"] = wants_pieces ? "1" : "0";
    Start("level1", "anew");
    // Emptied, so that whatever is in it later was picked up by this bot.
    app->zt_global.collection.clear();
    Bot bot(*app);
    Run(600);
    const std::set<std::string>& found = app->zt_global.collection;
    EXPECT_FALSE(found.empty());
    for (const std::string& event : found) EXPECT_EQ(Collection::IsPiece(event), wants_pieces) << event;
  }
}

TEST_F(ConsoleTest, WhatTheBotTouchesBesideTheStoryIsNoTryAtAnEvent) {
  config["bot.all_objs_touch"] = "2";
  config["bot.game_prg_repeats_count"] = "8";
  Start("level1", "use_cipher");
  Bot bot(*app);
  // Eight fruitless tries would end the bot. If each touch of something else counted as one, it
  // would be out of tries before it had got four events further.
  EXPECT_TRUE(PlaysOn(bot)) << bot.Report();
}

TEST_F(ConsoleTest, ALightThatComesAndGoesIsNoDifferenceToTheBot) {
  Start("level1", "use_cipher");
  Hand hand(app->platform);
  Walk walk(*app, hand);
  Lookout lookout(*app, hand, walk);
  const auto look = [&](double alp, bool fades) {
    scene().Create(Kind::sprite, "spr_light").alp = alp;
    scene().Attach("spr_light", Place());
    // The light stays as it is for one second and then goes over to its opposite in the next,
    // again and again. A single glance would catch it at one value or the other.
    if (fades)
      scene().Animate("spr_light", &Properties::alp,
                      {{0, Ease::linear, alp}, {1000, Ease::linear, alp}, {2000, Ease::linear, 1 - alp}}, {},
                      {.loop = true});
    Look seen;
    lookout.LookRound([&](const Look& look) { seen = look; });
    // Looking round takes several steps with time between them, which is how a change that comes
    // by itself can be told apart.
    for (; lookout.IsLooking(); Run(1)) lookout.Step();
    return seen;
  };
  // Both come and go, though they begin at opposite ends, so they have to look alike. Without the
  // animation the same two values are a real difference.
  EXPECT_EQ(Difference(look(0, true), look(1, true)), "");
  EXPECT_NE(Difference(look(0, false), look(1, false)), "");
}

TEST_F(ConsoleTest, AReviewLiesOverTheCornerAndNoPauseStaysOverIt) {
  config["developer"] = "true";
  Start("level1", "use_cipher");
  app->platform.messages.Send("Command_Interface_UpdateTextures");  // makes the corner
  Key(f12);
  for (const char* message : {"Command_Pause_Show", "Command_Pause_Hide"}) {
    app->platform.messages.Send(message);
    Run(1);
  }
  // The message to pause has come during the review and must not have left its cover on the
  // screen.
  EXPECT_FALSE(scene()["obj_int_pause_pause"].visible);
  // During a review this press sets a mark, even on the corner that would otherwise open the
  // console.
  Press("spr_cheater_corner");
  EXPECT_TRUE(scene().Exists("spr_cheater_review_1"));
}
