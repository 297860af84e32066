// What the game tells and counts beside the story: tips, tasks, achievements and the collection.
#include "interface/int_blackbartext.h"
#include "interface/int_dialog_task.h"
#include "interface/int_inventory.h"
#include "interface/windows.h"
#include "rules/achievements.h"
#include "rules/collection.h"
#include "rules/composite_items.h"
#include "rules/finds.h"
#include "rules/key_tasks.h"
#include "rules/rooms.h"
#include "rules/tutorial.h"
#include "story_test.h"

// Each test drives the whole game as a player would, by presses, keys and passing time, and then
// reads what the screen shows. The settings sit in app->zt_global: the tip record and the current
// task belong to the story being played, while achievements, feats and the collection are kept for
// all stories.
class DeedsTest : public GameTest {
 protected:
  // The settings must be in place before the first Start. Both are on for each test here, and the
  // one for the standard edition clears them before it starts.
  DeedsTest() { config = {{"edition.collector", "true"}, {"tutorial", "true"}}; }

  // What stands on the screen; "" when that is not there.
  std::string Shown(const std::string& object, const std::string& text) {
    // The place of the moving container decides, not its text, because the text can still be set
    // while the container is off to the side. Both bounds are exclusive.
    const double x = scene().FieldPosition(object).x;
    // A tip can stand in place and still be faded out, so its parent must have some alpha too. The
    // other containers pass this check by their name alone.
    const bool seen = scene()["int_tutorial"].alp > 0 || object != "int_tutorial_impl";
    return seen && x > -171 && x < 1195 ? scene()[text].text : "";
  }
  // Texts are compared by their string keys, such as "str_tutorial_map_2", so no translation
  // matters.
  std::string Tip() { return Shown("int_tutorial_impl", "txt_int_tutorial"); }
  std::string Card() { return Shown("obj_int_dialog_task", "txt_int_dialog_task_description"); }
  std::string Notice() { return Shown("obj_int_achievements", "txt_int_achievements_name"); }

  // The place is "left", "mid" or "right". On the first question "mid" asks for only what matters;
  // on a later page "right" refuses the pages still to come as well.
  void Answer(const std::string& place) { Press("obj_int_tutorial_buttons_" + place); }
  bool Earned(const std::string& id) { return app->zt_global.achievements.contains(id); }

  // Past the film and the talk that come before it.
  void WaitForTip() {
    // Gives up after 20 rounds without failing, so the caller has to check Tip() itself. It stops
    // at the first tip, which no further Escape can then put away.
    for (int i = 0; i < 20 && Tip().empty(); ++i) {
      // The key is sent only while something hides the place. In the open room it could reach
      // something else.
      if (Get<Interface>().IsPlaceHidden()) Escape(0);
      Run(1);
    }
  }

  // Otherwise its tip is due as soon as it lies in the bar.
  void KnowHandle() { app->zt_global.Played().common.tutorial.shown.insert("tutorial_page_3_1"); }

  // For tests that need a card on the screen. It stays up until it is pressed, replaced or left
  // behind by a press in the room, and holds tips back meanwhile.
  void GiveTask(const std::string& task) {
    Get<KeyTasks>().KeyTaskAdd(task);
    Get<KeyTasks>().KeyTaskTell();
  }

  // Without the first question, and in the agency that is open.
  void StartLater() {
    // The event named here is the next one to be done, not one that is done already. Tests that
    // need tips set the wanted level again after this call.
    Start("level1", "use_decorativehandle");
    app->zt_global.Played().common.tutorial.wanted = TutorialRecord::nothing;
  }
};

// --- Tips

TEST_F(DeedsTest, WhoBeganWithoutTipsIsAskedWhenHePlaysOnWithThem) {
  Start("level1", "use_decorativehandle");
  // The record is emptied in a mode without tips, as if the question had never been put. The first
  // restart must stay silent, and only the change to casual brings the question.
  app->zt_global.gamemode = advanced;
  app->zt_global.Played().common.tutorial = {};
  Get<Saves>().ProfileSave();
  Start();
  EXPECT_EQ(Tip(), "");
  app->zt_global.gamemode = casual;
  Get<Saves>().ProfileSave();
  Start();
  EXPECT_EQ(Tip(), "str_tutorial_start");
  Answer("left");
  Start();
  EXPECT_NE(Tip(), "str_tutorial_start") << "once is enough";
}

TEST_F(DeedsTest, ATipThatIsDueComesAlsoAfterTheGameWasClosed) {
  // Each pair names the next step of the story and the page that is due there; the fourth also
  // names the room to stand in.
  for (const auto& [next, page] : {std::pair{"get_decorativehandle", "page_1"},
                                   {"use_letterknife", "deploy"},
                                   {"use_cipher", "task"},
                                   {"win_hodecoration rm_frontarea", "ho"},
                                   {"use_curtaintieback", "location"}}) {
    SCOPED_TRACE(page);
    Start("level1", next);
    TutorialRecord& tutorial = app->zt_global.Played().common.tutorial;
    // This assigns a whole new record, so nothing shown in an earlier round is left in it.
    tutorial = {.wanted = TutorialRecord::everything};
    // The other pages count as shown, so that only the one under test can come. For "deploy" that
    // marks page_1, page_3_1, task, ho and location. The page page_3_1 has no case of its own but
    // would come by itself once the handle lies in the bar.
    for (const char* other : {"page_1", "page_3_1", "deploy", "task", "ho", "location"})
      if (std::string(other) != page) tutorial.shown.insert("tutorial_" + std::string(other));
    Start();
    WaitForTip();
    EXPECT_EQ(Tip(), "str_tutorial_" + std::string(page));
  }
  // Goes on from the last case, "location". With that page answered, the restart brings map_1,
  // which was never marked as shown.
  Run(1);
  Answer("left");  // the way out of the hall
  Start();
  WaitForTip();
  EXPECT_EQ(Tip(), "str_tutorial_map_1");
}

TEST_F(DeedsTest, ATipThatPointsIntoTheBarOpensIt) {
  Start("level1", "use_decorativehandle");
  // With hiding switched on the bar does not stay open by itself, so finding it open shows that
  // the tip opened it.
  app->zt_global.inventory_autohide = true;
  // The pages that come earlier are marked, which leaves the one about the handle as the next that
  // is due.
  app->zt_global.Played().common.tutorial = {
      .wanted = TutorialRecord::everything,
      .shown = {"tutorial_start", "tutorial_page_1", "tutorial_page_2"}};
  Start();
  Run(5);
  EXPECT_EQ(Tip(), "str_tutorial_page_3_1");
  EXPECT_TRUE(Get<int_inventory>().IsOpen());
}

TEST_F(DeedsTest, TheFirstTipAsksHowMuchIsWanted) {
  Start();
  WaitForTip();
  const std::string first = "str_tutorial_start";
  ASSERT_EQ(Tip(), first);
  PressAt({100, 100});
  Escape();
  EXPECT_EQ(Tip(), first) << "neither a press beside it nor a key is an answer";
  EXPECT_FALSE(Done("dlg_rizidur1"));
  Start();
  WaitForTip();
  EXPECT_EQ(Tip(), first) << "it was not answered yet";
  // The middle answer is stored as a level, not as a refusal: later pages are weighed against it
  // one by one.
  Answer("mid");
  Run(1);
  EXPECT_EQ(Get<Interface>().GetIntShown(), "int_dialog_character") << "the story goes on";
  EXPECT_EQ(app->zt_global.Played().common.tutorial.wanted, TutorialRecord::matters);

  // From here on with the level "matters": map_2 is dropped without a word, while collectibles
  // still comes.
  StartLater();
  app->zt_global.Played().common.tutorial.wanted = TutorialRecord::matters;
  Get<Tutorial>().TutorialShow("tutorial_map_2");
  Run(1);
  EXPECT_EQ(Tip(), "") << "only what matters";
  // The callback tells whoever asked for the page that it is over. It must not run while the page
  // is still up.
  bool is_over = false;
  Get<Tutorial>().TutorialShow("tutorial_collectibles", [&] { is_over = true; });
  Run(1);
  EXPECT_EQ(Tip(), "str_tutorial_collectibles");
  // Both halves have to be false: the callback has not run, and this page has no middle button,
  // which the first question has.
  EXPECT_FALSE(is_over || scene()["obj_int_tutorial_buttons_mid"].visible);
  PressAt({100, 100});
  Run(1);
  EXPECT_EQ(Tip(), "");
  EXPECT_TRUE(is_over);
  // The page is in the record now, so a second request for it shows nothing.
  Get<Tutorial>().TutorialShow("tutorial_collectibles");
  Run(1);
  EXPECT_EQ(Tip(), "") << "each page comes once";
  Get<Tutorial>().TutorialShow("tutorial_achievements");
  Run(1);
  EXPECT_EQ(Tip(), "") << "the notice that it speaks of is gone";
}

TEST_F(DeedsTest, TipsComeInTurnUntilTheyAreSkipped) {
  StartLater();
  app->zt_global.Played().common.tutorial.wanted = TutorialRecord::everything;
  // Counts the callbacks of three pages that are asked for at once. They queue up, and the first
  // one is shown first.
  int over = 0;
  for (const char* page : {"tutorial_map_2", "tutorial_ho2", "tutorial_miniho1"})
    Get<Tutorial>().TutorialShow(page, [&] { ++over; });
  Run(1);
  EXPECT_EQ(Tip(), "str_tutorial_map_2");
  Answer("left");
  // The next page does not follow in the same moment. There is a short gap in which the queue is
  // held, and only then is the second one shown.
  EXPECT_EQ(Tip(), "") << "a press has time to reach the room";
  EXPECT_EQ(over, 1);
  Run(2);
  EXPECT_EQ(Tip(), "str_tutorial_ho2");
  // This refuses the page on the screen and the one still queued. Both callbacks run, which takes
  // the count from 1 to 3; without that, whoever waits for the last page would be stuck.
  Answer("right");
  Run(1);
  EXPECT_EQ(Tip(), "");
  EXPECT_EQ(over, 3) << "whoever waited for a page goes on without it";
}

TEST_F(DeedsTest, ATipWaitsUntilWhatLiesOpenHasBeenRead) {
  Start("level1", "get_letterknife");
  app->zt_global.Played().common.tutorial = {.wanted = TutorialRecord::everything};
  // The first of three things that hold a tip back: a note opened large in a close-up. A task card
  // and a spoken text follow, then the last two together.
  Press("gzz_agency_desktop");
  Press("spr_desktop_note");
  Get<Tutorial>().TutorialShow("tutorial_map_2");
  Run(4);
  EXPECT_EQ(Tip(), "");
  Press("spr_desktop_note_big");
  Run(1);
  EXPECT_EQ(Tip(), "str_tutorial_map_2");
  Answer("left");

  GiveTask("task1_2");
  Get<Tutorial>().TutorialShow("tutorial_ho2");
  Run(2);
  EXPECT_EQ(Tip(), "");
  Press("obj_int_dialog_task");
  Run(1);
  EXPECT_EQ(Tip(), "str_tutorial_ho2");
  Answer("left");

  // A spoken text goes away by itself, so no press is needed here. After 1.8 seconds it still
  // holds the tip back, and 4 seconds later the tip has come.
  Get<int_blackbartext>().BBTShow("bbt_agency_furniture");
  Get<Tutorial>().TutorialShow("tutorial_miniho1");
  Run(1.8);
  EXPECT_EQ(Tip(), "");
  Run(4);
  EXPECT_EQ(Tip(), "str_tutorial_miniho1");
  EXPECT_FALSE(scene()["int_blackbartext_impl"].visible);  // one after the other
  Answer("left");

  // Card and text together: the text gets its time only after the card is put away. The 4 seconds
  // under the card do not count, so one second after the press the tip must still wait.
  GiveTask("task1_1");
  Get<int_blackbartext>().BBTShow("bbt_agency_furniture");
  Get<Tutorial>().TutorialShow("tutorial_miniho2");
  Run(4);
  Press("obj_int_dialog_task");
  Run(1);
  EXPECT_EQ(Tip(), "");  // who has read the card now reads what she says
  Run(4);
  EXPECT_EQ(Tip(), "str_tutorial_miniho2");
}

TEST_F(DeedsTest, ATipThatHadToWaitComesOnlyWhereItFits) {
  // The spoken text delays the tip, and meanwhile the player may open a close-up and perhaps leave
  // it again. The last field is the text expected in the end, "" for none.
  struct Case {
    const char* page;
    bool is_zone_opened, is_zone_left;
    const char* tip;
  };
  // All three pages stay away while the desk is open. The first two come once it is closed again,
  // and miniho1 comes where no close-up was opened.
  for (const auto& [page, is_zone_opened, is_zone_left, tip] :
       {Case{"tutorial_page_1", true, false, ""},
        {"tutorial_page_1", true, true, "str_tutorial_page_1"},
        {"tutorial_page_3_1", true, false, ""},
        {"tutorial_page_3_1", true, true, "str_tutorial_page_3_1"},
        {"tutorial_miniho1", true, false, ""},
        {"tutorial_miniho1", false, false, "str_tutorial_miniho1"}}) {
    Start("level1", "use_decorativehandle");
    app->zt_global.Played().common.tutorial = {.wanted = TutorialRecord::everything};
    // Keeps the page about the handle from coming by itself in place of the one asked for. The
    // cases that test that very page leave it out.
    if (page != std::string("tutorial_page_3_1")) KnowHandle();
    Get<int_blackbartext>().BBTShow("bbt_agency_furniture");
    Get<Tutorial>().TutorialShow(page);
    if (is_zone_opened) Get<Travel>().GotoSubRoom("zz_desktop");
    if (is_zone_left) Get<Travel>().CloseSubRoom();
    Run(4);
    EXPECT_EQ(Tip(), tip) << page << " " << is_zone_opened << is_zone_left;
    app->zt_global.Played().common.tutorial = {};
  }
}

TEST_F(DeedsTest, ATipOnTheRoomComesWhenTheCloseUpIsLeft) {
  Start("level1", "use_decorativehandle");
  app->zt_global.Played().common.tutorial = {.wanted = TutorialRecord::everything};
  // The handle lies in the bar, so its page is due from the start without being asked for. Two
  // close-ups in a row keep it waiting.
  for (const char* zone : {"zz_correspondence", "zz_desktop"}) {
    Get<Travel>().GotoSubRoom(zone);
    Run(4);
    EXPECT_EQ(Tip(), "") << zone;
    Get<Travel>().CloseSubRoom();
    // The second close-up is opened 0.4 seconds after the first was closed. The tip must not slip
    // into that gap, while the room is still coming back.
    Run(0.4);
    EXPECT_EQ(Tip(), "") << "the room isn't there yet";
  }
  Run(2);
  EXPECT_EQ(Tip(), "str_tutorial_page_3_1");
}

TEST_F(DeedsTest, ATipWaitsForWhatThePlayerIsDoing) {
  // Three ways to press the folder: a short press, a short press followed by another, and one held
  // for 2 seconds. Each must leave the folder open, and the tip must wait for it.
  for (const auto& [held, is_pressed_twice] : {std::pair{0.1, false}, {0.1, true}, {2.0, false}}) {
    Start("level1", "get_glasscutter");
    app->zt_global.Played().common.tutorial = {.wanted = TutorialRecord::everything};
    GiveTask("task1_1");
    Get<Tutorial>().TutorialShow("tutorial_page_1");
    Run(3);
    // The place is taken once, so that press, release and second press meet the same point even if
    // the bar moves.
    const Point folder = MiddleOf("inv_ipfolder");
    app->platform.input().Press(folder);  // beside the card
    Run(held);
    app->platform.input().Release(folder);
    if (is_pressed_twice) PressAt(folder);
    Run(6);
    EXPECT_EQ(Get<CompositeItems>().GetCurrentInv(), "deploy_inv_ipfolder") << held << is_pressed_twice;
    EXPECT_EQ(Tip(), "");
    // Closing the folder ends what the player was doing, and the page asked for at the start is
    // still due.
    Escape(2);
    EXPECT_EQ(Tip(), "str_tutorial_page_1");
    app->zt_global.Played().common.tutorial = {};
  }
}

TEST_F(DeedsTest, ATipThatComesGivesWayToWhatThePlayerOpens) {
  Start("level1", "get_glasscutter");
  app->zt_global.Played().common.tutorial = {.wanted = TutorialRecord::everything};
  // Here the tip is already on the screen when the folder is pressed. It gives way without
  // counting as read, so the same page returns once the folder is closed.
  Get<Tutorial>().TutorialShow("tutorial_page_1");
  Run(0.1);
  ASSERT_EQ(Tip(), "str_tutorial_page_1");
  PressAt(MiddleOf("inv_ipfolder"));
  Run(4);
  EXPECT_EQ(Get<CompositeItems>().GetCurrentInv(), "deploy_inv_ipfolder");
  EXPECT_EQ(Tip(), "");
  Escape(2);
  EXPECT_EQ(Tip(), "str_tutorial_page_1");
}

TEST_F(DeedsTest, ATipWaitsForADeedAndTheTalkThatFollowsIt) {
  Start("level1", "use_vantryid");
  app->zt_global.Played().common.tutorial = {.wanted = TutorialRecord::everything};
  Drag("inv_vantryid", "obj_hall_use_vantryid");
  Get<Tutorial>().TutorialShow("tutorial_collectibles");
  // Looks every tenth of a second, for at most 6 seconds, so that even a tip that came up briefly
  // between the deed and the talk would be noticed.
  for (int i = 0; i < 60 && !Get<Interface>().IsPlaceHidden(); ++i) {
    Run(0.1);
    EXPECT_EQ(Tip(), "");
  }
  // The loop also ends when its time runs out. Without this check the second half could pass
  // though no talk had ever begun.
  ASSERT_TRUE(Get<Interface>().IsPlaceHidden());
  for (int i = 0; i < 30 && Tip().empty(); ++i) {
    Escape();
  }
  EXPECT_EQ(Tip(), "str_tutorial_collectibles");
}

TEST_F(DeedsTest, ATipLeavesTheBarOpen) {
  // One page only happens to come while the bar is open, the other needs the bar itself. Neither
  // may close it when answered.
  for (const char* page : {"tutorial_map_2", "tutorial_deploy"}) {  // this one points into it
    Start("level1", "use_letterknife");
    app->zt_global.Played().common.tutorial = {.wanted = TutorialRecord::everything};
    app->zt_global.inventory_autohide = true;
    // The bar is closed first and then opened as the player would do it, so it is his opening that
    // the tip has to respect.
    Get<int_inventory>().InventoryClose();
    Run(1);
    Get<int_inventory>().Press();
    Get<Tutorial>().TutorialShow(page);
    Run(2);
    ASSERT_EQ(Tip(), "str_" + std::string(page));
    Answer("left");
    EXPECT_TRUE(Get<int_inventory>().IsOpen()) << page;
    // The hiding is only put off, not switched off: with the tip gone and nobody at the bar, it
    // closes by itself.
    Run(12);
    EXPECT_FALSE(Get<int_inventory>().IsOpen()) << "left alone";
    app->zt_global.Played().common.tutorial = {};
  }
}

TEST_F(DeedsTest, AKeyThatWasMeantForTheFilmPutsNoTipAway) {
  StartLater();
  app->zt_global.Played().common.tutorial.wanted = TutorialRecord::everything;
  Get<Tutorial>().TutorialShow("tutorial_map_2");
  // The first Escape comes 0.7 seconds after the page was asked for and must leave it standing.
  // The second, one round later, puts it away.
  for (const bool is_early : {true, false}) {
    Run(0.7);
    Escape(0.5);
    EXPECT_EQ(Tip().empty(), !is_early);
  }
}

TEST_F(DeedsTest, APressOnWhatATipPointsAtCounts) {
  Start("level1", "get_decorativehandle");
  app->zt_global.Played().common.tutorial = {.wanted = TutorialRecord::everything};
  Get<Tutorial>().TutorialShow("tutorial_page_1");
  Run(1);
  ASSERT_EQ(Tip(), "str_tutorial_page_1");
  // The press goes through the tip to the thing it points at: it ends the page and opens the
  // close-up in one, and the next page follows there.
  Press("gzz_agency_correspondence");
  Run(1);
  ASSERT_EQ(Tip(), "str_tutorial_page_2") << "the post is open";
  // A press beside what the page points at is used up by the tip and does nothing in the scene.
  PressAt({100, 700});
  Run(1);
  EXPECT_FALSE(Done("get_decorativehandle")) << "a press elsewhere only puts the tip away";
  // Without this the page counts as shown and the request below would bring nothing, so the press
  // on the handle would prove little.
  app->zt_global.Played().common.tutorial.shown.erase("tutorial_page_2");
  Get<Tutorial>().TutorialShow("tutorial_page_2");
  Run(1);
  Press("spr_correspondence_decorativehandle");
  EXPECT_TRUE(Done("get_decorativehandle"));
}

TEST_F(DeedsTest, ATipThatIsFollowedToAnotherPlaceGoesOnThere) {
  Start("level1", "use_hammer");
  app->zt_global.Played().common.tutorial = {.wanted = TutorialRecord::everything};
  Get<Tutorial>().TutorialShow("tutorial_location");
  Run(1);
  ASSERT_EQ(Tip(), "str_tutorial_location");
  // Follows the tip through the door. The next page belongs to the new room and is not asked for
  // here: it comes from the change of place, as map_2 does from opening the map.
  Press("grm_hall_frontarea");
  Run(2);
  EXPECT_EQ(Get<Rooms>().GetCurrent(), "rm_frontarea");
  EXPECT_EQ(Tip(), "str_tutorial_map_1");
  Press("obj_int_button_map_button");
  Run(2);
  EXPECT_EQ(Tip(), "str_tutorial_map_2");
  Answer("left");
  EXPECT_EQ(Get<Interface>().GetIntShown(), "int_map");
  Escape();
  // Four places and pages were passed by now, and each may have held the lock. None may keep it
  // once the map is closed.
  EXPECT_FALSE(Get<int_lock>().IsLocked());
}

TEST_F(DeedsTest, OverTheMapComesOnlyItsOwnTip) {
  Start("level1", "use_hammer");
  // The pages about the way and the map button are marked as shown, so that they do not come
  // before the map opens.
  app->zt_global.Played().common.tutorial = {.wanted = TutorialRecord::everything,
                                             .shown = {"tutorial_location", "tutorial_map_1"}};
  PressAt(MiddleOf("obj_int_button_map_button"));
  // This page does not belong to the map. It is neither shown over it nor lost: it waits until the
  // map is closed.
  Get<Tutorial>().TutorialShow("tutorial_hint");
  Run(3);
  EXPECT_EQ(Tip(), "str_tutorial_map_2");
  Answer("left");
  Run(3);
  EXPECT_EQ(Tip(), "");
  Escape();
  Run(3);
  EXPECT_EQ(Tip(), "str_tutorial_hint");
}

TEST_F(DeedsTest, WhoHasTakenTheWayAlreadyIsToldOfTheMap) {
  Start("level1", "use_hammer");
  app->zt_global.Played().common.tutorial = {.wanted = TutorialRecord::everything};
  Get<int_blackbartext>().BBTShow("bbt_agency_furniture");  // the tip waits until it has been read
  Get<Tutorial>().TutorialShow("tutorial_location");
  // The way is taken before the page about it could be shown. That page is pointless now, so the
  // one about the map comes in its place.
  Press("grm_hall_frontarea");
  Run(6);
  EXPECT_EQ(Tip(), "str_tutorial_map_1");
}

TEST_F(DeedsTest, ATipThatComesWhileAPlaceAnswersLeavesNoLockBehind) {
  Start("level1", "get_letterknife");
  app->zt_global.Played().common.tutorial = {.wanted = TutorialRecord::everything};
  Press("gzz_agency_desktop");
  Press("spr_desktop_letterknife");
  PressAt(MiddleOf("obj_desktop_use_monograms"));  // its tip is due a moment later
  Run(0.5);
  // The tip has come in the middle of the answer to the press, when the place and the tip both
  // have reason to lock. After the tip is gone and 2 seconds have passed, both must have let go.
  ASSERT_EQ(Tip(), "str_tutorial_deploy");
  Answer("mid");
  Run(2);
  EXPECT_FALSE(Get<int_lock>().IsLocked());
}

TEST_F(DeedsTest, NobodyWaitsForATipThatIsNotWanted) {
  Start("level1", "get_letterknife");
  for (const int wanted : {TutorialRecord::nothing, TutorialRecord::everything}) {
    app->zt_global.Played().common.tutorial = {.wanted = wanted};
    Get<Tutorial>().TutorialShow("tutorial_deploy");
    // Checked before any time passes: a page that will come takes the lock at once, and one that
    // is not wanted takes none.
    EXPECT_EQ(Get<int_lock>().IsLocked(), wanted == TutorialRecord::everything);
  }
}

TEST_F(DeedsTest, OnlyCasualAndWantedModesGiveTips) {
  // The switch counts only in the custom mode. Casual gives tips though it is off, and advanced
  // gives none though it is on.
  for (const auto& [mode, switched_on, gives_tips] : {std::tuple{casual, false, true},
                                                      {advanced, true, false},
                                                      {custom, false, false},
                                                      {custom, true, true}}) {
    Start("level1", "use_decorativehandle");
    app->zt_global.Played().common.tutorial = {.wanted = TutorialRecord::everything};
    // Any text counts as a tip in the check below, so the page about the handle must not come in
    // place of the one asked for.
    KnowHandle();
    app->zt_global.gamemode = mode;
    app->zt_global.gamemode_custom.tutorial = switched_on;
    Get<Tutorial>().TutorialShow("tutorial_map_2");
    Run(1);
    EXPECT_EQ(!Tip().empty(), gives_tips) << mode;
  }
}

// --- Tasks

TEST_F(DeedsTest, TheBonusChapterHasTasksOfItsOwnAndRepeatsNoTip) {
  Start("level1", "use_decorativehandle");
  ProgressCommon& story = app->zt_global.Played().common;
  story.task_current = "task1_1";
  story.tutorial = {.wanted = TutorialRecord::everything, .shown = {"tutorial_map_2", "tutorial_page_3_1"}};
  // The bonus chapter knows which pages the main story has shown but not its task, so the task
  // button takes no press.
  Start("levelext");
  EXPECT_FALSE(scene()["obj_int_button_task"].input);
  // This page was shown in the main story. It is asked for first, so if it were not known here it
  // would come up before the other one.
  Get<Tutorial>().TutorialShow("tutorial_map_2");
  Get<Tutorial>().TutorialShow("tutorial_collectibles");
  WaitForTip();
  EXPECT_EQ(Tip(), "str_tutorial_collectibles");
  Answer("right");
  // Refusing tips in the bonus chapter leaves the main story as it was: its task is back on the
  // button, and the page shown over there can still come.
  Start("level1");
  EXPECT_TRUE(scene()["obj_int_button_task"].input);
  Get<Tutorial>().TutorialShow("tutorial_collectibles");
  WaitForTip();
  EXPECT_EQ(Tip(), "str_tutorial_collectibles") << "none was refused in this story";
}

TEST_F(DeedsTest, ATaskComesUpAsACardAndStaysOnTheButton) {
  StartLater();
  app->zt_global.Played().common.task_current.clear();
  Start();
  PutAway();
  // Fails only when the button takes a press with no task behind it. A start that brings a task of
  // its own passes.
  EXPECT_FALSE(scene()["obj_int_button_task"].input && app->zt_global.Played().common.task_current.empty());
  GiveTask("task1_2");
  Run(1);
  EXPECT_EQ(Card(), "str_dialog_task_task1_2");
  GiveTask("task1_3");  // takes its place
  Run(2);
  EXPECT_EQ(Card(), "str_dialog_task_task1_3");
  // The card outlives a restart until it is put away; the press below ends that, and the restart
  // after it brings no card.
  Start();
  Run(2);
  EXPECT_EQ(Card(), "str_dialog_task_task1_3") << "nobody has put it away yet";
  Press("obj_int_dialog_task");
  Start();
  Run(2);
  EXPECT_EQ(Card(), "");

  Listen();
  Press("obj_int_button_task");
  EXPECT_EQ(Card(), "str_dialog_task_task1_3");
  // One press on the button makes both sounds, each exactly once; a second request for the card
  // would double them.
  for (const char* sound : {"current_task", "achievement_show"})
    EXPECT_EQ(std::ranges::count(heard.sounds, "sfx assets/audio/aud_" + std::string(sound)), 1) << sound;
  Press("obj_int_button_task");
  EXPECT_EQ(Card(), "");
  Press("obj_int_button_task");
  Press("gzz_agency_cardindex");
  EXPECT_EQ(Card(), "") << "whoever goes on has read it";
}

TEST_F(DeedsTest, ATaskThatIsDoneSaysSoAndMakesRoomForTheNextOrNone) {
  StartLater();
  // With "task1_3" the next task moves onto the button, with "" the button goes dead. In the
  // second round the card still names task1_2, because it shows the task that is reported as done
  // and not the current one.
  for (const std::string next : {"task1_3", ""}) {
    SCOPED_TRACE(next);
    Get<KeyTasks>().KeyTaskDone("task1_2", next);
    Run(1);
    EXPECT_EQ(Card(), "str_dialog_task_task1_2");
    EXPECT_EQ(scene()["txt_int_dialog_task_header"].text, "str_dialog_task_header_done_task");
    // Putting the card away is the step after which the next task is looked for on the button.
    Press("obj_int_dialog_task");
    EXPECT_EQ(app->zt_global.Played().common.task_current, next);
    EXPECT_EQ(scene()["obj_int_button_task"].input, !next.empty());
  }
}

// --- Achievements

TEST_F(DeedsTest, AnAchievementIsKeptThoughTheGameIsClosedAtOnce) {
  StartLater();
  // The medal is recorded by the call itself, and only its notice needs time. The restart comes
  // before the notice, which must therefore be shown afterwards.
  Get<Achievements>().PassingHoWin("ho_hoghost");
  Start();
  EXPECT_TRUE(Earned("not_hint_ho_0"));
  Run(1);
  EXPECT_EQ(Notice(), "str_achievements_name_not_hint_ho_0");
  Get<Achievements>().PassingHoWin("ho_hoghost");
  Get<Achievements>().PassingHoWin("zz_fireplace");
  EXPECT_FALSE(Earned("not_hint_ho_1")) << "each scene counts once";
  // The hint is kept in the record "win_howeapon", though the scene is reported as "ho_howeapon":
  // the beginning of the name is exchanged.
  Get<Progress>().RecordOf("win_howeapon").state["hint_clk"] = true;
  Get<Achievements>().PassingHoWin("ho_howeapon");
  EXPECT_FALSE(Earned("not_hint_ho_1")) << "a hint was used";
  // This win reaches the goal. Neither the repeated scene nor the one with a hint may have brought
  // it nearer.
  Get<Achievements>().PassingHoWin("ho_hodecoration");
  EXPECT_TRUE(Earned("not_hint_ho_1"));
}

TEST_F(DeedsTest, NoticesComeOneAfterAnother) {
  StartLater();
  // A puzzle solved after 20 seconds earns two medals at once, one for not skipping and one for
  // being quick, so two notices have to share the place.
  Get<Achievements>().PassingMgStart("ropes");
  Run(20);
  Get<Achievements>().PassingMgWin("ropes");
  Run(1);
  EXPECT_EQ(Notice(), "str_achievements_name_not_skip_mg_0");
  Run(4.6);
  EXPECT_EQ(Notice(), "str_achievements_name_mg_one_min");
  // The pointer stops the clock of the notice: it outlasts 10 seconds, is still there 1 second
  // after the pointer has left, and is gone 3 seconds later.
  app->platform.input().Move(MiddleOf("obj_int_achievements_button"));
  Run(10);
  EXPECT_NE(Notice(), "") << "while the pointer rests on it";
  app->platform.input().Move({10, 700});
  Run(1);
  EXPECT_NE(Notice(), "") << "no time has passed meanwhile";
  Run(3);
  EXPECT_EQ(Notice(), "");
}

TEST_F(DeedsTest, WhatEndsAChapterIsToldInTheNext) {
  StartLater();
  Get<Achievements>().PassingMgStart("ropes");
  Get<Achievements>().PassingMgWin("ropes");
  Run(1);
  ASSERT_EQ(Notice(), "str_achievements_name_not_skip_mg_0");
  // The first notice has been up for a second and the other has not come yet. The change of
  // chapter may lose neither, so both are told again from the first.
  Get<Levels>().LevelSwitch("level2");
  Run(1);
  // As in WaitForTip, but it looks for a notice and allows 30 rounds.
  for (int i = 0; i < 30 && Notice().empty(); ++i) {
    if (Get<Interface>().IsPlaceHidden()) Escape(0);
    Run(1);
  }
  EXPECT_EQ(Notice(), "str_achievements_name_not_skip_mg_0") << "the end of the chapter cut it short";
  Run(4.6);
  EXPECT_EQ(Notice(), "str_achievements_name_mg_one_min");
}

TEST_F(DeedsTest, ANoticeWaitsUntilTheTipAboutItHasBeenRead) {
  Start("level1", "get_letterknife");
  app->zt_global.Played().common.tutorial = {.wanted = TutorialRecord::everything};
  // The start of the puzzle is not reported, so no medal for quickness is earned. That is why a
  // single notice comes below and nothing follows it.
  Get<Achievements>().PassingMgWin("ropes");
  Run(10);
  ASSERT_EQ(Tip(), "str_tutorial_achievements");
  Answer("left");
  Run(1.5);
  EXPECT_EQ(Notice(), "str_achievements_name_not_skip_mg_0");
  Run(3);
  EXPECT_EQ(Notice(), "");
}

TEST_F(DeedsTest, OverAPuzzleComesOnlyItsOwnTip) {
  Start("level1", "win_cardindex");
  app->zt_global.Played().common.tutorial = {.wanted = TutorialRecord::everything};  // one on tasks is due
  Press("gzz_agency_cardindex");
  Run(4);
  EXPECT_EQ(Tip(), "str_tutorial_minigame");
}

TEST_F(DeedsTest, AMedalWaitsForWhoFollowsATip) {
  Start("level1", "get_decorativehandle");
  app->zt_global.Played().common.tutorial = {.wanted = TutorialRecord::everything};
  bool is_followed = true;
  // The second argument, the callback for the end, is left empty. The third is asked whether the
  // player is still doing what the page told him; while it says yes, even after the answer, no
  // other tip and no notice may come.
  Get<Tutorial>().TutorialShow("tutorial_page_1", {}, [&] { return is_followed; });
  Run(3);
  ASSERT_EQ(Tip(), "str_tutorial_page_1");
  Answer("left");
  Get<Achievements>().PassingMgWin("ropes");
  Run(10);
  // The two texts are joined, so the line fails if either one is on the screen.
  EXPECT_EQ(Tip() + Notice(), "");
  is_followed = false;
  Run(3);
  EXPECT_EQ(Tip(), "str_tutorial_achievements");
}

TEST_F(DeedsTest, TheTimeInASceneGoesOnWhenThePlayerComesBack) {
  // The two stays add up: 20 + 39 = 59 seconds is under a minute, 59 + 2 = 61 is not. 100 + 79 =
  // 179 still counts as a quick scene and 100 + 81 = 181 does not. 500 + 101 = 601 passes ten
  // minutes.
  for (const auto& [first, second, in_a_row, quick, slow] : {std::tuple{20.0, 39.0, 1, true, false},
                                                             {59.0, 2.0, 1, false, false},
                                                             {100.0, 79.0, 1, false, false},
                                                             {100.0, 81.0, 0, false, false},
                                                             {500.0, 101.0, 0, false, true}}) {
    StartLater();
    // Achievements and feats outlast a story, so each case has to clear them itself.
    app->zt_global.achievements.clear();
    app->zt_global.feats = {};
    Achievements& play = Get<Achievements>();
    play.PassingHoStart("ho_howeapon");
    Run(first);
    // Only this case leaves the scene properly, and then spends 500 seconds outside. If those
    // counted, the sum would be 561 and the scene would no longer be a quick one.
    if (first == 59) play.PassingHoStop("ho_howeapon");
    Run(first == 59 ? 500 : 0);
    Start();  // also when the game was closed in the scene
    // The object is fetched again after the restart, not used through the reference taken before
    // it.
    Get<Achievements>().PassingHoStart("ho_howeapon");
    Run(second);
    Get<Achievements>().PassingHoWin("ho_howeapon");
    EXPECT_EQ(app->zt_global.feats.quick_scenes, in_a_row) << first;
    EXPECT_EQ(Earned("ho_one_min"), quick) << first;
    EXPECT_EQ(Earned("ho_ten_min"), slow) << first;
    // The time spent is kept in this record. Left in place, it would be added to that of the next
    // case.
    Get<Progress>().RecordOf("win_howeapon").state = {};
  }
}

TEST_F(DeedsTest, TheTimeInACloseUpStandsStillInTheOptionsAndElsewhere) {
  Start("level1", "get_letterknife");
  Get<Achievements>().PassingHoStart("zz_desktop");
  // Measure comes first, so that the time up to this moment is in the record when the number is
  // read. The record is "win_desktop", though the close-up is reported as "zz_desktop".
  const auto time = [this] {
    Get<Achievements>().Measure();
    return Get<Progress>().RecordOf("win_desktop").Number("time_passing");
  };
  // Waits 2 seconds for whatever was opened to settle, then compares two readings 20 seconds
  // apart. Rounding takes away the small remainder from the single frames.
  const auto passed_with = [&](const Action& open) {
    open();
    Run(2);
    const double before = time();
    Run(20);
    const double after = time();
    Escape(2);
    return std::lround(after - before);
  };
  EXPECT_EQ(passed_with([this] { Press("obj_int_button_map_button"); }), 20);
  EXPECT_EQ(passed_with([this] { Press("obj_int_button_guide"); }), 20);
  EXPECT_EQ(passed_with([this] { Get<Windows>().DialogWindowShow("options"); }), 0);
  EXPECT_EQ(passed_with([this] { Get<Travel>().GotoRoom("rm_achievements", false); }), 0);
  // Opens nothing: the clock must run again after the two cases in which it stood still.
  EXPECT_EQ(passed_with([] {}), 20);
}

TEST_F(DeedsTest, QuickFindsAreThoseWithinSoManySeconds) {
  // The last three finds have to lie within 3 seconds. 1.0 + 1.9 = 2.9 is enough and 1.0 + 2.1 =
  // 3.1 is not. In the third case the early find does no harm, as the last three span only 2
  // seconds.
  for (const auto& [pauses, earned] : {std::pair{std::vector{40.0, 1.0, 1.9}, true},
                                       {{40.0, 1.0, 2.1}, false},
                                       {{0.0, 20.0, 1.0, 1.0}, true}}) {
    StartLater();
    app->zt_global.achievements.clear();
    Get<Achievements>().PassingHoCheck("zz_hood");  // nobody has begun to search there
    Get<Achievements>().PassingHoStart("zz_hood");
    for (const double pause : pauses) {
      Run(pause);
      Get<Achievements>().PassingHoCheck("zz_hood");
    }
    EXPECT_EQ(Earned("ho_three_obj_three"), earned) << pauses.back();
  }
}

TEST_F(DeedsTest, AllIsDoneWhenBothStoriesAndEveryAchievementAre) {
  StartLater();
  Achievements& play = Get<Achievements>();
  // The ids are put in directly, so this part is complete without playing for it. Taking a single
  // one out again is enough for the answer to be no.
  for (const std::string& id : Achievements::All()) app->zt_global.achievements.insert(id);
  EXPECT_EQ(app->zt_global.achievements.size(), 21u);
  EXPECT_FALSE(play.IsAllProgressDone("main_game"));
  EXPECT_TRUE(play.IsAllProgressDone("bonus_game"));
  app->zt_global.achievements.erase("ho_ten_min");
  EXPECT_FALSE(play.IsAllProgressDone());
}

// --- The collection

TEST_F(DeedsTest, APieceOfThePuzzleIsFoundOnceForAllGames) {
  const std::string piece = "spr_correspondence_collect2";
  StartLater();
  Press("gzz_agency_correspondence");
  Press(piece);
  // The piece is drawn twice, in the close-up and small in the room behind it. Both have to go.
  EXPECT_FALSE(scene().Exists(piece) || scene().Exists("spr_agency_correspondence_collect2"));
  Run(1);
  EXPECT_EQ(scene()["txt_int_button_collectibles2_digit_1"].text, "1");
  EXPECT_EQ(scene()["txt_int_button_collectibles2_all"].param[0], "23");
  EXPECT_FALSE(scene().Exists(piece + "_found")) << "it has flown to its notice";
  // A new game forgets the story but not the collection, so the piece counts as found from the
  // start and is not laid out again.
  Start("level1", "anew");
  PutAway();
  EXPECT_TRUE(Done("get_collect2_obj_1"));
  EXPECT_FALSE(scene().Exists("spr_agency_correspondence_collect2"));
  EXPECT_EQ(Collection::Pieces(app->zt_global), 1);
}

TEST_F(DeedsTest, WhatFliesToItsNoticeGoesWithThat) {
  StartLater();
  Press("gzz_agency_correspondence");
  PressAt(MiddleOf("spr_correspondence_collect2"));
  // After a tenth of a second the copy that flies to the notice is still on its way. Opening the
  // map sends the notice off, and the copy may not be left hanging in the scene.
  Run(0.1);
  EXPECT_TRUE(scene().Exists("spr_correspondence_collect2_found"));
  PressAt(MiddleOf("obj_int_button_map_button"));
  Run(0.3);
  EXPECT_FALSE(scene().Exists("spr_correspondence_collect2_found"));
}

TEST_F(DeedsTest, AZoneWaitsForItsPiece) {
  const std::string gate = "gzz_frontarea_gardenersbox";
  Start("level1", "use_electricdoorbell");
  ASSERT_TRUE(scene().Exists(gate));
  Press(gate);
  Press("spr_gardenersbox_collect2");
  // The piece was the last thing that kept this zone open. Taking it removes the way in and also
  // closes the close-up the player is standing in.
  EXPECT_FALSE(scene().Exists(gate));
  EXPECT_EQ(Get<Travel>().GetCurrentSubRoom(), "");
}

TEST_F(DeedsTest, TheLastPieceAndTheLastThingAreAchievements) {
  StartLater();
  // Pieces 2 to 23 are 22 of the 23, put in directly, so nothing is checked until Check is called.
  for (int number = 2; number <= 23; ++number)
    app->zt_global.collection.insert(Collection::PieceEvent(number));
  // A number that belongs to no piece. It makes 23 entries in all, and counting entries alone
  // would give the medal too early.
  app->zt_global.collection.insert("get_collect2_obj_99");
  Get<Achievements>().Check();
  EXPECT_FALSE(Earned("get_collect2_2"));
  // Find checks the achievements by itself, so no call of Check is needed after it.
  Get<Finds>().Find("get_collect2_obj_1", "");
  EXPECT_TRUE(Earned("get_collect2_2"));
  // Eleven of the twelve things, four groups of three without 4_3. That one is found last, under
  // its event name written out in full.
  for (const char* id : {"1_1", "1_2", "1_3", "2_1", "2_2", "2_3", "3_1", "3_2", "3_3", "4_1", "4_2"})
    Get<Finds>().Find(Collection::ThingEvent(id), "");
  EXPECT_FALSE(Earned("get_collect_2"));
  Get<Finds>().Find("get_collect_item_4_3", "");
  EXPECT_TRUE(Earned("get_collect_2"));
}

TEST_F(DeedsTest, TheStandardEditionHasNoneOfIt) {
  // Must come before the start. The close-up then has no piece in it, and a win that earns a medal
  // in the other edition earns none here.
  config.clear();
  StartLater();
  Press("gzz_agency_correspondence");
  EXPECT_FALSE(scene().Exists("spr_correspondence_collect2"));
  Get<Achievements>().PassingHoWin("ho_hoghost");
  EXPECT_TRUE(app->zt_global.achievements.empty());
}
