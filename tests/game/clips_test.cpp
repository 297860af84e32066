// What is seen while something happens, picture by picture.
#include <cmath>
#include <regex>

#include "platform/files.h"
#include "story_test.h"

// Watches animations while they run, to catch gaps, jumps and wrong orders that the end state
// would not show. Watch drops an item on its place and calls a look function again and again until
// the item's use is recorded. The looks gather what they see in variables of the test, which are
// judged afterwards, or check each moment directly. The last test plays nothing and compares the
// drawings of the clips with the positions of the objects in every chapter.
class ClipsTest : public StoryTest {
 protected:
  // Uses an item in a zone, and looks ten times a second until that has happened.
  void Watch(const std::string& item, const std::string& zone, const std::string& place, const Action& look) {
    GoTo(zone);
    // The item has to be scrolled into sight first, as the press below goes to its place on the
    // screen.
    Scroll("inv_" + item);
    Input& input = app->platform.input();
    input.Press(MiddleOf("inv_" + item));
    input.Move(MiddleOf(place));
    Run(0.4);
    input.Release(MiddleOf(place));
    // At most 100 looks, about ten seconds if look itself takes no time. The first comes right
    // after the release, before any time has passed.
    for (int i = 0; i < 100 && !Done("use_" + item); ++i) {
      look();
      Run(0.1);
    }
    // A failed ASSERT leaves only this helper, and the test that called it goes on.
    ASSERT_TRUE(Done("use_" + item));
  }
  // Exists is not asked here, so a test whose object may be missing has to ask it first.
  bool IsSeen(const std::string& object) { return scene()[object].alp > 0; }
};

TEST_F(ClipsTest, AFilmWaitsUntilTheZoneIsShutAndTheItemIsInTheBar) {
  Start("level1", "get_address");
  GoTo("zz_cardindex");
  PressAt(MiddleOf("spr_cardindex_address"));
  // Stops at the first moment the film is shown, looking every 0.05 seconds, so that the checks
  // below hold for its beginning and not for some later time.
  for (int i = 0; i < 100 && Get<Interface>().GetIntShown() != "int_dialog_video"; ++i) Run(0.05);
  ASSERT_EQ(Get<Interface>().GetIntShown(), "int_dialog_video");
  EXPECT_FALSE(Get<Travel>().IsMoving());
  EXPECT_FALSE(Get<int_inventory>().IsReceiving());
}

TEST_F(ClipsTest, OneScrewComesOutAfterTheOther) {
  Start("level1", "use_screwdriver");
  std::vector<int> counts;  // of the screws that are in
  Watch("screwdriver", "zz_showcase", "obj_showcase_use_screwdriver", [&] {
    int in = 0;
    for (const char* number : {"1", "2", "3", "4"}) in += IsSeen("spr_showcase_screw_" + std::string(number));
    // A number is noted only when it changes. Two screws that vanish between two looks would give
    // 4, 2 and fail.
    if (counts.empty() || counts.back() != in) counts.push_back(in);
  });
  EXPECT_EQ(counts, (std::vector{4, 3, 2, 1, 0}));
}

TEST_F(ClipsTest, AToolIsWholeFromItsFirstMomentAndLiesStillUntilHerHandIsThere) {
  Start("levelext", "use_screwdriver4");
  const Object& tool = scene()["vid_motorcycle_screw"];
  const double begun = tool.pos_x;
  bool was_reached_for = false, has_moved = false;
  Watch("screwdriver4", "zz_motorcycle", "obj_motorcycle_use_screwdriver4", [&] {
    // Six steps of a sixtieth make a tenth of a second, looked at picture by picture. Watch then
    // lets another tenth go by before the next look.
    for (int step = 0; step < 6; ++step, Run(1 / 60.0)) {
      if (tool.alp == 0 || has_moved) continue;
      EXPECT_EQ(tool.alp, 1);
      has_moved = tool.pos_x != begun;
      // Becomes true only if the tool is seen past frame 6 while it still lies where it began. If
      // it moves sooner, this stays false and the test fails.
      was_reached_for = was_reached_for || (!has_moved && tool.frame > 6);
    }
  });
  EXPECT_TRUE(was_reached_for);
  EXPECT_TRUE(has_moved);
}

TEST_F(ClipsTest, WhatWasLaidFirstGoesWithWhatOpens) {
  Start("levelext", "use_bonesamulet");
  bool was_seen = false, is_seen = false;
  Watch("bonesamulet", "zz_gueststhings", "obj_gueststhings_use_bonesamulet", [&] {
    is_seen = IsSeen("spr_gueststhings_use_skullamulet");
    // was_seen remembers whether it ever showed, while is_seen holds the last look only. It has to
    // appear and then be gone by the end of the clip.
    was_seen = was_seen || is_seen;
  });
  EXPECT_TRUE(was_seen);
  EXPECT_FALSE(is_seen) << "it stays in the air";
}

TEST_F(ClipsTest, AToolThatMendsWithTheRestIsNotShownBesideThat) {
  Start("level3", "use_firehammer");  // after the fastener: one clip shows both
  const std::string alone = "anm_gardencart_use_firehammer";
  Watch("firehammer", "zz_gardencart", "obj_gardencart_use_firehammer",
        [&] { EXPECT_FALSE(scene().Exists(alone) && IsSeen(alone)); });
}

TEST_F(ClipsTest, WhatWasLaidDownDoesNotBlinkWhenItsClipEnds) {
  Start("levelext", "use_lefthead");
  Watch("lefthead", "zz_glasscupboard", "obj_glasscupboard_use_lefthead", [] {});
  for (int i = 0; i < 30; ++i) {
    const double clip = scene()["anm_glasscupboard_use_lefthead"].alp;
    const double picture = scene()["spr_glasscupboard_lefthead"].alp;
    // The product is the share of the background that shows through both layers. At 0.5 and 0.5 it
    // is 0.25 and fails, and at 0.5 and 0.9 it is 0.05 and passes.
    EXPECT_LT((1 - clip) * (1 - picture), 0.1) << "the cupboard shines through";
    Run(1.0 / 60);
  }
}

// The one before stays until the next has appeared; neither comes with a jump.
TEST_F(ClipsTest, WhatChangesNeverLeavesAGapOrComesBeforeItsPlace) {
  Start("levelext", "use_safetypin");
  const std::string strapped = "obj_halldoor_map_hh", loose = "spr_halldoor_southmap";
  const auto map_is_there = [&] {
    // The strapped map leaves the scene in the course of this, and then counts as 0. From there
    // the loose one alone must reach 0.9.
    const double before = scene().Exists(strapped) ? scene()[strapped].alp : 0;
    EXPECT_GT(before + scene()[loose].alp, 0.9);
  };
  Watch("safetypin", "zz_halldoor", "obj_halldoor_use_safetypin", map_is_there);
  // Goes on for half a second after the use is recorded, since the change may still be fading
  // then.
  for (int i = 0; i < 10; ++i, Run(0.05)) map_is_there();
  EXPECT_FALSE(scene().Exists(strapped));

  Start("level3", "use_tobrinsnotebook");
  Watch("tobrinsnotebook", "zz_forge", "obj_forge_use_tobrinsnotebook",
        [&] { EXPECT_LE(scene()["spr_forge_transporterkey"].alp, scene()["anm_forge_get_key"].alp + 0.1); });
  EXPECT_EQ(scene()["spr_forge_transporterkey"].alp, 1);
}

TEST_F(ClipsTest, WhatHasComeToSightIsSeenAfterARestartToo) {
  const std::string sign = "spr_outsidebutlershouse_callbox_nameplate2";
  Start("level2", "get_nameplate2");
  ASSERT_EQ(Get<Rooms>().GetCurrent(), "rm_outsidebutlershouse");
  // The sign came to sight before this point of the story, so its state has to be restored at the
  // start, with no clip to show it.
  EXPECT_EQ(scene()[sign].alp, 1);
  EXPECT_TRUE(scene()[sign].active) << "nobody would see it";
}

// Or it would jump there when its clip begins.
TEST_F(ClipsTest, WhatIsUsedComesToLieWhereItsClipShowsIt) {
  constexpr double far = 70;  // units; in a room one comes nearer meanwhile
  const std::regex box(R"re(viewBox="([-\d.]+) ([-\d.]+) ([\d.]+) ([\d.]+)")re");
  // The groups are the picture's name, its x and y, and its width and height.
  const std::regex image(
      R"re(/?(inv_\w+)\.svg" x="([-\d.]+)" y="([-\d.]+)" width="([\d.]+)" height="([\d.]+)"/>)re");
  const auto number = [](const std::smatch& found, size_t group) { return std::stod(found[group]); };
  int compared = 0;
  for (const std::string& chapter : ChapterNames()) {
    Start(chapter, "anew");
    for (const auto& [name, file] : scene().made_by) {
      if (!name.ends_with("_lies") && !name.ends_with("_lands")) continue;
      const Object &lies = scene()[name], &clip = scene()[scene().Parent(name)];
      const std::string drawing = TextOf(clip.res + ".svg");
      std::smatch whole;
      if (!std::regex_search(drawing, whole, box)) continue;
      // If the clip has no picture size, the width and height of its viewBox are used instead.
      const Rect area = scene().PictureRect(clip).w > 0 ? scene().PictureRect(clip)
                                                        : Rect::Around({number(whole, 3), number(whole, 4)});
      double nearest = HUGE_VAL;
      for (std::sregex_iterator it(drawing.begin(), drawing.end(), image), end; it != end; ++it) {
        const bool is_moved = number(*it, 2) <= 0 && number(*it, 3) <= 0;  // by the group round it
        if ((*it)[1] != lies.title || is_moved) continue;
        // The picture's middle, measured from the corner of the viewBox. With a viewBox of "0 0
        // 200 100", x 40 and width 20 give 50, which on an area 400 wide lies 100 from its left
        // edge.
        const double x = number(*it, 2) + number(*it, 4) / 2 - number(whole, 1);
        const double y = number(*it, 3) + number(*it, 5) / 2 - number(whole, 2);
        // A drawing may show the same picture more than once, and the nearest one counts.
        nearest = std::min(nearest, std::hypot(area.x + x * area.w / number(whole, 3) - lies.pos_x,
                                               area.y + y * area.h / number(whole, 4) - lies.pos_y));
      }
      if (nearest == HUGE_VAL) continue;  // drawn in another way
      EXPECT_LT(nearest, far) << name;
      ++compared;
    }
  }
  // The loop passes over much that it can't compare. This keeps the test from succeeding with next
  // to nothing compared, for instance when the drawings are written in another form.
  EXPECT_GT(compared, 60);
}
