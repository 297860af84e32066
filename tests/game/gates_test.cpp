// Places of interest sparkle and light up.
#include "rules/gates.h"

#include "rules/talks.h"
#include "shared/game_modes.h"
#include "story_test.h"

class GatesTest : public StoryTest {
 protected:
  // In the time of several sparkles.
  bool Sparkles() {
    // Looks every quarter of a second, as a sparkle may be gone again soon. It returns at the
    // first one seen, so a true answer takes less game time than a false one, which uses up all
    // eight seconds.
    for (double waited = 0; waited < 8; waited += 0.25) {
      Run(0.25);
      for (const std::string& child : scene().Children(Get<Rooms>().GetCurrent()))
        if (child.starts_with("gfx_g")) return true;
    }
    return false;
  }
  bool IsLit(const std::string& gate) { return scene()[gate + "_focus"].visible; }
};

TEST_F(GatesTest, ShineAsLongAsThePlayerWantsIt) {
  Start("level1", "get_gardengnome13");
  ASSERT_TRUE(Sparkles());
  app->zt_global.gamemode = custom;
  // Off comes first, since the sparkles were seen just before; on then shows that the change works
  // both ways without a new start.
  for (const bool wanted : {false, true}) {
    app->zt_global.gamemode_custom.sparkle_area = wanted;
    Get<GameModes>().UpdateGameMode();
    Run(1.5);
    EXPECT_EQ(Sparkles(), wanted);
    EXPECT_EQ(IsLit("gzz_frontarea_topiary"), wanted);
    EXPECT_TRUE(IsLit("grm_frontarea_hall")) << "doors do in any case";
    Get<Travel>().GotoRoom("rm_agency");
    Run(2);
    EXPECT_EQ(IsLit("gzz_agency_desktop"), wanted) << "elsewhere, too";
    // Back to the first room, because the next round looks for its gates there.
    Get<Travel>().GotoRoom("rm_frontarea");
    Run(2);
  }
}

TEST_F(GatesTest, RestWhileSomebodyTalks) {
  Start("level1", "get_gardengnome13");
  Get<Talks>().DialogCharacterStart("rivoru1", {"rivoru", "selvane", ""}, {}, "");
  Run(1.5);
  EXPECT_FALSE(Sparkles());
}

TEST_F(GatesTest, ADoorMayBlinkByItself) {
  Start("level1", "use_seamripper");
  const std::string door = "grm_hall_frontarea";
  Get<Gates>().GrmEventLightOn(door);
  app->platform.input().Move(MiddleOf(door));  // the pointer changes nothing
  // Both begin at the opposite end, so a light that stands still can't pass. Sixty samples cover
  // six seconds, and the exact comparisons need the light to reach both ends fully.
  double least = 1, most = 0;
  for (int i = 0; i < 60; ++i) {
    Run(0.1);
    const double light = scene()[door + "_focus"].alp;
    least = std::min(least, light);
    most = std::max(most, light);
  }
  EXPECT_EQ(least, 0);
  EXPECT_EQ(most, 1);
  // The pointer goes away first, so that the darkness below is judged without it on the door.
  app->platform.input().Move({20, 20});
  Get<Gates>().GrmEventLightOff(door);
  Run(0.2);
  EXPECT_EQ(scene()[door + "_focus"].alp, 0);
}

TEST_F(StoryTest, EscapeLeavesAWayToAnotherRoomAlone) {
  Start("level1", "use_gloves");
  Get<Travel>().GotoRoom("rm_agency");
  // Too short for the change of rooms to be over: the back key arrives in the middle of it, and
  // the two seconds in Escape let it finish.
  Run(0.2);
  Escape(2);
  EXPECT_EQ(Room(), "agency");
}
