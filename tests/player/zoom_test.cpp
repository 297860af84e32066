// Looking closer at a hidden-object scene.
#include "player/zoom.h"

#include "game/game_test.h"

// Each test starts in the same scene and reads the outcome back from it. Scale() looks the picture
// of the level up anew at every call, so it tells what a Zoom has just done.
class ZoomTest : public GameTest {
 protected:
  ZoomTest() { Start("level1", "win_hodecoration"); }

  double Scale() { return scene()["zt_level_internal"].scale_x; }
};

TEST_F(ZoomTest, ThePictureIsEnlargedAndDraggedWithoutTakingAnything) {
  player::Zoom zoom(app->platform);
  const std::string thing = "spr_hodecoration_obj_2";
  const Point before = MiddleOf(thing);
  // Zooming has not been allowed yet, so this call must change nothing. The same call after the
  // message is the one that works.
  zoom.Enlarge(2, before);
  EXPECT_EQ(Scale(), 1) << "only while something is searched for";
  app->platform.messages.Send("Command_Level_SetZoom", {{"zoom", true}});
  zoom.Enlarge(2, before);
  EXPECT_EQ(Scale(), 2);
  EXPECT_NEAR(MiddleOf(thing).x, before.x, 1) << "what the pointer is on stays there";

  EXPECT_TRUE(zoom.Press(before, false));
  // A release after a move of 50 ends a drag: the thing shifts by 50 with the picture and is not
  // taken.
  EXPECT_TRUE(zoom.Move({before.x - 50, before.y}));
  EXPECT_TRUE(zoom.Release());
  EXPECT_NEAR(MiddleOf(thing).x, before.x - 50, 1);
  EXPECT_TRUE(scene()[thing].input) << "it still lies there";

  // The drag has shifted the thing, so its place is measured again. A press at `before` would now
  // be 50 beside its middle.
  const Point now = MiddleOf(thing);
  EXPECT_TRUE(zoom.Press(now, false));
  EXPECT_TRUE(zoom.Release());
  EXPECT_FALSE(scene()[thing].input) << "a press takes it all the same";
  Get<Hints>().ShowNextStep();
  EXPECT_EQ(Scale(), 1);
}

TEST_F(ZoomTest, AFingerMaySlipWhereNothingCanBeDragged) {
  player::Zoom zoom(app->platform);
  app->platform.messages.Send("Command_Level_SetZoom", {{"zoom", true}});
  const std::string thing = "spr_hodecoration_obj_2";
  const Point at = MiddleOf(thing);
  EXPECT_TRUE(zoom.Press(at, true));
  // At scale 1 the picture has nowhere to go, so a slip of 60 does not turn the press into a drag.
  EXPECT_TRUE(zoom.Move({at.x + 60, at.y}));
  EXPECT_TRUE(zoom.Release());
  EXPECT_FALSE(scene()[thing].input) << "found where the finger went down";
}

TEST_F(ZoomTest, AFingerPullsWhatHangsInTheHandUnlessThePictureCanMove) {
  player::Zoom zoom(app->platform);
  app->platform.messages.Send("Command_Level_SetZoom", {{"zoom", true}});
  const std::string thing = "spr_hodecoration_obj_2";
  scene()[thing].drag = scene()[thing].clings = true;
  // At 1 the move is not used up and Move() answers false; at 2 it drags the picture and answers
  // true. The thing is put in the hand anew for each scale.
  for (const double scale : {1, 2}) {
    app->platform.input().StartDrag(thing);
    zoom.Enlarge(scale, {500, 300});
    zoom.Press({400, 300}, true);
    EXPECT_EQ(zoom.Move({500, 300}), scale > 1);
  }
}

TEST_F(ZoomTest, TwoFingersEnlargeWhatTheyLieOn) {
  player::Zoom zoom(app->platform);
  app->platform.messages.Send("Command_Level_SetZoom", {{"zoom", true}});
  const auto spread = [&] {
    // The fingers stand 200 apart and then 300, which gives 300 / 200 = 1.5. What the first one
    // does after the second is lifted must not count.
    zoom.Finger(1, Point{400, 300});
    zoom.Finger(2, Point{600, 300});
    zoom.Finger(2, Point{700, 300});
    zoom.Finger(2, {});
    zoom.Finger(1, Point{100, 300});
    zoom.Finger(1, {});
  };
  spread();
  EXPECT_NEAR(Scale(), 1.5, 1e-9);
  const double stands = scene()["zt_level_internal"].pos_x;
  Press("obj_int_button_menu");  // the options open over it
  // The same gesture over the open options must change neither scale nor place.
  spread();
  EXPECT_NEAR(Scale(), 1.5, 1e-9);
  EXPECT_EQ(scene()["zt_level_internal"].pos_x, stands);
}

TEST_F(ZoomTest, AFingerWhoseEndWasNeverToldIsForgotten) {
  const std::string thing = "spr_hodecoration_obj_2";
  const Point at = MiddleOf(thing);
  player::Zoom zoom(app->platform);
  app->platform.messages.Send("Command_Level_SetZoom", {{"zoom", true}});
  zoom.Finger(7, Point{400, 300});
  EXPECT_TRUE(zoom.Press(at, true));
  // Finger 7 was never lifted. If it still counted, finger 8 would form a pair with it and the
  // release would not take the thing.
  zoom.Finger(8, at);
  EXPECT_TRUE(zoom.Release());
  EXPECT_FALSE(scene()[thing].input) << "found";
}

TEST_F(ZoomTest, ASecondFingerLeavesThePictureAloneWhileTheFirstDragsAThing) {
  player::Zoom zoom(app->platform);
  app->platform.messages.Send("Command_Level_SetZoom", {{"zoom", true}});
  const std::string thing = "spr_hodecoration_obj_2";
  scene()[thing].drag = true;
  app->platform.input().StartDrag(thing);
  zoom.Finger(1, Point{400, 300});
  zoom.Finger(2, Point{600, 300});
  zoom.Finger(2, Point{700, 300});
  EXPECT_EQ(Scale(), 1);
  scene()[thing].clings = true;  // and no finger holds it
  // Both fingers are still down, so the change of `clings` alone lets the next move enlarge the
  // picture.
  zoom.Finger(2, Point{800, 300});
  EXPECT_GT(Scale(), 1);
}

TEST_F(ZoomTest, OnePictureOfASceneCanBeEnlargedAlone) {
  player::Zoom zoom(app->platform);
  Object& map = scene().Create(Kind::sprite, "spr_hodecoration_map");
  map.pos_x = 500;
  map.pos_y = 300;
  map.pos_z = 1000;
  map.draw_width = map.draw_height = 200;
  map.input = true;
  scene().Attach(map.name, "ho_hodecoration");
  app->platform.messages.Send("Command_Level_SetZoom", {{"zoom", true}, {"object", map.name}});
  // The map is 200 wide and high about its middle, so this is its corner, and a point 20 further
  // out misses it.
  const Point corner = scene().FieldMatrix(map).Map({-100, -100});
  zoom.Enlarge(2, {corner.x - 20, corner.y - 20});
  EXPECT_EQ(map.scale_x, 1) << "beside it";
  zoom.Enlarge(2, corner);
  EXPECT_EQ(map.scale_x, 2);
  EXPECT_EQ(Scale(), 1);
  EXPECT_NEAR(scene().FieldMatrix(map).Map({-100, -100}).x, corner.x, 1e-9) << "it still fills its place";
  // Forbidding the zoom also undoes it: scale and place must be those from before.
  app->platform.messages.Send("Command_Level_SetZoom", {{"zoom", false}});
  EXPECT_EQ(map.scale_x, 1);
  EXPECT_EQ(map.pos_x, 500);
}
