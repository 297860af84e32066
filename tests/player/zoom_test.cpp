// Looking closer at a hidden-object scene.
#include "player/zoom.h"

#include "game/game_test.h"

class ZoomTest : public GameTest {
 protected:
  ZoomTest() { Start("level1", "win_hodecoration"); }

  double Scale() { return scene()["zt_level_internal"].scale_x; }
};

TEST_F(ZoomTest, ThePictureIsEnlargedAndDraggedWithoutTakingAnything) {
  player::Zoom zoom(app->platform);
  const std::string thing = "spr_hodecoration_obj_2";
  const Point before = MiddleOf(thing);
  zoom.Enlarge(2, before);
  EXPECT_EQ(Scale(), 1) << "only while something is searched for";
  app->platform.messages.Send("Command_Level_SetZoom", {{"zoom", true}});
  zoom.Enlarge(2, before);
  EXPECT_EQ(Scale(), 2);
  EXPECT_NEAR(MiddleOf(thing).x, before.x, 1) << "what the pointer is on stays there";

  EXPECT_TRUE(zoom.Press(before, false));
  EXPECT_TRUE(zoom.Move({before.x - 50, before.y}));
  EXPECT_TRUE(zoom.Release({before.x - 50, before.y}));
  EXPECT_NEAR(MiddleOf(thing).x, before.x - 50, 1);
  EXPECT_TRUE(scene()[thing].input) << "it still lies there";

  const Point now = MiddleOf(thing);
  EXPECT_TRUE(zoom.Press(now, false));
  EXPECT_FALSE(zoom.Release(now));
  EXPECT_FALSE(scene()[thing].input) << "a press takes it all the same";
  Get<Hints>().ShowNextStep();
  EXPECT_EQ(Scale(), 1);
}

TEST_F(ZoomTest, TwoFingersEnlargeIt) {
  player::Zoom zoom(app->platform);
  app->platform.messages.Send("Command_Level_SetZoom", {{"zoom", true}});
  zoom.Finger(1, Point{400, 300});
  zoom.Finger(2, Point{600, 300});
  zoom.Finger(2, Point{700, 300});
  EXPECT_NEAR(Scale(), 1.5, 1e-9);
  zoom.Finger(2, {});
  zoom.Finger(1, Point{100, 300});
  EXPECT_NEAR(Scale(), 1.5, 1e-9);
}
