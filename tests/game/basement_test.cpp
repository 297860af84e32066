// Behind the secret room: books that hide a shelf, a lock with four wheels, a torn page, and a board of
// chips.
#include "board_test.h"
#include "content/code_board.h"
#include "levels/levelext/mg_mgtraining/training_board.h"
#include "levels/levelext/rm_basement/chest_lock_board.h"
#include "levels/levelext/rm_basement/torn_page_board.h"
#include "story_test.h"

// Plays the puzzles around the basement by hand and tests their boards apart from the game. The
// helpers turn numbers into the names of pieces and of the places they belong to, counted from 1.
// Several tests call Start a second time without an event, which goes on from what was saved, so
// they also show what a puzzle keeps when it is left halfway.
class BasementTest : public StoryTest {
 protected:
  static std::string Chip(int chip) { return "spr_mgtraining_item" + std::to_string(chip); }
  static std::string Slot(int slot) { return "obj_mgtraining_use_item" + std::to_string(slot); }
  static std::string Piece(int piece) { return "spr_mmgoldnewspapers_obj" + std::to_string(piece); }
  static std::string PlaceOf(int piece) { return "obj_mmgoldnewspapers_targ" + std::to_string(piece); }
};

TEST_F(BasementTest, ItsPuzzlesCanBeLeftSkippedAndBegunAnew) {
  // Too few wheels, too many, a digit above 9, one below 0, and no list at all.
  ExpectItCanBeLeftSkippedAndBegunAnew<ChestLockBoard>(
      "value", {{5, 6, 7}, {5, 6, 7, 2, 0}, {5, 6, 7, 10}, {-1, 6, 7, 2}, "x"});
  // A piece posted twice, numbers on either side of 1 to 10, a list longer than there are pieces,
  // and no list.
  ExpectItCanBeLeftSkippedAndBegunAnew<TornPageBoard>(
      "posted", {{1, 1}, {0}, {11}, {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 1}, "x"});
  // The damaged lists are copies of a good one with a single entry changed, so a refusal can only
  // come from that entry.
  const json slots = Saved(TrainingBoard())["value"], turned = Saved(TrainingBoard())["ang"];
  json twice = slots, far = slots, upside_down = turned, unturned = turned;
  // Slot 10 is taken from the start, so this puts two chips into it.
  twice[0] = 10;
  // One past the last slot, which is 19.
  far[0] = 20;
  upside_down[3] = 7;
  unturned[3] = 0;
  ExpectItCanBeLeftSkippedAndBegunAnew<TrainingBoard>("value", {twice, far, {1, 2}, "x"});
  ExpectItCanBeLeftSkippedAndBegunAnew<TrainingBoard>("ang", {upside_down, unturned, {1, 2}, "x"});
  // This board has no fixed code of its own, so it is handed over ready made instead of being
  // built by default.
  ExpectItCanBeLeftSkippedAndBegunAnew(
      "value", {{1, 1}, {6}, {1, 2, 3, 4, 5, 1}, "x"},
      CodeBoard({.signs = 5, .code = {1, 2, 3, 4, 5}, .in_any_order = true}));
}

TEST_F(BasementTest, TheBooksArePulledInAnyOrder) {
  const std::string book = "obj_bookshelf_click_";
  Start("levelext", "win_bookshelf");
  GoTo("zz_bookshelf");
  for (const char* colour : {"yellow", "green", "red"}) Press(book + colour);
  // Begins again from the save: the three books pulled so far must still be out, and two more are
  // enough.
  Start("levelext");
  GoTo("zz_bookshelf");
  EXPECT_FALSE(scene()[book + "red"].input) << "it is out still";
  Press(book + "red");
  EXPECT_EQ(scene()["txt_int_blackbartext"].text, "") << "it isn't painted like those beside it";
  for (const char* colour : {"wine", "blue"}) Press(book + colour);
  WaitUntilFree();
  EXPECT_TRUE(Done("win_bookshelf"));
}

TEST_F(BasementTest, AWheelOfTheChestGoesOnWhileItIsHeldAndTheMouseTurnsItBothWays) {
  Start("levelext", "win_chestcode4");
  GoTo("zz_chest4");
  Input& input = app->platform.input();
  const auto digits = [this] { return Get<Progress>().RecordOf("win_chestcode4").state["value"]; };
  // The place is kept because the pointer stays there: the mouse wheel below names no target and
  // turns what lies under the pointer.
  const Point wheel = MiddleOf("obj_chestcode_mmg_wheel1");  // it shows a two
  input.Press(wheel);
  Run(1.2);
  input.Release(wheel);
  // Lets the wheel come to rest. Held for 1.2 seconds it goes from 2 to 6, four digits on.
  Run(1);
  EXPECT_EQ(digits()[0], 6);
  input.Wheel(-1);
  Run(1);
  EXPECT_EQ(digits()[0], 5);
}

TEST_F(BasementTest, TheWheelsOfTheChestRollOnFromWhereTheyStand) {
  Start("levelext", "win_chestcode4");
  GoTo("zz_chest4");
  const auto height = [this](int wheel) {
    return scene()["spr_chestcode_mmg_num" + std::to_string(wheel)].pos_y;
  };
  // The wheels pressed, one character each: the first, the second, then the first twice more while
  // it may still be rolling.
  const std::string window = "obj_chestcode_mmg_wheel", pressed = "1211";
  for (const char wheel : pressed) {
    PressAt(MiddleOf(window + wheel));
    for (int step = 0; step < 15; ++step) {
      const double first = height(1), second = height(2);
      Run(step_time);
      // Both wheels are measured at every single step, so a jump to a new position at a press
      // would show as more than 12.
      EXPECT_NEAR(height(1), first, 12);
      EXPECT_NEAR(height(2), second, 12);
    }
  }
  EXPECT_EQ(Get<Hints>().hint["win_chestcode4"].clk_place, window + "2") << "the first still rolls";
}

TEST_F(BasementTest, APressTurnsAWheelOfTheChestOnAndPastTheNine) {
  const auto turn = [this](int wheel, int times) {
    for (int i = 0; i < times; ++i) Press("obj_chestcode_mmg_wheel" + std::to_string(wheel));
  };
  Start("levelext", "win_chestcode4");
  GoTo("zz_chest4");
  // Digit by digit: 2 and 3 make 5; 7 and 9 make 16, which shows as 6; the third wheel stays at 7;
  // 4 and 7 make 11, which shows as 1. That is 5671, one press short of the code.
  turn(1, 3);  // from 2774 to 5672
  turn(2, 9);
  turn(4, 7);
  EXPECT_FALSE(Done("win_chestcode4"));
  turn(4, 1);
  WaitUntilFree();
  EXPECT_TRUE(Done("win_chestcode4"));
  FindAll();
  WaitUntilFree();
  EXPECT_TRUE(Carries("safeknob"));
}

TEST_F(BasementTest, APieceOfThePageSticksOnlyWhereItBelongs) {
  Start("levelext", "win_oldnewspapers");
  GoTo("zz_oldnewspapers");
  const Point home = MiddleOf(Piece(1));
  Drag(Piece(1), PlaceOf(2));
  // Exactly equal and not merely near: a piece laid on a wrong place goes back to where it was.
  EXPECT_EQ(MiddleOf(Piece(1)).x, home.x);
  for (int piece = 1; piece <= 5; ++piece) Drag(Piece(piece), PlaceOf(piece));
  // Left with five pieces glued and five loose, so the save must keep the first five in place.
  Start("levelext");
  GoTo("zz_oldnewspapers");
  EXPECT_NEAR(MiddleOf(Piece(1)).x, MiddleOf(PlaceOf(1)).x, 1) << "it is glued";
  for (int piece = 6; piece <= 10; ++piece) Drag(Piece(piece), PlaceOf(piece));
  WaitUntilFree();
  EXPECT_TRUE(Done("win_oldnewspapers"));
  EXPECT_TRUE(app->zt_global.feats.minigames.empty()) << "it is no riddle";
  Press("spr_oldnewspapers_caretakersaddress");
  EXPECT_TRUE(Carries("caretakersaddress"));
}

TEST_F(BasementTest, EachChipIsTurnedUprightAndLaidIntoThePicture) {
  Start("levelext", "win_mgtraining");
  Drag(Chip(19), Slot(1));  // any slot will hold it
  // The slot is already taken by chip 19, so chip 1 must be left without one.
  Drag(Chip(1), Slot(1));
  // Refers into the record of the running game, so it is read before the restart further down.
  const json& slots = Get<Progress>().RecordOf("win_mgtraining").state["value"];
  EXPECT_EQ(slots[0], TrainingBoard::no_slot) << "one chip is enough";
  const auto has_edge = [this] { return scene()[Chip(19) + "_edge"].alp > 0; };
  EXPECT_TRUE(has_edge()) << "it lies wrong";
  Drag(Chip(19), Slot(19));
  Run(0.5);
  EXPECT_FALSE(has_edge());
  // Never played: it only tells how each chip lies at the beginning, and so how often it must be
  // pressed.
  const TrainingBoard fresh;
  for (int chip = 1; chip < TrainingBoard::chips; ++chip) {  // the last one lies right already
    if (chip == 10) {                                        // lies there from the start
      // Chips 1 to 9, and 19 from before, must now come back from the save for the puzzle to be
      // solved at the end.
      Start("levelext");
      continue;
    }
    EXPECT_FALSE(Done("win_mgtraining"));
    Drag(Chip(chip), "obj_mgtraining_rotate");
    // A remainder of 2 means two presses; a chip whose step is a multiple of the full turn needs
    // none.
    for (int turns = fresh.StepOf(chip) % TrainingBoard::steps; turns > 0; --turns) Press(Chip(chip));
    Drag(Chip(chip), Slot(chip));
  }
  WaitUntilFree();
  EXPECT_TRUE(Done("win_mgtraining"));
  Press("spr_mgtraining_solvent");
  Press("spr_mgtraining_iprevolver");
  WaitUntilFree();
  EXPECT_EQ(Room(), "basement");
}

TEST_F(BasementTest, APressOnAnUnfinishedPuzzleTellsWhatIsMissing) {
  struct Case {
    std::string event, zone, pressed;
  };
  for (const Case& tried : {Case{"use_chestcode", "chest4", "obj_chestcode_mmg_wheel1"},
                            Case{"use_newspaperpart44", "oldnewspapers", PlaceOf(3)}}) {
    Start("levelext", tried.event);
    // Without the missing thing the press cannot solve anything, and the remark is all that is
    // left to happen.
    LoseItemFor(tried.event);
    GoTo("zz_" + tried.zone);
    Press(tried.pressed);
    Run(1);
    // For the first case this is "bbt_chest4_use_chestcode".
    EXPECT_EQ(scene()["txt_int_blackbartext"].text, "bbt_" + tried.zone + "_" + tried.event);
  }
}

TEST_F(BasementTest, TheClueAtTheSuitcaseIsNotCoveredByIt) {
  Start("levelext", "see_clue_suitcase");
  Press("spr_secretroom_suitcase_popup_light");
  // The press must show the clue in the room and not open a zone over it.
  EXPECT_EQ(Get<Travel>().GetCurrentSubRoom(), "");
  Run(3);
  PressAt({0, 0});  // has read it
  Run(2);
  EXPECT_TRUE(Done("see_clue_suitcase"));
}
