// The end of chapter 2, played by pressing and dragging: the garden, the medicine box and the torn papers.
#include "story_test.h"

// Plays three puzzles at the end of the chapter from start to reward, with a restart in the middle
// of each to show that half-finished work is kept. Start with an event sets the story there, and
// Start with the chapter alone goes on from the record. Put drags a thing to its place and waits
// for the animation, so that the next drag finds the scene at rest.
class ButlersHouseTest : public StoryTest {
 protected:
  void Put(const std::string& thing, const std::string& place) {
    Drag("spr_mgmedicinebox_" + thing, "obj_mgmedicinebox_use_" + place);
    WaitUntilFree();
  }
};

TEST_F(ButlersHouseTest, TheMagnifyingGlassIsFoundWithItsHandle) {
  Start("level2", "win_hogarden");
  const std::string glass = "spr_hogarden_obj_12";
  Drag("spr_hogarden_obj_12_1", "obj_hogarden_use_obj_12_1");
  WaitUntilFree();

  Start("level2");
  EXPECT_EQ(scene()["spr_hogarden_obj_12_1_used"].alp, 1);
  Press(glass);
  WaitUntilFree();
  EXPECT_FALSE(scene().Exists(glass));
}

TEST_F(ButlersHouseTest, TheRecipeForSoreHeadsMakesTheMedicine) {
  Start("level2", "win_mgmedicinebox");
  ASSERT_EQ(Get<Rooms>().GetCurrent(), "mg_mgmedicinebox");
  Press("spr_mgmedicinebox_paper_2_chose");
  WaitUntilFree();
  // The wrong recipe leaves the choice open, so the right one can still be pressed.
  EXPECT_EQ(scene()["obj_mgmedicinebox_paper_chose"].alp, 1) << "that is for cold feet";
  Press("spr_mgmedicinebox_paper_1_chose");
  WaitUntilFree();
  const Point shelf = MiddleOf("spr_mgmedicinebox_pipette");
  Put("pipette", "pipette");
  // A refused thing goes back to where it stood on the shelf.
  EXPECT_EQ(MiddleOf("spr_mgmedicinebox_pipette").x, shelf.x) << "nothing to drop yet";
  Put("base", "base");
  // Reset takes the base back out, so it has to be put in a second time before the flower.
  Press("obj_int_button_reset_impl");
  EXPECT_EQ(scene()["spr_mgmedicinebox_base"].alp, 1) << "the recipe begins with it";
  Put("base", "base");
  Put("yellowFlower", "yellowFlower");
  Put("yellowFlowerCut", "yellowFlowerCut");
  Put("pipette", "pipette");
  // The masher goes in before the berries, and the restart comes between the two, when the bowl is
  // half done.
  Put("presser", "berries");

  Start("level2");
  EXPECT_EQ(scene()["anm_mgmedicinebox_presser"].alp, 1) << "it stands in the bowl";
  Put("berries", "berries");
  Put("matches_drag", "matches");
  // The matches come before the bowl, because the burner has to be lit before the paste is set on
  // it.
  Put("bowl", "bowl");
  EXPECT_FALSE(Done("win_mgmedicinebox"));
  Put("saucer", "saucer");
  ASSERT_TRUE(Done("win_mgmedicinebox"));
  Press("spr_mgmedicinebox_medicine");
  WaitUntilFree();
  EXPECT_TRUE(Carries("medicine"));
  EXPECT_EQ(Get<Rooms>().GetCurrent(), "rm_indoorroom");
  EXPECT_FALSE(scene().Exists("gmg_indoorroom_mgmedicinebox"));
}

TEST_F(ButlersHouseTest, TheTornPapersLeadToTheRiver) {
  Start("level2", "win_windowtable");
  GoTo("zz_windowtable");
  const auto choose = [this](const std::string& half) {
    Press("spr_windowtable_obj_" + half);
    WaitUntilFree();
  };
  // 1_1 and 2_2 don't belong together and stay, while the two halves of 3 make a pair and go. That
  // leaves five pairs after the restart.
  for (const char* half : {"1_1", "2_2", "3_2", "3_1"}) choose(half);
  EXPECT_TRUE(scene().Exists("spr_windowtable_obj_1_1"));
  EXPECT_FALSE(scene().Exists("spr_windowtable_obj_3_1"));

  Start("level2");
  GoTo("zz_windowtable");
  EXPECT_EQ(scene()["txt_windowtable_mho_taskpanel"].param[0], "5");
  for (const std::string pair : {"1", "2", "4", "5", "6"})
    for (const char* half : {"_2", "_1"}) choose(pair + half);
  WaitUntilFree();
  EXPECT_EQ(Get<Rooms>().GetCurrent(), "rm_thamescoast");
}
