// A quick hand: whatever is solved by presses is played to its end with four of them a second, and left
// half-way. None may get lost while something still moves.
#include <sstream>

#include "rules/tutorial.h"
#include "story_test.h"

// Plays puzzles and short scenes at a hurried player's pace and checks that every press gets the
// answer it was meant to have. A row of the puzzles table names a level, an event to begin at, a
// place and a string of presses; Solve splits that string, Play turns each piece into a press or a
// pause, and the event must be done at the end. The row is played once with single and once with
// double presses. The other tests stand alone: each starts a level at some event, lets fractions
// of a second pass between inputs, and looks at what is open, carried or chosen.
struct PressedPuzzle {
  std::string level, event, place;
  // Only the first % is replaced, and one must be there: without it find gives npos and replace
  // throws. With "spr_cardindex_button%" the press "2" becomes "spr_cardindex_button2"; where the
  // spot is "%" alone, the press is the whole name.
  std::string spot;     // what is pressed, with a % for what the presses tell
  std::string presses;  // |: the game is left and taken up again, _: something else is shown first
};

class QuickHandTest : public StoryTest, public testing::WithParamInterface<PressedPuzzle> {
 protected:
  // Takes one piece of the string. The two signs only wait, start anew if need be, and return to
  // the place; anything else is pressed, and time passes before the next.
  void Play(const std::string& press) {
    if (press == "|" || press == "_") {
      // What the last presses set going must come to rest first, or leaving would cut it short.
      WaitUntilFree();
      // No event is given here, unlike in Solve, so the level goes on from where it stood instead
      // of beginning at the puzzle again.
      if (press == "|") Start(GetParam().level);
      if (Get<Rooms>().GetCurrent() != GetParam().place) GoTo(GetParam().place);
      return;
    }
    std::string spot = GetParam().spot;
    spot.replace(spot.find('%'), 1, press);
    // The hand knows the places: what moves is pressed where it will lie.
    const Point at = spots_.try_emplace(spot, MiddleOf(spot)).first->second;
    PressAt(at);
    // Something that also answers the mouse wheel gets a single press even in the double run.
    if (presses_twice_ && !scene()[spot].event_mwheel) {  // each press turns it
      Run(0.12);
      PressAt(at);
    }
    // A quarter of a second makes the four presses a second. In the double run 0.12 s come on top,
    // so a pair takes 0.37 s.
    Run(0.25);
  }

  // Begins right at the puzzle's event, plays all presses without waiting for their effects, and
  // only then gives the puzzle time to finish.
  void Solve() {
    const PressedPuzzle& puzzle = GetParam();
    Start(puzzle.level, puzzle.event);
    // The leading _ makes Play go to the puzzle's place before the first real press, so no row has
    // to begin with it.
    std::istringstream presses("_ " + puzzle.presses);
    // Pieces are split at blanks, so the signs need a blank on both sides. With single presses the
    // event must still be open before each piece, which means that a row may hold no press too
    // many.
    for (std::string press; presses >> press;) {
      // Where each press turns a piece, half as many will do.
      EXPECT_TRUE(presses_twice_ || !Done(puzzle.event)) << "before " << press;
      Play(press);
    }
    // Up to 30 s in steps of one, left as soon as the event is done. Presses that were queued and
    // closing animations have that long to end.
    for (int waited = 0; waited < 30 && !Done(puzzle.event); ++waited) Run(1);
    EXPECT_TRUE(Done(puzzle.event));
  }

  // Must be set before Solve, which reads it both for the pressing and for what it expects on the
  // way.
  bool presses_twice_ = false;

 private:
  // Where each spot lay when it was first pressed. MiddleOf is asked again at each press, but
  // try_emplace keeps the first answer, so a piece still on its way doesn't draw the hand after
  // it.
  std::map<std::string, Point> spots_;
};

TEST_P(QuickHandTest, SolvesThePuzzle) { Solve(); }

TEST_P(QuickHandTest, SolvesItWithDoublePresses) {
  presses_twice_ = true;
  Solve();
}

TEST_F(StoryTest, HalvesAreFoundByDoublePresses) {
  Start("levelext", "win_homuseum");
  GoTo("ho_homuseum");
  const std::string first = "spr_homuseum_obj1_1", second = "spr_homuseum_obj1_2";
  for (const std::string& half : {first, second}) {
    // Taken once per half, so that the second press falls on the same point even if the first has
    // set the half moving.
    const Point at = MiddleOf(half);
    PressAt(at);
    Run(0.12);
    PressAt(at);
    Run(1.5);
  }
  EXPECT_FALSE(scene()[first].input || scene()[second].input);
}

// Whoever looks where the stones lie must see that, and not how they lay two presses before.
TEST_F(StoryTest, AChipThatIsPressedTwiceIsChosen) {
  Start("level3", "win_mgwings");
  GoTo("mg_mgwings");
  // The middle is looked up anew at each call, so the press follows the chip. The answer is
  // whether the button can be pressed once the given time has passed.
  const auto press = [this](double seconds) {
    PressAt(MiddleOf("spr_mgwings_item1"));
    Run(seconds);
    return scene()["spr_mgwings_button"].input;  // it turns the chosen one
  };
  EXPECT_TRUE(press(0.12));
  // This press comes 0.12 s after the first and counts as part of it, so the chip stays chosen.
  // The next comes a full second later and is a press of its own.
  EXPECT_TRUE(press(1));
  EXPECT_FALSE(press(1)) << "which lets it go";
}

TEST_F(StoryTest, AThingThatIsPressedWhileItOpensStaysOpen) {
  // Early, midway and late in the opening; the level starts afresh each time so that no round
  // leans on the one before.
  for (const double later : {0.2, 0.5, 0.8}) {
    Start("level1", "use_letterknife");
    Drag("inv_letterknife", "inv_ipfolder");
    Run(later);
    PressAt(MiddleOf("inv_ipfolder"));
    WaitUntilFree();
    EXPECT_EQ(Get<CompositeItems>().GetCurrentInv(), "deploy_inv_ipfolder") << later;
  }
}

TEST_F(StoryTest, WhoLeavesTheGameWithAFinishedThingStillOpenHasIt) {
  Start("level3", "get_portablejigsaw");
  Run(3);
  EXPECT_TRUE(Carries("portablejigsaw"));
  EXPECT_FALSE(Carries("iplestojigsaw"));
}

TEST_F(StoryTest, AThingThatIsOpenedRightAfterTheStartStaysInSight) {
  Start();
  app->Start("level3", "get_portablejigsaw");  // and no time has passed there
  Run(0.5);
  Press("inv_iplestojigsaw");
  Run(1);
  const std::string view = "deploy_inv_iplestojigsaw";
  // An assertion, since comparing positions below says nothing unless the view is open.
  ASSERT_EQ(Get<CompositeItems>().GetCurrentInv(), view);
  EXPECT_EQ(scene().FieldPosition(view), scene().FieldPosition("spr_int_deploy_inv_back"));
  CloseItem();
  EXPECT_TRUE(Carries("portablejigsaw"));
}

TEST_F(StoryTest, AnOpenThingIsShutByAPressThatSlips) {
  Start("level1", "use_letterknife");
  const Point folder = MiddleOf("inv_ipfolder");
  // The same slipping press is made twice: the first opens the folder, the second shuts it, and
  // the empty name stands for nothing open.
  for (const char* open : {"deploy_inv_ipfolder", ""}) {
    app->platform.input().Press(folder);
    Run(0.1);
    // Let go 12 units to the side of where it was pressed, which must still count as a press and
    // not as a drag.
    app->platform.input().Release({folder.x + 12, folder.y});
    Run(2);
    EXPECT_EQ(Get<CompositeItems>().GetCurrentInv(), open);
  }
}

TEST_F(StoryTest, ATileIsTurnedByAPressThatSlips) {
  Start("level1", "win_mgstar");
  GoTo("mg_mgstar");
  const std::string tile = "spr_mgstar_item1_1_1", hollow = "obj_mgstar_use_item1_1_1";
  Drag(tile, "obj_mgstar_rotate");  // it lies on its side
  const Point at = MiddleOf(tile);
  app->platform.input().Press(at);
  Run(0.1);
  app->platform.input().Release({at.x + 12, at.y});
  Run(1);
  Drag(tile, hollow);
  // The hollow becomes the parent only if the tile was taken in, which tells that the slipping
  // press had turned it upright.
  EXPECT_EQ(scene().Parent(tile), hollow);
}

TEST_F(StoryTest, AQuickHandPressesWhatItSees) {
  Start("level1", "win_mggripsack");
  // Some stones come up again, such as 15 and 2, and are then pressed where the earlier turns have
  // left them. Each must have begun to move within 0.15 s, even if the last turn is barely over.
  for (int stone : {15, 1, 2, 18, 19, 10, 15, 2, 14, 18}) {
    const std::string gem = "spr_mggripsack_gem" + std::to_string(stone);
    const Point before = MiddleOf(gem);
    PressAt(before);
    Run(0.15);
    EXPECT_NE(MiddleOf(gem), before) << stone;
  }
}

TEST_F(StoryTest, TheWayOutDoesNotWaitForLatePresses) {
  Start("level2", "win_sideboard");
  GoTo("zz_sideboard");
  // Places 11 and 10 in turn, 0.05 s apart: sixteen presses in 0.8 s, far more than can be played
  // out in that time. The way out must not wait behind them.
  for (int press = 0; press < 16; ++press) {
    PressAt(MiddleOf("obj_sideboard_mmg_place" + std::to_string(press % 2 ? 10 : 11)));
    Run(0.05);
  }
  Press("obj_int_frame_subroom_button_zz_sideboard");
  Run(1);
  EXPECT_FALSE(Get<Travel>().IsInSubRoom());
}

TEST_F(StoryTest, WhatIsPressedWhileACloseUpClosesOpensRightAfter) {
  Start("level1", "get_cipher");
  const Point other{980, 375};  // the card index
  // Both first presses lie outside the close-up and shut it. In the first round the second press
  // hits the same point 0.3 s later and is taken as its double, so nothing opens; in the second it
  // hits another point and opens the card index.
  for (const auto& [first, then] : {std::pair{other, ""}, std::pair{Point{-60, 500}, "zz_cardindex"}}) {
    GoTo("zz_desktop");
    PressAt(first);
    Run(0.3);
    PressAt(other);
    Run(1.5);
    EXPECT_EQ(Get<Travel>().GetCurrentSubRoom(), then) << "a double press is one";
  }
}

TEST_F(StoryTest, WhoPressesTheCrossOfACloseUpThatHasJustShutMeansThat) {
  for (const auto& [waited, opened] :
       {std::pair{1.2, ""}, std::pair{1.7, ""}, std::pair{2.3, "zz_cardindex"}}) {
    Start("level1", "get_cipher");
    GoTo("zz_correspondence");
    const std::string cross = "obj_int_frame_subroom_button_zz_correspondence",
                      beneath = "gzz_agency_cardindex";
    // Both are read while the close-up is open. The cross's position is converted into the
    // coordinates of the other object's parent, so that the object can be laid exactly beneath it.
    const Point at = MiddleOf(cross), place = scene().PositionIn(cross, scene().Parent(beneath));
    scene()[beneath].pos_x = place.x;
    scene()[beneath].pos_y = place.y;
    Get<Travel>().ShutSubRoom();
    // At 1.2 s and 1.7 s the press is still meant for the vanished cross and opens nothing; at 2.3
    // s it goes to what lies beneath.
    Run(waited);
    PressAt(at);
    Run(1);
    EXPECT_EQ(Get<Travel>().GetCurrentSubRoom(), opened) << waited;
  }
}

TEST_F(StoryTest, WhoGoesOnFromACloseUpThatHasJustShutMeansWhatHeFinds) {
  Start("level2", "win_mgchemistry");
  Get<Travel>().GotoRoom("rm_storeroom");
  WaitUntilFree();
  Get<Travel>().GotoSubRoom("zz_reagentsdesk");
  Run(1);
  const Point cross = MiddleOf("obj_int_frame_subroom_button_zz_reagentsdesk");
  Get<Travel>().ShutSubRoom();
  Run(0.6);
  // By the check 1.6 s have passed since the close-up shut, a time at which the cross would still
  // hold the press in the same room. Going to another room must end that.
  Get<Travel>().GotoRoom("mg_mgchemistry");
  Run(1);
  EXPECT_EQ(app->platform.input().ReachedAt(cross), "obj_mgchemistry_button9");
}

TEST_F(StoryTest, ALateCloseUpGrowsOutOfWhereItWasPressed) {
  Start("level1", "get_cipher");
  GoTo("zz_desktop");
  PressAt({-60, 500});
  Run(0.3);
  const Point index{980, 375};
  PressAt(index);
  // The pointer leaves before the close-up opens. Had it grown from the pointer, its x would start
  // near 200, some 780 from the point pressed, and not within 100.
  app->platform.input().Move({200, 100});
  Run(0.25);
  EXPECT_EQ(Get<Travel>().GetCurrentSubRoom(), "zz_cardindex");
  EXPECT_LT(std::abs(scene().FieldPosition("zz_cardindex").x - index.x), 100);
}

TEST_F(StoryTest, ASlowDoublePressIsOne) {
  Start("level1", "get_cipher");
  for (const auto& [button, opened] :
       {std::pair{"obj_int_button_map_button", "int_map"},
        std::pair{"obj_int_button_task", "int_dialog_task"}, std::pair{"inv_ipfolder", "int_deploy_inv"}}) {
    const Point at = MiddleOf(button);
    // Two presses 0.4 s apart are one: the first pair opens the window and must not shut it at
    // once, the second pair shuts it.
    for (const std::string shown : {opened, ""}) {
      PressAt(at);
      Run(0.4);
      PressAt(at);
      Run(1);
      EXPECT_EQ(Get<Interface>().GetIntShown(), shown) << button;
    }
  }
  Start("level1", "win_mgshell");
  for (const int segment : {2, 9, 2, 3}) {  // beside each other, and not
    const Point at = MiddleOf("spr_mgshell_earth_" + std::to_string(segment));
    // Each segment gets a pair 0.4 s apart and then 2 s of rest, so the second press of a pair
    // must not choose it again.
    for (const double waited : {0.4, 2.0}) {
      PressAt(at);
      Run(waited);
    }
  }
  EXPECT_EQ(scene()["spr_mgshell_frame_click1"].alp, 0) << "what has just changed places isn't chosen";
}

TEST_F(StoryTest, WhatHasMovedIntoTheSlotOfAnItemTakesThat) {
  Start("levelext", "use_faxcylinder");
  Get<Travel>().GotoRoom("rm_houseboat");
  WaitUntilFree();
  GoTo("zz_faxrack");
  Input& input = app->platform.input();
  // Moves off the item without letting go, so it stays in the hand until drop releases it.
  const auto take = [&](const std::string& item) {
    input.Press(MiddleOf(item));
    input.Move({512, 300});
  };
  const auto drop = [&](const std::string& onto) {
    input.Move(MiddleOf(onto));
    Run(0.4);
    input.Release(MiddleOf(onto));
  };
  take("inv_faxcylinder");
  drop("obj_faxrack_use_faxcylinder");
  // No time has passed since the release in drop, so the rope is grabbed from a bar that is only
  // starting to move.
  take("inv_rope");  // while the bar moves up
  Run(4);
  drop("inv_iphooknozzle");
  Run(2);
  EXPECT_EQ(Get<CompositeItems>().GetCurrentInv(), "deploy_inv_iphooknozzle");
}

TEST_F(StoryTest, WhatAWindowTakesOutOfTheHandIsNotUsed) {
  Start("level1", "use_diamondring");
  Input& input = app->platform.input();
  input.Press(MiddleOf("inv_diamondring"));
  input.Move(MiddleOf("obj_rizidursoffice_use_diamondring"));
  Run(0.4);
  // The item is held over the very place where it could be used and is never released by the test;
  // opening the window must put it back.
  Escape();
  EXPECT_EQ(Get<Interface>().GetIntShown(), "int_window");
  EXPECT_TRUE(Carries("diamondring"));
}

TEST_F(StoryTest, APuzzleInPlaceOfTheBarLeavesNothingOfItInTheHand) {
  Start("level2", "use_flowerkeysbunch");
  GoTo("zz_plantsshelf");
  Drag("inv_flowerkeysbunch", "obj_plantsshelf_use_flowerkeysbunch");
  app->platform.input().Press(MiddleOf("inv_lime"));
  // Makes sure that the hand was full, or the empty hand below would prove nothing.
  EXPECT_EQ(app->platform.input().Dragged(), "inv_lime");
  Run(5);
  EXPECT_EQ(app->platform.input().Dragged(), "");
  EXPECT_TRUE(Carries("lime"));
}

TEST_F(StoryTest, WhoPressesWhatAPuzzleReplacesStaysInItsCloseUp) {
  Start("level1", "win_cardindex");
  const Point beside{40, 300};
  // The points are worked out before the loop, while the bar and its buttons are still in sight.
  // Only the press beside the close-up may leave it.
  for (const Point at : {MiddleOf("inv_ipfolder"), MiddleOf("obj_int_button_hint_button"), beside}) {
    PressAt(MiddleOf("gzz_agency_cardindex"));
    Run(at == beside ? 1.1 : 0.65);
    PressAt(at);
    Run(1);
    EXPECT_EQ(Get<Travel>().IsInSubRoom(), at != beside) << at.x;
    GoTo("");
  }
}

TEST_F(StoryTest, TheNextPieceCanBeDraggedWhileTheLastIsStillAtWork) {
  Start("level2", "win_mgmedicinebox");
  Press("spr_mgmedicinebox_paper_1_chose");
  Input& input = app->platform.input();
  for (const std::string thing : {"base", "yellowFlower", "yellowFlowerCut"}) {
    // Free for the first thing only: the other two are picked up 0.3 s after the one before, while
    // its work still keeps the lock.
    EXPECT_EQ(Get<int_lock>().IsLocked(), thing != "base");
    const Point place = MiddleOf("obj_mgmedicinebox_use_" + thing);
    input.Press(MiddleOf("spr_mgmedicinebox_" + thing));
    input.Move(place);
    Run(0.2);
    input.Release(place);
    Run(0.1);
  }
  Run(2);
  EXPECT_EQ(scene()["spr_mgmedicinebox_bottle"].alp, 1);
}

TEST_F(StoryTest, AChipTurnsOnlyUnderAHandThatRests) {
  Start("level3", "win_mgwings");
  if (Get<Rooms>().GetCurrent() != "mg_mgwings") GoTo("mg_mgwings");
  Input& input = app->platform.input();
  // Presses, moves by the given distance, holds for 1.7 s and tells whether the chip's angle has
  // changed after letting go.
  const auto hold = [&](const std::string& chip, double moved) {
    const Point at = MiddleOf(chip);
    const double before = scene()[chip].ang;
    input.Press(at);
    input.Move({at.x + moved, at.y});
    Run(1.7);
    input.Release({at.x + moved, at.y});
    Run(0.5);
    return scene()[chip].ang != before;
  };
  const std::string one = "spr_mgwings_item2", other = "spr_mgwings_item3";
  const Point place = MiddleOf(one);
  EXPECT_FALSE(hold(one, 20)) << "it was to be dragged";
  // The hand rests here too, but another chip was pressed before, so the hold swaps the two
  // instead of turning this one.
  EXPECT_FALSE(hold(other, 0)) << "it was to change places";
  EXPECT_EQ(MiddleOf(other), place);
  EXPECT_TRUE(hold(one, 0));
}

// The room would flash up before it.
TEST_F(StoryTest, ARoomThatOpensWithAFilmStaysDarkUntilThen) {
  for (const std::string own : {"frontarea", "pier"}) {
    const std::string name = "rm_" + own;
    own == "pier" ? Start("level3", "opn_pier rm_docks") : Start("level1", "opn_frontarea rm_agency");
    Get<Travel>().GotoRoom(name);
    // At most 5 s in steps of 0.05 s. At each step, if the room is already the current one, it
    // must be black and the bar unseen.
    for (int i = 0; i < 100 && Get<Interface>().GetIntShown() != "int_dialog_video"; ++i) {
      Run(0.05);
      EXPECT_TRUE(Get<Rooms>().GetCurrent() != name || scene()[name].color_r == 0) << name;
      EXPECT_TRUE(Get<Rooms>().GetCurrent() != name || scene()["int_inventory"].alp == 0) << name;
    }
    EXPECT_EQ(Get<Interface>().GetIntShown(), "int_dialog_video") << name;
  }
}

TEST_F(StoryTest, APressBesideANoteIsMeantForWhatLiesThere) {
  Start("level1", "use_glasscutter");
  WaitUntilFree();
  for (const auto& [spot, opened] : {std::pair{"txt_int_cluepopup_frontarea_cart_3", ""},  // over the car
                                     std::pair{"gzz_frontarea_topiary", "zz_topiary"}}) {
    Press("spr_frontarea_cart_popup_light");
    Run(1);
    PressAt(MiddleOf(spot));
    Run(2);
    EXPECT_EQ(Get<Travel>().GetCurrentSubRoom(), opened) << spot;
  }

  Start("level3", "see_clue_handprint");
  GoTo("zz_closet");
  Press("spr_closet_handprint_popup_light");
  Run(1);
  PressAt(scene().FieldPosition("spr_closet_fishfigurine14"));
  EXPECT_TRUE(Done("get_fishfigurine14")) << "the fish looks out from under the note";
  Run(2);
  EXPECT_TRUE(Done("see_clue_handprint"));

  // Escapes from whatever else is shown until the task card comes, then lets 0.8 s pass so that it
  // stands there.
  const auto wait_for_card = [this] {
    while (Get<Interface>().GetIntShown() != "int_dialog_task") {
      if (!Get<Interface>().GetIntShown().empty()) Escape(0);
      Run(0.1);
    }
    Run(0.8);
  };
  GameTest::Start("level1", "dlg_rizidur2");
  wait_for_card();
  Press("obj_int_dialog_task");
  EXPECT_EQ(Get<Interface>().GetIntShown(), "int_dialog_task") << "nobody could have read it yet";
  Press("obj_int_dialog_task");
  EXPECT_EQ(Get<Interface>().GetIntShown(), "");

  Start("level1", "see_breaking");
  Press("gzz_agency_cardindex");
  wait_for_card();
  Run(1);
  Drag("inv_cipher", "obj_cardindex_use_cipher");
  Run(4);
  EXPECT_TRUE(Done("use_cipher")) << "what is dragged from beside a card is used";

  Start("level1", "use_monograms");
  GoTo("zz_desktop");
  Press("spr_desktop_photo");
  // The note must be open, or the drag below wouldn't start from beside it.
  ASSERT_FALSE(Get<Notes>().NoteIsClose());
  Drag("inv_monograms", "obj_desktop_use_monograms");
  Run(4);
  EXPECT_TRUE(Done("use_monograms")) << "... and from beside a photograph";
}

TEST_F(StoryTest, ATipIsAnsweredFromHalfASecondAfterItStandsThere) {
  config["tutorial"] = "true";
  // Pressed 0.4 s after the tip is fully visible it stays, at 0.6 s it goes.
  for (const auto& [waited, left] : {std::pair{0.4, "int_tutorial"}, std::pair{0.6, ""}}) {
    Start("level1", "use_glasscutter");
    app->zt_global.Played().common.tutorial = {.wanted = TutorialRecord::everything};
    Get<Tutorial>().TutorialShow("tutorial_ho2");
    while (scene()["int_tutorial"].alp < 1) Run(step_time);
    Run(waited);
    PressAt(MiddleOf("obj_int_tutorial_buttons_left"));
    EXPECT_EQ(Get<Interface>().GetIntShown(), left) << waited;
  }
}

TEST_F(StoryTest, WhoPressesARemarkTwiceStaysWhereHeIs) {
  Start("level1", "use_boards");
  GoTo("zz_corridordoor");
  PressAt(MiddleOf("obj_corridordoor_use_star44"));
  // The presses fall 0.5, 1, 1.1 and 1.2 s after the remark was called up. None may reach the
  // close-up beneath and shut it.
  for (double waited : {0.5, 0.5, 0.1, 0.1}) {  // it still comes, is there, and goes
    Run(waited);
    PressAt({500, 20});
  }
  Run(1);
  EXPECT_EQ(Get<Travel>().GetCurrentSubRoom(), "zz_corridordoor");
  EXPECT_LT(scene().FieldPosition("txt_int_blackbartext").y, -60) << "it was put away";
}

// The order within a row matters, as each press builds on the ones before. "1 | 2 5" presses
// button 1, leaves and takes up the game, then presses 2 and 5. A changed row must still solve the
// puzzle with its last press, and not sooner.
const PressedPuzzle puzzles[] = {
    {"level1", "win_cardindex1", "zz_cardindex", "spr_cardindex_button%", "1 | 2 5"},
    {"level1", "win_mggripsack", "mg_mggripsack", "obj_mggripsack_point%",
     "1 14 12 19 10 18 15 14 9 12 | 11 17 3 2 15 18 9 12 7 8"},
    {"level1", "win_mgshell", "mg_mgshell", "spr_mgshell_earth_%",
     "2 7 3 5 4 8 3 2 6 9 3 4 | 3 6 3 11 10 12 10 14 13 16 10 15 10 13"},
    {"level2", "win_plantsshelf", "zz_plantsshelf", "spr_plantsshelf_mmg_item%", "5 10 6 3 | 7 2 8 11"},
    {"level2", "win_mgchemistry", "mg_mgchemistry", "obj_mgchemistry_button%", "9 7 | 4 5"},
    {"level2", "win_clock", "zz_clock", "obj_clock_arrow%_input",
     "1 1 1 1 1 1 1 1 1 1 1 1 1 1 1 1 1 1 1 1 | 2 2 2 2"},
    {"level2", "win_mgorder", "mg_mgorder", "obj_mgorder_place%",
     "2 1 5 2 6 3 8 6 1 1 2 2 2 3 3 3 3 3 3 3 3 3 3 3 | 4 4 4 4 4 4 4 6 6 6 6 6 6 6 6 6 "
     "7 7 7 7 7 7 7 7 7 7 8 8 8 8 8 8 8 8 8 8 8"},
    {"level2", "win_sideboard", "zz_sideboard", "obj_sideboard_mmg_place%",
     "11 10 14 15 11 12 8 7 6 5 9 10 11 7 6 5 9 10 14 15 11 7 3 2 1 5 6 7 3 2 6 10 14 15 16 12 8 4 | "
     "3 2 6 7 8 12 11 10 6 7 11 15 14 10 6 7 11 12 16"},
    {"level3", "win_mgotherside", "mg_mgotherside", "spr_mgotherside_item_%",
     "6 1 15 2 7 3 8 4 5 14 16 14 5 1 13 3 11 4 11 9 11 14 | 11 10 11 1 11 4 11 10 11 12 11 9 11 3 11 2 11 "
     "12 11 3"},
    {"level3", "win_berth", "zz_berth", "obj_berth_mmg_cell%", "3_5 4_7 | 2_7"},
    {"level3", "win_password", "zz_memorabilia", "spr_memorabilia_button%", "1 4 2 | 6"},
    {"level3", "win_mgskirmish", "mg_mgskirmish", "obj_mgskirmish_button%",
     "3 4 5 2 1 6 _ 4 8 5 1 3 7 _ 8 6 4 2 | 3 5 7 _ 5 7 3 4 8 2 6 _ 1 5 4 6 3 7 2 8 _ 2 5 8 7 3 4 1 6"},
    {"levelext", "win_bookshelf", "zz_bookshelf", "obj_bookshelf_click_%", "red green | wine yellow blue"},
    {"levelext", "win_chestcode4", "zz_chest4", "obj_chestcode_mmg_wheel%",
     "1 1 1 2 2 2 2 | 2 2 2 2 2 4 4 4 4 4 4 4 4"},
    {"levelext", "win_mgchess", "mg_mgchess", "spr_mgchess_%",
     "whiteknight1 step_2_3 step_1_1 step_3_2 _ whiteknight2 step_2_2 | step_2_2 step_3_4 step_1_3 "
     "step_3_2"},
    {"levelext", "win_mgfight", "mg_mgfight", "%",
     "obj_mgfight_rotate obj_mgfight_rotate spr_mgfight_game_1_point_1_rotate "
     "spr_mgfight_game_1_point_2_rotate "
     "spr_mgfight_game_1_point_3_rotate _ spr_mgfight_game_2_point_3_rotate obj_mgfight_rotate "
     "obj_mgfight_rotate | spr_mgfight_game_2_point_2_rotate obj_mgfight_rotate "
     "spr_mgfight_game_2_point_1_rotate spr_mgfight_game_2_point_4_rotate _ obj_mgfight_rotate "
     "spr_mgfight_game_3_point_2_rotate spr_mgfight_game_3_point_4_rotate spr_mgfight_game_3_point_6_rotate "
     "obj_mgfight_rotate obj_mgfight_rotate obj_mgfight_rotate obj_mgfight_rotate "
     "spr_mgfight_game_3_point_1_rotate spr_mgfight_game_3_point_3_rotate spr_mgfight_game_3_point_5_rotate"},
};

// The event becomes the test's name, so it must be unique in the table and hold only letters,
// digits and underscores.
INSTANTIATE_TEST_SUITE_P(Puzzles, QuickHandTest, testing::ValuesIn(puzzles),
                         [](const auto& puzzle) { return puzzle.param.event; });
