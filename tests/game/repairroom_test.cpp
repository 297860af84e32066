// The last lock of the story: three rings of signs.
#include "board_test.h"
#include "levels/levelext/mg_mgfight/fight_board.h"
#include "story_test.h"

namespace {

// "t" turns the ring, a number exchanges the two signs at that point.
constexpr const char* rounds[] = {"tt123", "3tt2t14", "t246tttt135"};

}  // namespace

TEST(FightBoardTest, CanBeLeftSkippedAndBegunAnew) {
  ExpectItCanBeLeftSkippedAndBegunAnew<FightBoard>("stage", {0, 4, 1, "x"});
  // The lists try a sign that occurs twice, numbers from 7 to 12, three signs instead of six, an
  // empty list and a value that is no list.
  ExpectItCanBeLeftSkippedAndBegunAnew<FightBoard>(
      "pos_set", {{1, 2, 3, 4, 5, 5}, {7, 8, 9, 10, 11, 12}, {1, 2, 3}, json::array(), 1});
}

TEST(FightBoardTest, EachPlaceKeepsTheSignThatItWants) {
  FightBoard board;
  board.Exchange(3);
  EXPECT_EQ(board.Outside(3), 3);
  EXPECT_FALSE(board.IsFixed(3)) << "it wants another sign";
  board.Exchange(3);
  EXPECT_EQ(board.OnRing(3), 3) << "the exchange is taken back";

  // The moves are read from rounds: "tt123" turns the ring twice and then exchanges at points 1, 2
  // and 3. The stage must stay unsolved before each move, so a move too many in a string fails the
  // test. A second exchange at a fixed point must change nothing, unlike the one at the start.
  for (int stage = 1; stage <= FightBoard::stages; ++stage) {
    EXPECT_EQ(board.Stage(), stage);
    for (const char move : std::string(rounds[stage - 1])) {
      EXPECT_FALSE(board.IsStageSolved());
      if (move == 't') {
        board.Turn();
        continue;
      }
      board.Exchange(move - '0');
      EXPECT_TRUE(board.IsFixed(move - '0')) << stage << ", " << move;
      board.Exchange(move - '0');
      EXPECT_TRUE(board.IsFixed(move - '0')) << "it stays";
    }
    EXPECT_TRUE(board.IsStageSolved());
    if (stage < FightBoard::stages) board.NextStage();
  }
  EXPECT_TRUE(board.IsSolved());
}

class RepairRoomTest : public StoryTest {
 protected:
  // Plays the same strings as the board test, but through the buttons on the screen. Each press
  // waits for its movement to end, as the next could otherwise come while the game is busy.
  void Play(int stage) {
    const std::string slot = "spr_mgfight_game_" + std::to_string(stage) + "_point_";
    for (const char move : std::string(rounds[stage - 1])) {
      Press(move == 't' ? "obj_mgfight_rotate" : slot + move + "_rotate");
      WaitUntilFree();
    }
  }
};

TEST_F(RepairRoomTest, TheLastLockIsOpenedByHandAndEndsTheStory) {
  Start("levelext", "win_mgfight");
  EXPECT_FALSE(scene()["obj_int_button_map_impl"].input);
  Play(1);
  Play(2);
  Start("levelext");
  EXPECT_EQ(Room(), "mgfight");
  EXPECT_EQ(scene()["spr_mgfight_stageview_2_add"].alp, 1) << "two rings are open";
  Play(3);
  EXPECT_EQ(app->zt_global.progress["ext"].events["win_mgfight"].done, 1);
  // The ending runs by itself, so the test gives it up to a minute and stops as soon as the
  // credits are there.
  for (int waited = 0; waited < 60 && Room() != "credits"; ++waited) Run(1);
  EXPECT_EQ(Room(), "credits");
  EXPECT_TRUE(app->zt_global.progress["ext"].common.gamewin);
}
