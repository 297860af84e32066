// The riddles of the pier: a rod among nets, and a cormorant in pieces.
#include "board_test.h"
#include "levels/level3/rm_pier/net_trap_board.h"
#include "story_test.h"

using Cell = NetTrapBoard::Cell;

TEST(NetTrapBoardTest, CanBeLeftSkippedAndBegunAnew) {
  const json start = Saved(NetTrapBoard())["field"];
  // In the saved field 1 stands for the rod, which begins at [4][4]. Each copy breaks one rule:
  // two rods, none, a row that is too short, a value that isn't known, or a rod at [0][3] on the
  // edge.
  json two_rods = start, no_rod = start, short_row = start, unknown = start, escaped = no_rod;
  two_rods[0][0] = 1;
  no_rod[4][4] = 0;
  short_row[3] = {0, 0};
  unknown[2][2] = 3;
  escaped = no_rod;
  escaped[0][3] = 1;
  ExpectItCanBeLeftSkippedAndBegunAnew<NetTrapBoard>(
      "field", {two_rods, no_rod, short_row, unknown, escaped, {{0}}, "x"});
  ExpectItCanBeLeftSkippedAndBegunAnew<NetTrapBoard>("click_count", {0, 7, -1, "x"});
}

TEST(NetTrapBoardTest, TheRodDriftsTheShortestWayOut) {
  struct Throw {
    Cell at;
    size_t nets;
    Cell rod;
  };
  struct Game {
    std::vector<Throw> throws;
    bool is_solved, is_lost;
  };
  // A throw names its cell, how many nets it sets and where the rod is afterwards. In the last
  // game the rod drifts along row 4 from column 6 to column 9 and is lost.
  const Game games[] = {
      {{{{1, 1}, 2, {4, 6}},
        {{1, 4}, 3, {4, 7}},
        {{2, 9}, 2, {3, 7}},
        {{3, 9}, 3, {3, 8}},
        {{4, 7}, 4, {2, 8}},
        {{1, 7}, 3, {2, 8}}},
       true,
       false},  // it can still move, but not get out
      {{{{3, 5}, 4, {4, 6}}, {{4, 7}, 4, {3, 6}}, {{2, 7}, 3, {3, 6}}}, true, false},
      {{{{9, 1}, 2, {4, 6}}, {{9, 2}, 3, {4, 7}}, {{9, 5}, 3, {4, 8}}, {{9, 6}, 3, {4, 9}}}, false, true}};
  for (const Game& game : games) {
    NetTrapBoard board;
    for (const Throw& next : game.throws) {
      // Checked before each throw, so a game may not end earlier than its last throw here.
      EXPECT_FALSE(board.IsSolved() || board.IsLost());
      const std::string at = std::to_string(next.at.row) + ", " + std::to_string(next.at.column);
      EXPECT_EQ(board.Reached(next.at).size(), next.nets) << at;
      board.Throw(next.at);
      EXPECT_EQ(board.Rod(), next.rod) << at << ": " << board.Rod().row << ", " << board.Rod().column;
    }
    EXPECT_EQ(board.IsSolved(), game.is_solved);
    EXPECT_EQ(board.IsLost(), game.is_lost);
  }
}

class PierTest : public StoryTest {
 protected:
  void PressAll(const std::string& name, const std::vector<std::string>& which) {
    for (const std::string& each : which) {
      Press(name + each);
      WaitUntilFree();
    }
  }
};

TEST_F(PierTest, ARodThatGetsAwayComesBackToTheMiddle) {
  Start("level3", "win_berth");
  GoTo("zz_berth");
  // The second 9_1 counts for nothing, so these are the first three throws of the lost game above,
  // and 9_6 is the one that loses it.
  PressAll("obj_berth_mmg_cell", {"9_1", "9_1", "9_2", "9_5"});  // what has a net costs no throw
  EXPECT_EQ(scene()["obj_berth_mmg_rod"].pos_x, 130);
  // 3_5 is pressed while the loss is still being shown. It must not move the rod of the new game,
  // which has to lie in the middle at 0.
  for (const char* cell : {"9_6", "3_5"}) {
    PressAt(MiddleOf("obj_berth_mmg_cell" + std::string(cell)));
    Run(0.3);
  }
  EXPECT_LT(scene()["obj_berth_mmg_field"].alp, 1) << "nobody may miss that it is lost";
  WaitUntilFree();
  EXPECT_EQ(scene()["obj_berth_mmg_rod"].pos_x, 0);
  PressAll("obj_berth_mmg_cell", {"3_5", "4_7", "2_7"});
  EXPECT_TRUE(Done("win_berth"));
  EXPECT_TRUE(Carries("fishingrod"));
}

TEST_F(PierTest, TheCormorantIsPutTogetherByHand) {
  const std::string chip = "spr_mgwings_item";
  // The place where each chip belongs, by its number. Chip 1 belongs to place 11, where chip 12
  // lies at first, so these two change places and chip 12 goes to place 5.
  const int homes[] = {11, 10, 9, 7, 4, 6, 8, 3, 5, 12, 2, 1};
  std::vector<int> chips = {2, 3, 6, 7, 1, 8, 10, 5, 9, 11, 12, 4};  // by place
  Start("level3", "win_mgwings");
  EXPECT_FALSE(scene()["spr_mgwings_button"].input) << "there is nothing to turn";
  for (int number = 1; number <= 12; ++number) {
    // The game is closed halfway. The list of chips isn't set back, so the level must remember
    // each exchange and each turn.
    if (number == 6) Start("level3");
    int& there = chips[size_t(homes[number - 1]) - 1];
    if (there != number) {
      Press(chip + std::to_string(number));
      Press(chip + std::to_string(there));
      Run(1);
      std::swap(there, *std::ranges::find(chips, number));
    }
    if (number % 4 == 0) continue;  // lies upright already
    Press(chip + std::to_string(number));
    // A chip begins number % 4 eighths of a turn on its way and is pressed until it reaches 8.
    // Chip 7 begins at 3 and needs five presses.
    for (int turn = number % 4; turn < 8; ++turn) {
      Press("spr_mgwings_button");
      Run(0.6);
    }
    EXPECT_FALSE(scene()[chip + std::to_string(number)].input) << number << " lies right";
  }
  WaitUntilFree();
  EXPECT_TRUE(Done("win_mgwings"));
  PressAll("spr_mgwings_", {"fuel", "capamulet"});
  EXPECT_EQ(Room(), "pier");
}
