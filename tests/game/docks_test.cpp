// The locks of the docks: a drawer that slats hold shut, and a vault that is opened from behind.
#include "board_test.h"
#include "levels/level3/mg_mgotherside/locks_board.h"
#include "levels/level3/rm_docks/slats_board.h"
#include "rules/minigames.h"
#include "story_test.h"

TEST(DocksBoardsTest, CanBeLeftSkippedAndBegunAnew) {
  // Each faulty state starts as a copy of a solved board's list and is spoilt in one way, so a
  // refusal can only come from that one change. An entry holds x and y, and the slat numbered n
  // stands at index n - 1.
  const json solved = [] {
    SlatsBoard board;
    board.Solve();
    return Saved(board)["items"];
  }();
  json beside = solved, upon = solved, outside = solved, few = solved;
  beside[0][0] = 30;   // an upright slat has left its column
  // Minus 90 is the column in which the fifth slat stands, so the sixth is put across it there.
  upon[5][0] = -90;    // one lies on another
  outside[0][1] = 95;  // through the frame
  // One slat is missing; the last two states below are no list of places at all.
  few.erase(7);
  ExpectItCanBeLeftSkippedAndBegunAnew<SlatsBoard>("items", {beside, upon, outside, few, {1, 2}, "x"});
  ExpectItCanBeLeftSkippedAndBegunAnew<LocksBoard>(
      "left", {{1, 1, 3, 4, 5, 6, 7, 8}, {1, 2, 3, 4, 5, 6, 7, 9}, {0, 2, 3, 4, 5, 6, 7, 8}, {1}, "x"});
}

TEST(DocksBoardsTest, ASlatSlidesOnItsWayUntilItWouldTouch) {
  SlatsBoard board;
  // The slat starts at y 120. Only the part of the push along its way counts, so the 50 sideways
  // is dropped and the 2 upwards leave it at 118.
  EXPECT_TRUE(board.Push(5, {50, -2}));
  EXPECT_EQ(board.PlaceOf(5), Point(-90, 118)) << "it doesn't leave its column";
  // However far the push asks, one call moves the slat by 3 here, and Push returns false once the
  // next step would touch. Counting the calls lets the next line check that no step was longer or
  // shorter.
  int steps = 0;
  while (board.Push(5, {0, -500})) ++steps;
  EXPECT_EQ(board.PlaceOf(5), Point(-90, 118 - 3 * steps));
  // Half of the fifth slat's length is 57 and half of the seventh's thickness is 27, so the edges
  // to compare are y - 57 and -90 + 27 = -63. After 41 steps y is 118 - 123 = -5 and the upper
  // edge lies at -62; one more step would take it to -65, into the seventh. The two bounds
  // together admit only this resting place.
  EXPECT_GT(board.PlaceOf(5).y - 57, -90 + 27) << "it lies below the seventh";
  EXPECT_LT(board.PlaceOf(5).y - 57, -90 + 27 + 4);
}

class DocksTest : public StoryTest {
 protected:
  // However quick the hand is, it follows.
  void Push(int slat, Point cells) {
    Input& input = app->platform.input();
    const Point from = MiddleOf("spr_gardencart_item_" + std::to_string(slat));
    // A cell is 60 wide and high on the screen, so {0, -2} drags 120 upwards. The whole way is
    // made in a single move with no game time between press and release.
    const Point to{from.x + cells.x * 60, from.y + cells.y * 60};
    input.Press(from);
    input.Move(to);
    input.Release(to);
    Run(0.1);
  }
};

TEST_F(DocksTest, TheDrawerOpensWhenNoSlatIsInTheWay) {
  Start("level3", "win_gardencart");
  GoTo("zz_gardencart");
  // The order matters, as each push needs the room that the earlier ones have made: the second
  // slat, for example, goes up by one to let others pass and comes down by two later.
  const std::pair<int, Point> way[] = {{5, {0, -2}}, {6, {2, 0}}, {7, {-1, 0}}, {2, {0, -1}},
                                       {8, {-4, 0}}, {1, {0, 3}}, {2, {0, 2}},  {3, {0, 1}},
                                       {4, {0, 2}},  {7, {2, 0}}, {5, {0, -2}}};
  for (const auto& [slat, cells] : way) {
    // The eighth slat is pushed just once, so the game starts anew exactly once, halfway. No step
    // of the story is given this time, and the remaining pushes only fit if the slats lie where
    // they were left.
    if (slat == 8) {
      Start("level3");
      GoTo("zz_gardencart");
    }
    // Checked before each push: until the last one is made, no push may leave the game locked.
    EXPECT_FALSE(Get<int_lock>().IsLocked()) << slat;
    Push(slat, cells);
  }
  WaitUntilFree();
  EXPECT_TRUE(Get<Progress>().IsEventDone("win_gardencart"));
  Press("spr_gardencart_helmet");
  EXPECT_TRUE(Get<Progress>().IsEventDone("get_helmet"));
}

TEST_F(DocksTest, ASlatIsLetGoAsSoonAsTheDrawerIsLeft) {
  Start("level3", "win_gardencart");
  GoTo("zz_gardencart");
  const Point slat = MiddleOf("spr_gardencart_item_5");
  Input& input = app->platform.input();
  input.Press(slat);
  input.Move({slat.x, slat.y - 20});
  // The button is never released here; leaving alone has to end the drag.
  Escape();
  EXPECT_EQ(input.Dragged(), "");
  // Index 4 is the fifth slat. It was dragged from 120 to 100 when the drawer was left, and that
  // place is kept.
  EXPECT_EQ(Get<Progress>().RecordOf("win_gardencart").state["items"][4], json({-90, 100}));
}

TEST_F(DocksTest, TheVaultOpensWhenEachLockLiesBesideItsNumber) {
  Start("level3", "win_mgotherside");
  const auto choose = [this](int lock) {
    Press("spr_mgotherside_item_" + std::to_string(lock));
    WaitUntilFree();
  };
  choose(15);
  choose(6);  // in the same column: instead of the other one
  // If the sixth were still chosen after this, choosing the first would exchange the two, and the
  // sixth would no longer head the left column.
  Get<Minigames>().Reset();
  choose(1);
  EXPECT_EQ(Get<Progress>().RecordOf("win_mgotherside").state["left"][0], 6) << "nothing is chosen any more";
  Press("spr_mgotherside_over_left");
  EXPECT_FALSE(scene()["obj_mgotherside_items"].input) << "without the mirror nobody finds a lock";
  Press("obj_mgotherside_showmg");

  const auto is_lit = [this](int number) {
    // The light needs time to reach full strength, so each call lets half a second pass before it
    // compares.
    Run(0.5);
    return scene()["spr_mgotherside_home_" + std::to_string(number)].alp == 1;
  };
  choose(1);
  choose(6);
  EXPECT_TRUE(is_lit(1) && !is_lit(6)) << "whose own lock lies beside it";
  // The same pair once more undoes the exchange, so the list below starts from the original order.
  choose(1);
  choose(6);
  EXPECT_FALSE(is_lit(1));

  // Each pair names a lock of the left column, then one of the right, as they lie at that moment.
  // The first nine bring 1 to 8 to the left. The other twelve all go through the place where 8
  // lies (8, 9, 16, 10 and so on until 8 returns), which sorts the right column without disturbing
  // the other seven on the left.
  const int exchanged[][2] = {{6, 1},   {15, 2},  {7, 3},  {8, 4},  {5, 14},  {16, 5},  {14, 6},
                              {13, 7},  {11, 8},  {8, 9},  {9, 16}, {16, 10}, {10, 14}, {14, 11},
                              {11, 16}, {16, 12}, {12, 8}, {8, 13}, {13, 15}, {15, 16}, {16, 8}};
  for (const auto& [left, right] : exchanged) {
    // Stands before each exchange, so the vault may open at the last one and no earlier.
    EXPECT_FALSE(Get<Progress>().IsEventDone("win_mgotherside"));
    choose(left);
    choose(right);
  }
  EXPECT_TRUE(Get<Progress>().IsEventDone("win_mgotherside"));
  Press("spr_mgotherside_blacksmithfigurine");
  WaitUntilFree();
  EXPECT_EQ(Room(), "docks");
}

TEST_F(DocksTest, AHandThatTremblesBetweenTwoLocksStopsNoKey) {
  Start("level3", "win_mgotherside");
  Input& input = app->platform.input();
  const std::string lock = "spr_mgotherside_item_6";
  input.Move(MiddleOf(lock));
  Run(1);
  // No time runs between these two moves, so the pointer leaves the sixth lock and is back on it
  // before the game updates.
  for (const std::string& touched : {std::string("spr_mgotherside_item_15"), lock})
    input.Move(MiddleOf(touched));  // at the same moment
  Press(lock);
  Press("spr_mgotherside_item_1");
  Run(3);
  // The exchange begun by the two presses has to come to its end and give the controls back.
  EXPECT_FALSE(Get<int_lock>().IsLocked());
}

TEST_F(DocksTest, WaterIsHeardAtTheStormDrainUntilItIsStopped) {
  Start("level3", "use_concreteblock");
  Listen();
  // Counts whole entries, so the start of the stream and its "stop" are told apart. Listen has
  // emptied the record, and the numbers below add up from there.
  const auto times = [&](const std::string& sound) { return std::ranges::count(heard.sounds, sound); };
  GoTo("zz_stormdrain");
  EXPECT_EQ(times("env assets/audio/level3/aud_stream_env"), 1);
  Get<Travel>().GotoRoom("rm_credits", false);
  Run(2);
  EXPECT_EQ(times("stop env assets/audio/level3/aud_stream_env"), 1);
  Get<Travel>().Return();
  Run(2);
  EXPECT_EQ(times("env assets/audio/level3/aud_stream_env"), 2) << "the zone is still open";
  Drag("inv_concreteblock", "obj_stormdrain_use_concreteblock");
  WaitUntilFree();
  EXPECT_EQ(times("stop env assets/audio/level3/aud_stream_env"), 2);
  GoTo("");
  GoTo("zz_stormdrain");
  // Still two: entering the zone again doesn't start the stream once the block is in place.
  EXPECT_EQ(times("env assets/audio/level3/aud_stream_env"), 2);
}
