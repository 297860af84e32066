// The recipe of the butler's medicine box, without a scene.
#include "board_test.h"
#include "levels/level2/mg_mgmedicinebox/medicine_board.h"

namespace {

// Checks which steps of the recipe the board allows, and what it keeps when it is loaded or reset.
// After brings a board to a given point: it chooses the recipe first, because Do refuses steps
// without one, and expects each step to succeed, so a wrong order fails here and names the step.
MedicineBoard After(const std::vector<MedicineStep>& steps) {
  MedicineBoard board;
  board.ChooseRecipe();
  for (MedicineStep step : steps) EXPECT_TRUE(board.Do(step)) << step;
  return board;
}

}  // namespace

TEST(MedicineBoardTest, CanBeLeftSkippedAndBegunAnew) {
  // only_last has the last step done and none before it, a state that no play can reach.
  const json nothing = json(std::vector<bool>(medicine_steps)), only_last = [&] {
    json done = nothing;
    done.back() = true;
    return done;
  }();
  ExpectItCanBeLeftSkippedAndBegunAnew<MedicineBoard>("items", {only_last, {true}, {1, 2}, "x"});
  ExpectItCanBeLeftSkippedAndBegunAnew<MedicineBoard>("paper", {false, "yes"});

  MedicineBoard later, left = After({burner_lit, flower_cut});
  later.Load(Saved(left));
  EXPECT_EQ(Saved(later), Saved(left));
  later.Reset();
  EXPECT_TRUE(later.HasRecipe()) << "it is chosen once";
  EXPECT_FALSE(later.IsDone(burner_lit));
}

TEST(MedicineBoardTest, StepsWaitForEachOther) {
  MedicineBoard board;
  EXPECT_FALSE(board.Do(burner_lit)) << "without a recipe";
  board = After({});
  for (MedicineStep early :
       {flower_in_flask, juice_in_bowl, masher_in_bowl, berries_in_bowl, paste_on_saucer, saucer_heated})
    EXPECT_FALSE(board.Do(early)) << early;

  // The bowl can't be lifted while the masher stands in it.
  board = After({flower_cut, flower_in_flask, powder_in_bowl, juice_in_bowl, masher_in_bowl});
  EXPECT_FALSE(board.CanTake(paste_on_saucer));
  EXPECT_TRUE(board.Do(berries_in_bowl));
  // Lifting and setting down have separate conditions: with the berries in, CanTake allows the
  // bowl to be lifted, yet Do refuses until the burner is lit.
  EXPECT_TRUE(board.CanTake(paste_on_saucer));
  EXPECT_FALSE(board.Do(paste_on_saucer)) << "the burner comes first";
  for (MedicineStep last : {burner_lit, paste_on_saucer, saucer_heated}) {
    EXPECT_FALSE(board.IsSolved());
    EXPECT_TRUE(board.Do(last));
    EXPECT_FALSE(board.Do(last)) << "once";
  }
  EXPECT_TRUE(board.IsSolved());
}
