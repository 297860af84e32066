// The caretaker's pier and the houseboat: a box whose queens must fall, drawn stories, and a way down the
// river.
#include "board_test.h"
#include "levels/levelext/mg_mgchess/knight_board.h"
#include "story_test.h"

using Square = KnightBoard::Square;

// Values of the wrong type or beyond the board stand beside plausible ones, under the same keys.
TEST(KnightBoardTest, CanBeLeftSkippedAndBegunAnew) {
  ExpectItCanBeLeftSkippedAndBegunAnew<KnightBoard>("cur_progress", {0, 3, "x", 1});
  ExpectItCanBeLeftSkippedAndBegunAnew<KnightBoard>("cur_pos", {"0_1", "5_1", "11", 3});
  ExpectItCanBeLeftSkippedAndBegunAnew<KnightBoard>("stepes_count", {-1, 16, "x"});
  ExpectItCanBeLeftSkippedAndBegunAnew<KnightBoard>(
      "win_pos", {json::object(), {{"3_2", true}}, {{"3_2", true}, {"1_1", true}}, {{"3_2", 1}, {"3_4", 1}}});
}

// Two levels are played on one board by knight's moves such as 2,3 to 1,1, and the whole is solved
// only when the second level is won too.
TEST(KnightBoardTest, TheKnightTakesAllQueensOrRunsOutOfMoves) {
  KnightBoard board;
  for (const Square& to : {Square{2, 3}, {1, 1}, {3, 2}}) {
    const std::vector<Square> steps = board.Steps();
    EXPECT_TRUE(std::ranges::find(steps, to) != steps.end()) << to.row << " " << to.column;
    EXPECT_FALSE(board.IsLevelWon());
    board.Move(to);
  }
  EXPECT_TRUE(board.IsLevelWon());
  board.NextLevel();
  EXPECT_EQ(board.Moves(), 3) << "they are counted on";
  // Both squares are one knight's move from 4,1, where the second level begins. The comparison
  // also fixes the order in which Steps() lists them.
  EXPECT_EQ(board.Steps(), (std::vector<Square>{{2, 2}, {3, 3}}));
  // Losing is tried on a copy, so that the board itself can still win the level below.
  KnightBoard clumsy = board;
  // Six rounds to and fro are twelve moves. With the three counted before they make fifteen, and
  // by then the game is lost; the last check inside the loop, at thirteen, must still find it
  // open.
  for (int move = 0; move < 6; ++move) {
    EXPECT_FALSE(clumsy.IsLost());
    clumsy.Move({3, 3});
    clumsy.Move({4, 1});
  }
  EXPECT_TRUE(clumsy.IsLost());
  for (const Square& to : {Square{2, 2}, {3, 4}, {1, 3}}) board.Move(to);
  EXPECT_FALSE(board.IsSolved());
  board.Move({3, 2});
  EXPECT_TRUE(board.IsSolved());
}

class HouseboatTest : public StoryTest {
 protected:
  // The wait after each press keeps the next one from falling into what the last one set off.
  void PressAll(const std::string& name, const std::vector<std::string>& which) {
    for (const std::string& each : which) {
      Press(name + each);
      WaitUntilFree();
    }
  }
};

TEST_F(HouseboatTest, TheChessBoxWaitsForItsFigures) {
  Start("levelext", "use_whiteknight");
  Scroll("inv_whiteknight");
  Drag("inv_whiteknight", "gmg_houseboat_mgchess");
  WaitUntilFree();
  EXPECT_EQ(Room(), "mgchess");
  EXPECT_FALSE(Get<Progress>().IsEventStart("win_mgchess"));
  Drag("inv_whiteknight", "obj_mgchess_use_whiteknight");
  WaitUntilFree();
  EXPECT_TRUE(Get<Progress>().IsEventStart("win_mgchess")) << "the last one begins the game";
  Press("spr_mgchess_whiteknight1");
  // The same squares as in KnightBoardTest, written as row_column. Each level has a knight of its
  // own, which is pressed before its first step.
  PressAll("spr_mgchess_step_", {"2_3", "1_1", "3_2"});
  Press("spr_mgchess_whiteknight2");
  PressAll("spr_mgchess_step_", {"2_2", "3_4", "1_3", "3_2"});
  EXPECT_TRUE(Done("win_mgchess"));
  PressAll("spr_mgchess_", {"microphone"});
  EXPECT_TRUE(Carries("skullamulet"));
  EXPECT_EQ(Room(), "houseboat");
}

TEST_F(HouseboatTest, ThePenComesBackWithTheStory) {
  Start("levelext", "win_hoboardinghousehistory");
  EXPECT_FALSE(Carries("inkpen"));
  // The story may have opened by itself; only from the footway does it have to be entered.
  if (Room() == "plankedfootway") Press("gho_plankedfootway_hoboardinghousehistory");
  WaitUntilFree();
  PressAll("spr_hoboardinghousehistory_", {"obj1_2", "obj1_1", "obj2_1"});
  Start("levelext");  // taken up again
  // obj2_1 was pressed before the restart, so the second page must come back drawn and that object
  // must not be there to be pressed again.
  EXPECT_EQ(scene()["obj_hoboardinghousehistory_page2"].alp, 1);
  EXPECT_FALSE(scene().Exists("spr_hoboardinghousehistory_obj2_1"));
  FindAll();
  WaitUntilFree();
  EXPECT_EQ(Room(), "plankedfootway");
  for (const char* item : {"inkpen", "paper", "sickle4"}) EXPECT_TRUE(Carries(item)) << item;
}

TEST_F(HouseboatTest, AHintLeadsAlongTheBanks) {
  Start("levelext", "win_spotlight4");
  GoTo("zz_spotlight4");
  WaitUntilFree();
  EXPECT_FALSE(scene()["spr_spotlight4_obj1"].input) << "it is out of sight";
  PressAll("spr_spotlight4_", {"obj3", "obj6"});
  // With objects left beyond the view, the hint has to name the arrow that leads to them and not
  // an object the player can't see.
  EXPECT_EQ(Get<Searches>().GetHints().front().front(), "spr_mholandscape_arrow_l");
  FindAll();
  WaitUntilFree();
  EXPECT_TRUE(Carries("locationdrawing"));
}
