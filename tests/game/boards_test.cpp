// The rules of the puzzles, without a scene.
#include "board_test.h"
#include "content/code_board.h"
#include "content/exchange_board.h"
#include "levels/level1/mg_mggripsack/gripsack_board.h"
#include "levels/level1/mg_mgstar/star_board.h"
#include "levels/level1/rm_agency/ropes_board.h"
#include "levels/level1/rm_guestroom/dolls_board.h"

// Tries the rules of six boards directly, by calling their moves and asking what is allowed and
// whether they are solved. The first test feeds each board saved values that break its rules,
// through the shared helper. The others play known sequences, and most ask IsSolved before the
// last move too, so that a board which counts as solved too early fails as well.
TEST(BoardsTest, CanBeLeftSkippedAndBegunAnew) {
  json twice = Saved(GripsackBoard())["position"], stuck = twice, far = twice;
  twice[0] = twice[1];
  far[0] = 21;
  stuck[7] = 15;  // only the point that no line leads to is free
  ExpectItCanBeLeftSkippedAndBegunAnew<GripsackBoard>("position", {twice, far, stuck, {1, 2}, "x"});
  // Three things and six steps of turning. In the values below 1 occurs twice, 4 is beyond the
  // three, or the list is too short. Among the angles 6 is one too many, since 0 to 5 are the
  // valid ones, and -1 is one too few.
  const ExchangeBoard exchange({.places = {2, 3, 1}, .turns = {1, 0, 5}, .steps = 6});
  ExpectItCanBeLeftSkippedAndBegunAnew("value", {{1, 1, 2}, {1, 2, 4}, {1}, 7}, exchange);
  ExpectItCanBeLeftSkippedAndBegunAnew("ang", {{6, 0, 0}, {-1, 0, 0}, {0}, "x"}, exchange);
  ExpectItCanBeLeftSkippedAndBegunAnew<StarBoard>("stage", {0, 3, "1"});
  ExpectItCanBeLeftSkippedAndBegunAnew<StarBoard>("ang", {{{1, 2}, {3}}, json::array(), 4});
  // With five signs and a code of three, the values repeat a sign, use a sixth, fill all three
  // presses without matching the code, or hold one press too many.
  ExpectItCanBeLeftSkippedAndBegunAnew("value", {{1, 1}, {6}, {1, 2, 3}, {1, 2, 3, 4}, "x"},
                                       CodeBoard({.signs = 5, .code = {1, 2, 5}}));
  ExpectItCanBeLeftSkippedAndBegunAnew<RopesBoard>(
      "pos", {{{1, 1}}, {{1, 1}, {2, 2}, {3, 3}, {4, 4}, {500, 5}}, {1, 2, 3, 4, 5}});
  ExpectItCanBeLeftSkippedAndBegunAnew<DollsBoard>(
      "value", {{{{1, 2}}, {{1, 2}}, {{3, 2}}},                            // one half twice
                {{{1, 2}, {2, 2}, {3, 2}}, json::array(), json::array()},  // three on a stand
                {{{1, 1}, {1, 2}}, {{2, 2}}, {{3, 2}}},                    // on an upper half
                {{{1, 2}}, {{2, 2}}, json::array()},                       // a lower half is lost
                {{{1, 2}}, {{2, 2}}},
                {{{9, 2}}, {{2, 2}}, {{3, 2}}}});
}

TEST(BoardsTest, TheStonesOfTheBagSlideAlongTheLines) {
  GripsackBoard board;
  std::vector<int> free;
  for (int stone = 1; stone <= GripsackBoard::stones; ++stone)
    if (board.WayOut(stone)) free.push_back(stone);
  EXPECT_EQ(free, std::vector({1, 3, 10, 15, 16}));
  // A full solution of 26 slides. Each needs the place that earlier ones left free, so the order
  // can't be changed, and the bag must not count as solved before the last.
  for (int stone :
       {15, 1, 14, 2, 18, 19, 10, 2, 18, 9, 11, 17, 3, 15, 2, 18, 9, 14, 1, 15, 2, 15, 1, 14, 12, 7}) {
    EXPECT_FALSE(board.IsSolved());
    EXPECT_TRUE(board.WayOut(stone)) << stone;
    board.Slide(stone);
  }
  EXPECT_TRUE(board.IsSolved());
  EXPECT_EQ(board.PointOf(8), 20) << "nothing can move it";
}

TEST(BoardsTest, WhatIsExchangedAndTurnedLiesAtHomeUpright) {
  // The places go from 2, 3, 1, 4 to 1, 3, 2, 4 and then to 1, 2, 3, 4. The turns do not go along:
  // the second keeps its 1 until Turn takes it to 0. The fourth keeps its turn of 2, but matters
  // leaves it out.
  ExchangeBoard board({.places = {2, 3, 1, 4}, .turns = {0, 1, 0, 2}, .steps = 4, .matters = {1, 2, 3}});
  board.Exchange(1, 3);
  EXPECT_TRUE(board.IsHome(1));
  board.Exchange(2, 3);
  EXPECT_FALSE(board.IsHome(2)) << "it lies on its side";
  EXPECT_FALSE(board.IsSolved());
  board.Turn(2, -1);
  EXPECT_TRUE(board.IsSolved()) << "the fourth doesn't matter";
}

TEST(BoardsTest, AWrongPressOfACodeIsTakenBackAtOnceOrWithAllOthers) {
  for (const bool tells_at_once : {true, false}) {
    CodeBoard board({.signs = 5, .code = {4, 2, 5}, .tells_at_once = tells_at_once});
    EXPECT_EQ(board.Next(), 4);
    board.Press(4);
    board.Press(5);
    EXPECT_EQ(board.IsWrong(), tells_at_once);
    // 4 and 5 are pressed, and the code's third sign is 5 too. Next must not name a sign that is
    // already down, or whoever follows it would be stuck.
    EXPECT_FALSE(board.IsPressed(board.Next())) << "something can be pressed still";
    // Without telling at once, the board judges only when as many signs are pressed as the code
    // has: 4, 5, 2 is full and wrong. TakeBack then clears all three, while the other kind loses
    // only the 5.
    if (!tells_at_once) board.Press(2);
    EXPECT_TRUE(board.IsWrong());
    board.TakeBack();
    EXPECT_EQ(board.Presses(), tells_at_once ? std::vector({4}) : std::vector<int>());
  }
}

TEST(BoardsTest, AKnotComesToRestOnlyWhereItsRopesCanLie) {
  struct Case {
    int knot;
    Point to;
    bool can, solves;
  };
  const Case cases[] = {
      {3, {-155, 35}, true, true},   {3, {180, 35}, false, false},
      {3, {0, 240}, false, false},   {1, {7, -37}, false, false},  // on rope 3, which lies between its own
      {1, {17, 73}, true, false},                                  // on rope 5, which lies above them all
      {3, {118, -93}, false, false},                               // rope 3 would lie across knot 1
      {2, {-100, -50}, true, false}};
  for (const Case& tried : cases) {
    // A new board for each case, so no move builds on the one before.
    RopesBoard board;
    const json before = Saved(board);
    EXPECT_EQ(board.Move(tried.knot, tried.to), tried.can) << tried.knot << " " << tried.to.x;
    // A refused move must leave the saved state exactly as it was, and an allowed one must change
    // it.
    EXPECT_EQ(Saved(board) == before, !tried.can);
    EXPECT_EQ(board.IsSolved(), tried.solves) << tried.knot << " " << tried.to.x;
  }
  RopesBoard anew;
  anew.Reset();
  // Another point than the first case used, 25 units away, also solves it: the knot needs no exact
  // spot.
  EXPECT_TRUE(anew.Move(3, {-155, 10}));
  EXPECT_TRUE(anew.IsSolved());
}

TEST(BoardsTest, ATileOfTheStarIsSetOnlyUpright) {
  StarBoard board;
  EXPECT_FALSE(board.Set(2));
  // Tile 2 needs three quarter turns before it stands upright and can be set.
  for (int turn = 0; turn < 3; ++turn) board.Turn(2);
  EXPECT_TRUE(board.Set(2));
  board.Solve();
  EXPECT_TRUE(board.IsStageSet());
  EXPECT_FALSE(board.IsSolved()) << "the second picture follows";
  board.NextStage();
  EXPECT_TRUE(board.Set(3));
  board.Reset();
  EXPECT_EQ(board.Stage(), 2);
  // Four quarters are a whole turn, so the tile is upright though its count is not 0. Reset frees
  // the tile without turning it and stays at the second picture.
  EXPECT_EQ(board.Quarters(3), 4) << "it stays turned as it is";
}

TEST(BoardsTest, TheHalvesOfTheDollsStandOnLowerOnes) {
  DollsBoard board;
  const auto move = [&](int doll, int part, int stand) { return board.Move({doll, part}, stand); };
  EXPECT_TRUE(move(1, 1, 1));
  EXPECT_FALSE(move(3, 2, 3)) << "something stands on it";
  EXPECT_FALSE(move(2, 2, 1)) << "nothing stands on an upper half";
  board.Reset();
  // Each entry is doll, part and stand, where part 1 is the upper half and 2 the lower. The lower
  // half of doll 3 waits on stand 1 while both halves of doll 2 go to stand 2, and then returns to
  // stand 3. At the end each doll stands whole on the stand of its own number.
  const int moves[][3] = {{3, 2, 3}, {1, 2, 1}, {3, 2, 1}, {2, 2, 2},
                          {2, 1, 2}, {3, 2, 3}, {1, 1, 1}, {3, 1, 3}};
  for (const auto& [doll, part, stand] : moves) {
    EXPECT_FALSE(board.IsSolved());
    EXPECT_TRUE(move(doll, part, stand)) << doll << " " << part << " to " << stand;
  }
  EXPECT_TRUE(board.IsSolved());
}
