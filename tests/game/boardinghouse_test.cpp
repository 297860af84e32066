// The two locks of the boarding house: signs on a closet, and a man with a pistol.
#include "board_test.h"
#include "levels/level3/mg_mgskirmish/skirmish_board.h"
#include "story_test.h"

// Enters rows of signs and looks at which pictures are lit afterwards. Whether a picture is seen
// is judged by its alp, since these pictures fade in and out. PressAll enters a whole row and only
// then waits, so the game may answer the row as one.
class BoardinghouseTest : public StoryTest {
 protected:
  void PressAll(const std::string& name, const std::vector<int>& numbers) {
    for (int number : numbers) Press(name + std::to_string(number));
    WaitUntilFree();
  }
  bool IsShown(const std::string& name) { return scene()[name].alp > 0; }
};

TEST_F(BoardinghouseTest, ASkirmishCanBeLeftSkippedAndBegunAnew) {
  // Numbers on either side of the stages, and a text where a number belongs.
  ExpectItCanBeLeftSkippedAndBegunAnew<SkirmishBoard>("stage", {0, 7, "1"});
  // The third miss begins the skirmish anew, so a saved count of 3 cannot be right.
  ExpectItCanBeLeftSkippedAndBegunAnew<SkirmishBoard>("mistakes", {-1, 3, "x"});
  ExpectItCanBeLeftSkippedAndBegunAnew<SkirmishBoard>("value",
                                                      {{1, 1}, {9}, {1, 2, 3, 4, 5, 6, 7, 8, 1}, "x"});
}

TEST_F(BoardinghouseTest, AWrongSignOfTheClosetGoesOutAndTheRightOnesStay) {
  const std::string sign = "spr_memorabilia_button";
  Start("level3", "win_password");
  GoTo("zz_memorabilia");
  PressAll(sign, {1, 4});
  EXPECT_TRUE(IsShown(sign + "1_add"));
  EXPECT_FALSE(IsShown(sign + "4_add"));
  // Sign 1 must still be lit after the restart; with it, 2 and 6 complete the password.
  Start("level3");
  GoTo("zz_memorabilia");
  EXPECT_TRUE(IsShown(sign + "1_add"));
  PressAll(sign, {2, 6});
  EXPECT_TRUE(Done("win_password"));
}

TEST_F(BoardinghouseTest, AShotGoesEitherWayAndTheThirdMissBeginsAnew) {
  const std::string plate = "obj_mgskirmish_button", page = "spr_mgskirmish_symbol";
  Start("level3", "win_mgskirmish");
  PressAll(plate, {1, 2, 3, 4, 5, 6});  // a miss
  EXPECT_TRUE(IsShown(page + "1"));
  PressAll(plate, {6, 1, 2, 5, 4, 3});
  EXPECT_TRUE(IsShown(page + "2"));
  EXPECT_FALSE(IsShown(page + "1"));
  EXPECT_FALSE(IsShown("spr_mgskirmish_miss2"));
  // A miss on the second page. The one from the first page still counts, so this makes two and the
  // page stays.
  PressAll(plate, {4, 8, 5, 1, 7, 3});
  EXPECT_TRUE(IsShown(page + "2"));
  EXPECT_TRUE(IsShown("spr_mgskirmish_miss1") && IsShown("spr_mgskirmish_miss2")) << "two misses, two holes";
  // The third miss in all: back to the first page.
  PressAll(plate, {4, 8, 5, 1, 7, 3});
  EXPECT_TRUE(IsShown(page + "1"));
  // The row that solved this page above, 6 1 2 5 4 3, read backwards.
  PressAll(plate, {3, 4, 5, 2, 1, 6});
  EXPECT_TRUE(IsShown(page + "2"));

  // The map cannot be used inside the skirmish and can again once the player is back in the house.
  EXPECT_FALSE(scene()["obj_int_button_map_impl"].input);
  Press("grm_mgskirmish_boardinghouse");
  WaitUntilFree();
  EXPECT_EQ(Room(), "boardinghouse");
  EXPECT_TRUE(scene()["obj_int_button_map_impl"].input);
  Press("gmg_boardinghouse_mgskirmish");
  WaitUntilFree();
  EXPECT_EQ(Room(), "mgskirmish") << "there is a way back into it";
}
