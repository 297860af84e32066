// The widgets' registry and what they share: layers, locks, the back key, frames, edges and remarks.
#include "test_level.h"

namespace {

// A panel without objects in any file; says what becomes of it.
class Probe : public Panel {
 public:
  using Panel::Panel;

 protected:
  // The end goes along with the fade and so runs only when the fade is complete. A fade that
  // another one replaces must never report its end.
  void ShowAnim(Action end) override { Fade(1, std::move(end)); }
  void HideAnim(Action end) override { Fade(0, std::move(end)); }
  // The tests read these lines back through Moments(), where this one appears as "int_shelf open".
  void Opened() override { platform.Log("> " + name + " open"); }
  void Closed() override { platform.Log("> " + name + " closed"); }

 private:
  void Fade(double alp, Action end) {
    scene.Animate(name, &Properties::alp, {{0.3, Ease::linear, alp}}, std::move(end));
  }
};

// Keeps to the left edge of the screen.
class EdgeProbe : public Widget {
 public:
  explicit EdgeProbe(Hub& hub) : Widget(hub) { DIRECTION = -1; }
  // The position for the narrow screen; the wide one must move it further left.
  void Init() override { scene.Create(Kind::plain, name + "_impl").pos_x = -94; }
};

}  // namespace

// These instantiations tie a class to a widget name, so that WidgetAdd can make it from the name
// alone. A name without one, such as "int_nothing", ends up in the log.
template struct Registered<Probe, "int_shelf">;
template struct Registered<Probe, "int_lamp">;
template struct Registered<Probe, "int_film">;
template struct Registered<EdgeProbe, "int_edge">;

class InterfaceTest : public LevelTest {
 protected:
  Interface& ui() { return Get<Interface>(); }
  // The result of Find is dereferenced unchecked, so the widget must have been added before.
  Probe& panel(const std::string& name) { return *hub().Find<Probe>(name); }
  // Asks what the pointer would hit, without pressing. The pointer first goes far off the screen,
  // so that the answer comes from a fresh move onto the object and not from an earlier hover.
  bool CanPress(const std::string& object) {
    app->platform.input().Move({-1e4, 0});
    app->platform.input().Move(MiddleOf(object));
    return app->platform.input().Hovered() == object;
  }
};

TEST_F(InterfaceTest, WidgetsLieInLayers) {
  ui().WidgetAdd("int_shelf", 30);
  EXPECT_EQ(scene()["int_shelf"].pos_z, 30);
  // Without a layer each lies over all that were added before.
  ui().WidgetAdd("int_lamp");
  ui().WidgetAdd("int_film");
  EXPECT_EQ(scene()["int_film"].pos_z, scene()["int_lamp"].pos_z + 1);
  ui().WidgetAdd("int_nothing");
  EXPECT_TRUE(WasLogged("int_nothing"));
}

// Each Held is one share in the lock, and input comes back only when the last share is gone.
TEST_F(InterfaceTest, TheLockLastsAsLongAsSomebodyHoldsIt) {
  Object& thing = scene().Create(Kind::plain, "obj_hall_thing");
  thing.inputrect = Rect{300, 300, 50, 50};
  scene().Attach("obj_hall_thing", "rm_hall");
  ASSERT_TRUE(CanPress("obj_hall_thing"));
  int_lock::Held one = Get<int_lock>().Hold(), other = Get<int_lock>().Hold();
  one = nullptr;
  EXPECT_FALSE(CanPress("obj_hall_thing"));
  other = nullptr;
  EXPECT_TRUE(CanPress("obj_hall_thing"));

  // It goes with the callback that carries it, also when that never runs.
  const auto play = [this] {
    // The empty callback owns the share through its capture, so destroying the callback has to
    // free the lock just as running it does.
    scene().Animate("obj_hall_thing", &Properties::alp, {{1, Ease::linear, 0.5}},
                    [lock = Get<int_lock>().Hold()] {});
  };
  // The animation lasts one second and is met at its half: it runs out, is stopped, or goes with
  // its object. Deleting comes last because the object is needed until then.
  for (const Action& end : std::vector<Action>{
           [this] { Run(1.1); }, [this] { scene().StopAnimation("obj_hall_thing", &Properties::alp); },
           [this] { scene().Delete("obj_hall_thing"); }}) {
    play();
    Run(0.5);
    EXPECT_TRUE(Get<int_lock>().IsLocked());
    end();
    Run(0.1);
    EXPECT_FALSE(Get<int_lock>().IsLocked());
  }
  other = Get<int_lock>().Hold();
  // The share was taken from the old level's lock. Letting it go afterwards must neither fail nor
  // disturb the lock of the new level.
  Start();  // it may outlive its level
  other = nullptr;
  EXPECT_FALSE(Get<int_lock>().IsLocked());
}

TEST_F(InterfaceTest, TheBackKeyClosesWhatLiesOnTop) {
  for (const char* name : {"int_shelf", "int_film", "int_lamp"}) {
    ui().WidgetAdd(name);
    panel(name).Show();
    panel(name).Show();  // asked for twice, it still closes once
  }
  EXPECT_EQ(ui().GetIntShown(), "int_lamp");
  // A paused panel keeps its place in the list but is passed over, so the next one below answers.
  scene()["int_lamp"].paused = true;  // it waits while the player looks at something else
  EXPECT_EQ(ui().GetIntShown(), "int_film");
  scene()["int_lamp"].paused = false;
  // The shelf is closed out of turn and has to leave the list from beneath the others. Otherwise
  // the third HideInt() below would return it instead of "".
  panel("int_shelf").Hide();
  EXPECT_EQ(ui().HideInt(), "int_lamp");
  EXPECT_EQ(ui().HideInt(), "int_film");
  EXPECT_EQ(ui().HideInt(), "");

  // Names entered directly are counted, unlike a panel that is shown twice: two entries less one
  // still leave the window open.
  ui().AddIntToList("int_window");  // one entry for each window
  ui().AddIntToList("int_window");
  ui().RemoveIntFromList("int_window");
  EXPECT_EQ(ui().GetIntShown(), "int_window");
}

TEST_F(InterfaceTest, APanelTakesInputOnlyWhileItIsOpenAndCanBeTurnedBack) {
  ui().WidgetAdd("int_shelf");
  Probe& shelf = panel("int_shelf");
  const Object& node = scene()["int_shelf"];
  shelf.Show();
  Run(0.2);
  EXPECT_FALSE(node.input);
  shelf.Hide();
  Run(0.1);
  shelf.Show();
  // By now 0.55 seconds have passed since the first Show(). Its end was due at 0.3 and that of
  // Hide() at 0.5, and neither may be reported. The last fade has run 0.25 of its 0.3 seconds, so
  // it isn't open yet either.
  Run(0.25);
  EXPECT_EQ(Moments(), Lines{}) << "an end that was overtaken doesn't count";
  Run(0.1);
  EXPECT_EQ(Moments(), Lines{"int_shelf open"});
  EXPECT_TRUE(node.input);
  shelf.Hide();
  // Input ends with the call to Hide(), not with the end of the fade, so a panel that is going
  // can't be pressed.
  EXPECT_FALSE(node.input);
  Run(0.35);
  // Moments() gives only what was logged since it was last asked, so the opening isn't repeated
  // here.
  EXPECT_EQ(Moments(), Lines{"int_shelf closed"});
}

TEST_F(InterfaceTest, WidgetsFadeAsLastAsked) {
  ui().WidgetAdd("int_shelf");
  const Object& shelf = scene()["int_shelf"];
  ui().WidgetSetVisible("int_shelf", false, true);
  // Half the way after 0.3 seconds: a fade without a time of its own takes about 0.6. The widget
  // must stay visible until it is over.
  Run(0.3);
  EXPECT_NEAR(shelf.alp, 0.5, 0.02);
  EXPECT_TRUE(shelf.visible);
  ui().WidgetSetVisible("int_shelf", true, true, 0.3);
  Run(1);
  EXPECT_TRUE(shelf.visible && shelf.alp == 1);
  // A change without a fade has to end the fade begun just before, or that one would bring the
  // widget back.
  ui().WidgetSetVisible("int_shelf", true, true);
  ui().WidgetSetVisible("int_shelf", false);
  Run(1);
  EXPECT_TRUE(!shelf.visible && shelf.alp == 0);
}

TEST_F(InterfaceTest, AWidgetKeepsToItsEdgeOfTheScreen) {
  ui().WidgetAdd("int_edge");
  const Object& look = scene()["int_edge_impl"];
  // The narrow mode is set first, so that the start doesn't depend on the mode the test begins in.
  // The wide one then moves the widget 171 to the left, from -94 to -265.
  app->platform.SetScreenMode(false, false);
  EXPECT_EQ(look.pos_x, -94);
  app->platform.SetScreenMode(false, true);
  EXPECT_EQ(look.pos_x, -265);
}

// A frame is a grid of four by four points around its middle. In the first case the width of 300
// gives edges at -150 and 150, and corners 79 wide put the inner columns at -71 and 71.
TEST_F(InterfaceTest, FramesStretchBetweenTheirCorners) {
  struct Case {
    FrameGrid frame;
    std::array<double, 4> columns, rows;
    Size area;
  };
  // In the second case the corners need 79 + 2 + 79 = 160 across and 40 + 2 + 40 = 82 down, so the
  // frame grows to that. In the third the points are cut to whole numbers, 250 and 50, while the
  // area stays 501 by 101.
  const Case cases[] = {
      {{300, 200, 79, 40, 2, 2}, {-150, -71, 71, 150}, {-100, -60, 60, 100}, {300, 200}},
      {{100, 10, 79, 40, 2, 2}, {-80, -1, 1, 80}, {-41, -1, 1, 41}, {160, 82}},  // no room for the corners
      {{501, 101, 10, 10, 2, 2}, {-250, -240, 240, 250}, {-50, -40, 40, 50}, {501, 101}},
  };
  scene().Create(Kind::grid, "grd_box");
  scene().Create(Kind::plain, "pnt_box_rgt_top");
  const Object &grid = scene()["grd_box"], &corner = scene()["pnt_box_rgt_top"];
  for (const Case& c : cases) {
    Get<Interface>().FrameGridSet("box", c.frame);
    // This has to stop the test, since the loops below read up to index 15.
    ASSERT_EQ(grid.vertices.size(), 16u);
    for (int row = 0; row < 4; ++row)
      for (int column = 0; column < 4; ++column)
        EXPECT_EQ(grid.vertices[4 * row + column], (Point{c.columns[column], c.rows[row]}));
    EXPECT_TRUE(grid.inputrect->x == -c.area.w / 2 && grid.inputrect->w == c.area.w);
    EXPECT_TRUE(grid.inputrect->y == -c.area.h / 2 && grid.inputrect->h == c.area.h);
    EXPECT_TRUE(corner.pos_x == c.area.w / 2 && corner.pos_y == -c.area.h / 2);
  }
}

TEST_F(InterfaceTest, AFrameGrowsWithItsContentAsItsLookAllows) {
  // The border is added to the content, then the limits apply: 300 + 50 is 350, which a minimum of
  // 420 raises and a maximum of 320 cuts. Equal limits make a fixed size, and where they
  // contradict each other, as in the last line, the maximum wins.
  EXPECT_EQ((GridRule{.border = 50, .min = 420, .max = 420}).SizeFor(300), 420);
  EXPECT_EQ((GridRule{.border = 50, .min = 200}).SizeFor(100), 200);
  EXPECT_EQ((GridRule{.border = 50, .min = 200}).SizeFor(300), 350);
  EXPECT_EQ((GridRule{.border = 50, .max = 320}).SizeFor(300), 320);
  EXPECT_EQ((GridRule{.min = 400, .max = 300}).SizeFor(100), 300);
}

TEST_F(InterfaceTest, AGlowThatTurnsBackTakesOnlyTheWayItHasCome) {
  Get<Travel>().GotoSubRoom("zz_desk");
  Run(0.6);
  const std::string button = "obj_int_frame_subroom_button_zz_desk";
  const Object& glow = scene()["spr_int_frame_subroom_button_focus_zz_desk"];
  app->platform.input().Move(MiddleOf(button));
  EXPECT_EQ(app->platform.cursor.kind, 4);
  Run(0.1);
  // Copied as a number, because glow is a reference and goes on changing.
  const double reached = glow.alp;
  EXPECT_GT(reached, 0.3);
  EXPECT_LT(reached, 0.7);
  app->platform.input().Move({10, 10});
  // The full way takes 0.3 seconds, so the way back takes that times the part reached. From 0.5 it
  // is 0.15 seconds: at 0.12 some glow must be left, at 0.17 none.
  Run(0.3 * reached - 0.03);
  EXPECT_GT(glow.alp, 0);
  Run(0.05);
  EXPECT_EQ(glow.alp, 0);
  // The zone closes under the pointer.
  Press(button);
  // The pointer hasn't moved since the press, so the cursor must change because the button is gone
  // from under it.
  EXPECT_NE(app->platform.cursor.kind, 4);
}

class RemarksTest : public InterfaceTest {
 protected:
  RemarksTest() { Get<Interface>().WidgetAdd("int_blackbartext", 1480); }

  // What can be read now; "" while the bar is out of view.
  std::string Remark() {
    // The text object keeps its text while the bar is hidden, so its place on the screen decides
    // whether it can be read.
    const bool in_view = scene().FieldPosition("txt_int_blackbartext").y > -60;
    return in_view ? scene()["txt_int_blackbartext"].text : "";
  }
  void PressBar() { PressAt({600, 20}); }
};

TEST_F(RemarksTest, OneRemarkMakesWayForTheNext) {
  Get<int_blackbartext>().BBTShow("one");
  Run(0.2);
  PressBar();  // the bar is still coming
  Run(5);
  EXPECT_EQ(Remark(), "one");
  Get<int_blackbartext>().BBTShow("two");
  Run(0.1);
  Get<int_blackbartext>().BBTShow("three");
  EXPECT_EQ(Remark(), "one") << "the text changes out of view";
  // 0.32 seconds after "two" was asked for, the bar is out of view. It comes back with "three"
  // alone, because the later remark replaced the one that was waiting.
  Run(0.22);
  EXPECT_EQ(Remark(), "");
  Run(0.3);
  EXPECT_EQ(Remark(), "three");
  PressBar();
  Run(0.4);
  EXPECT_EQ(Remark(), "");
}

TEST_F(RemarksTest, ARemarkGoesWithAPressThatNothingElseTakes) {
  Get<int_blackbartext>().BBTShow("one");
  for (int press = 0; press < 3; ++press) {
    Run(0.35);
    PressAt({600, 400});
    // Asking for the same words straight after the press must keep them in view, however often it
    // is repeated.
    Get<int_blackbartext>().BBTShow("one");
    EXPECT_EQ(Remark(), "one") << "nobody has read it yet";
  }
  Run(2);
  // A press while the lock is held doesn't count as reading. The same press at the same spot sends
  // the remark away once the lock is free.
  int_lock::Held busy = Get<int_lock>().Hold();
  PressAt({600, 400});
  busy = nullptr;
  Run(1);
  EXPECT_EQ(Remark(), "one") << "the player had to wait";
  PressAt({600, 400});
  Run(1);
  EXPECT_EQ(Remark(), "");
}

TEST_F(RemarksTest, ARemarkCanBeTakenBackAtAnyMoment) {
  // Taking back a remark when none is shown must do no harm to the next one.
  Get<int_blackbartext>().BBTHide();
  Get<int_blackbartext>().BBTShow("one");
  Run(0.4);
  Get<int_blackbartext>().BBTShow("two");
  // "two" is still waiting for the bar to go up, and it has to be dropped along with "one", or it
  // would come down later.
  Get<int_blackbartext>().BBTHide();
  Run(1);
  EXPECT_EQ(Remark(), "");
  Get<int_blackbartext>().BBTShow("three");
  Run(0.4);
  Get<int_blackbartext>().BBTHide();
  // After 0.1 seconds the bar is still partly in view. Unlike a remark that replaces another, one
  // that follows BBTHide() changes the text at once and turns the bar back.
  Run(0.1);
  Get<int_blackbartext>().BBTShow("four");  // comes down from where the bar stands
  EXPECT_EQ(Remark(), "four");
  Run(0.4);
  EXPECT_EQ(Remark(), "four");
  PressBar();
  Run(0.4);
  EXPECT_EQ(Remark(), "");
}
