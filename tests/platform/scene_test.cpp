// Objects by name, the tree that they hang in, and where they are shown.
#include "platform/scene.h"

#include <numbers>

#include "stage.h"

using SceneTest = StageTest;

// The table pairs each node with its direct parent. All of them are active, but room_hub is not
// both visible and open to input, so what is parked there is neither shown nor pressed.
TEST_F(SceneTest, StartsWithTheNodesThatEveryLevelHas) {
  const std::pair<std::string, std::string> nodes[] = {{"zt_application", "zt_root"},
                                                       {"zt_level", "zt_application"},
                                                       {"zt_level_internal", "zt_level"},
                                                       {"room_hub", "zt_level"},
                                                       {"zt_interface", "zt_application"},
                                                       {"zt_interface_internal", "zt_interface"},
                                                       {"zt_interface_transporter", "zt_interface"}};
  for (const auto& [name, parent] : nodes) {
    EXPECT_EQ(scene().Parent(name), parent) << name;
    EXPECT_TRUE(scene()[name].active) << name;
    EXPECT_EQ(scene()[name].input && scene()[name].visible, name != "room_hub") << name;
  }
  EXPECT_EQ(scene().Children("zt_application"), (Names{"zt_level", "zt_interface"}));
  EXPECT_EQ(scene()["zt_interface_transporter"].pos_z, 700);
}

// Calls with an unknown name must do nothing at all: no exception, no new object, no end called
// and no change to "here", which takes part in many of them.
TEST_F(SceneTest, AMissingObjectIsHarmless) {
  Make("here", {10, 20});
  const size_t count = scene().Count();
  for (const std::string missing : {"gone", ""}) {
    // A write through a missing name is accepted but must not last: the reads below find zeros
    // again.
    scene()[missing].pos_x = 5;
    scene()[missing].text = "text";
    scene()[missing].visible = true;
    scene().Attach(missing, "here");
    scene().AttachInPlace(missing, "here");
    // With a missing parent "here" stays where it hangs, as the check of its parent after the loop
    // shows.
    scene().Attach("here", missing);
    scene().AttachInPlace("here", missing);
    scene().Detach(missing);
    scene().Delete(missing);
    scene().Clone(missing, "_copy", "here");
    scene().Animate(missing, pos_xy, {{0, Ease::linear, 1, 2}}, Note("end"));
    scene().Play(missing, Note("end"));
    scene().Arm(missing, 0, Note("end"));
    scene().Stop(missing);
    input().StartDrag(missing);
    // An end comes at a later step, never inside the call, so time has to pass before the empty
    // list proves anything.
    Step(2);

    const Object& read = scene()[missing];
    // Zero even for alp, which is 1 in a newly created object.
    EXPECT_TRUE(read.pos_x == 0 && read.scale_x == 0 && read.alp == 0 && read.color_r == 0 && read.time == 0);
    EXPECT_FALSE(read.visible || read.active || read.input || read.playing);
    EXPECT_EQ(read.text + scene().Parent(missing), "");
    EXPECT_FALSE(scene().Exists(missing));
    EXPECT_EQ(scene().Children(missing), Names());
    EXPECT_EQ(scene().FieldPosition(missing), Point());
    EXPECT_FALSE(scene().Overlap(missing, "here") || scene().Overlap("here", missing));
  }
  EXPECT_EQ(Heard(), Names());
  // Looking a name up must not create an entry for it.
  EXPECT_EQ(scene().Count(), count);
  EXPECT_EQ(scene().Parent("here"), "zt_level_internal");
  EXPECT_EQ(scene().FieldPosition("here"), (Point{10, 20}));
}

TEST_F(SceneTest, AnObjectIsFoundWhereverItHangs) {
  Make("parked", {}, "room_hub");
  Make("below", {}, "parked");
  Make("hidden").visible = false;
  Make("detached");
  scene().Detach("detached");
  // Detaching twice is allowed and changes nothing.
  scene().Detach("detached");
  for (const char* name : {"parked", "below", "hidden", "detached"}) {
    scene()[name].pos_x = 7;
    EXPECT_TRUE(scene().Exists(name));
    EXPECT_EQ(scene()[name].pos_x, 7) << name;
  }
}

// Create under a taken name first removes the old object with everything below it, its running
// animations and their ends. The new one starts detached and with default values.
TEST_F(SceneTest, ATakenNameGoesToTheNewObject) {
  Make("name", {5, 5}).alp = 0.5;
  Make("below", {}, "name");
  scene().Animate("name", &Properties::alp, {{0.1, Ease::linear, 0}}, Note("end"));
  EXPECT_EQ(scene().Create(Kind::sprite, "name").alp, 1);
  EXPECT_FALSE(scene().Exists("below"));
  EXPECT_EQ(scene().Parent("name"), "");
  // Well past the 0.1 seconds of the old animation, which would have brought alp to 0 had it
  // passed to the new object.
  Run(1);
  EXPECT_EQ(scene()["name"].alp, 1);
  EXPECT_EQ(Heard(), Names());
}

TEST_F(SceneTest, ADeletedObjectTakesAllBelowAlongAtOnce) {
  Make("room");
  Make("shelf", {}, "room");
  Make("clip", {}, "shelf", Kind::clip);
  Make("timer", {}, "shelf", Kind::timer);
  scene().Animate("shelf", pos_xy, {{0.1, Ease::linear, 9, 9}}, Note("animation"));
  scene().Play("clip", Note("clip"));
  // Armed with 0, the timer is due at the very next step, so only the deletion can keep it from
  // firing.
  scene().Arm("timer", 0, Note("timer"));
  scene().Delete("room");
  for (const char* name : {"room", "shelf", "clip", "timer"}) EXPECT_FALSE(scene().Exists(name)) << name;
  Run(2);
  EXPECT_EQ(Heard(), Names());
}

// Attach keeps the object's own numbers, so it jumps on the screen; AttachInPlace keeps the place
// on the screen and works out new numbers.
TEST_F(SceneTest, AttachingMovesAnObjectAndKeepsItsNumbers) {
  Make("left", {100, 0});
  Make("right", {500, 0}).scale_x = 2;
  Make("piece", {10, 20}, "left").pos_z = 3;
  scene().Attach("piece", "right");
  EXPECT_EQ(scene().Children("left"), Names());
  // The new parent's scale applies: 500 + 10 * 2 = 520.
  EXPECT_EQ(scene().FieldPosition("piece"), (Point{520, 20}));
  EXPECT_EQ(scene()["piece"].pos_x, 10);
  EXPECT_EQ(scene()["piece"].pos_z, 3);

  scene().AttachInPlace("piece", "left");
  EXPECT_EQ(scene().FieldPosition("piece"), (Point{520, 20}));
  // 520 - 100 = 420, counted from "left".
  EXPECT_EQ(scene()["piece"].pos_x, 420);

  Make("deep", {}, "piece");
  // "deep" hangs below "left" by way of "piece", so the call is ignored and "left" keeps its
  // parent.
  scene().Attach("left", "deep");  // would make a ring
  EXPECT_EQ(scene().Parent("left"), "zt_level_internal");
}

TEST_F(SceneTest, SiblingsLieByOrderThenByAge) {
  for (const char* name : {"a", "b", "c", "d"}) Make(name);
  scene()["b"].pos_z = 5;
  // Attaching to the same parent again makes "a" the youngest, so it moves behind "c" and "d".
  scene().Attach("a", "zt_level_internal");
  const auto drawn = [this] {
    Names names;
    for (const Object* object : scene().InOrder(scene()["zt_level_internal"])) names.push_back(object->name);
    return names;
  };
  EXPECT_EQ(drawn(), (Names{"c", "d", "a", "b"}));
  scene()["d"].pos_z = -1;
  EXPECT_EQ(drawn(), (Names{"d", "c", "a", "b"}));

  // Children ignores pos_z and tells the order of attaching only.
  EXPECT_EQ(scene().Children("zt_level_internal"), (Names{"b", "c", "d", "a"})) << "as attached";
  for (const std::string& name : scene().Children("zt_level_internal")) scene().Delete(name);
  EXPECT_EQ(drawn(), Names());
}

TEST_F(SceneTest, ACloneIsTheWholeSubtreeUnderNewNames) {
  Make("frame", {3, 4});
  Make("button", {5, 6}, "frame").event_mdown = Note("press");
  Make("glow", {}, "button");
  // The suffix goes to every name in the subtree, and the third argument is the parent of the
  // copy's root.
  scene().Clone("frame", "_copy", "zt_interface_internal");
  EXPECT_EQ(scene().Parent("frame_copy"), "zt_interface_internal");
  EXPECT_EQ(scene().Parent("button_copy"), "frame_copy");
  EXPECT_EQ(scene().Parent("glow_copy"), "button_copy");
  // The places inside the copy are kept: (3 + 5, 4 + 6).
  EXPECT_EQ(scene().FieldPosition("button_copy"), (Point{8, 10}));
  // The handler was copied along with the object and is called directly here, without a pointer.
  scene()["button_copy"].event_mdown({});
  EXPECT_EQ(Heard(), Names{"press"});
  EXPECT_EQ(scene().Parent("button"), "frame");
}

TEST_F(SceneTest, AnObjectCanBeClonedUnderItself) {
  Make("tree");
  Make("branch", {}, "tree");
  // The new parent is itself part of what is copied. The copy must hold the tree as it was before,
  // or it would contain itself without end.
  scene().Clone("tree", "_copy", "branch");
  EXPECT_EQ(scene().Children("branch"), Names{"tree_copy"});
  EXPECT_EQ(scene().Children("tree_copy"), Names{"branch_copy"});
  EXPECT_EQ(scene().Children("branch_copy"), Names());
}

// The new names part_x and frame_x are already taken inside the original. Everything has to be
// copied before anything is replaced, or the old part_x would be lost before its turn.
TEST_F(SceneTest, ACloneReplacesWhatHasItsNameEvenAPartOfTheOriginal) {
  Make("frame");
  Make("part", {1, 0}, "frame");
  Make("part_x", {2, 0}, "frame");
  Make("frame_x", {3, 0}, "part_x");
  scene().Clone("frame", "_x", "zt_level_internal");
  EXPECT_EQ(scene().Children("frame"), Names{"part"});
  EXPECT_EQ(scene().Children("frame_x"), (Names{"part_x", "part_x_x"}));
  // This is the copy of "part"; the copy of the old part_x, with its 2, is now called part_x_x.
  EXPECT_EQ(scene()["part_x"].pos_x, 1);
  EXPECT_EQ(scene()["part_x_x"].pos_x, 2);
  EXPECT_EQ(scene().Children("part_x_x"), Names{"frame_x_x"});
}

TEST_F(SceneTest, PlacesFollowAllThatIsAbove) {
  // The numbers of zt_application must not enter into FieldPosition.
  scene()["zt_application"].pos_x = 99;  // the window does the fitting
  scene()["zt_application"].scale_x = 3;
  Make("zone", {500, 300}).ang = std::numbers::pi / 2;
  scene()["zone"].scale_x = -2;
  Make("thing", {10, 0}, "zone");
  // Scale comes before the turn: (10, 0) becomes (-20, 0), and a quarter turn makes that (0, 20),
  // so the place is (500, 300 + 20).
  const Point place = scene().FieldPosition("thing");
  EXPECT_NEAR(place.x, 500, 1e-9);
  EXPECT_NEAR(place.y, 320, 1e-9) << "mirrored, then turned counter-clockwise";

  Make("other", {400, 300});
  EXPECT_NEAR(scene().PositionIn("thing", "other").x, 100, 1e-9);
  // The way back through turn and scale: "other" lies 100 to the left of "zone", which is -100
  // along the zone's own y.
  EXPECT_NEAR(scene().PositionIn("other", "zone").y, -100, 1e-9);
}

// Both objects are 100 x 100 with their middles 100 apart, so they just touch at x = 50. Each case
// changes "a" a little from there.
TEST_F(SceneTest, ThingsOverlapAsTheyAreShown) {
  struct Case {
    const char* what;
    Action change;
    bool overlap;
  };
  const Case cases[] = {
      {"side by side, edges touching", [] {}, false},
      {"nearer", [this] { scene()["a"].pos_x = 1; }, true},
      {"larger", [this] { scene()["a"].scale_x = 1.1; }, true},
      {"turned, with a corner inside", [this] { scene()["a"].ang = std::numbers::pi / 4; }, true},
      {"the press area counts", [this] { scene()["a"].inputrect = Rect{0, 0, 60, 10}; }, true},
      {"which may be smaller than the picture",
       [this] {
         // The press area now ends at 40 + 5 = 45, short of 50, though the picture would reach 90.
         scene()["a"].pos_x = 40;
         scene()["a"].inputrect = Rect{-5, -5, 10, 10};
       },
       false},
      {"unseen and untouchable",
       [this] {
         // Neither visibility, input nor alp matters for overlapping, only the place does.
         Object& a = scene()["a"];
         a.pos_x = 50;
         a.visible = a.input = false;
         a.alp = 0;
       },
       true},
      {"detached",
       [this] {
         // Exactly on top of "b", so only the detaching can explain the result; the next two cases
         // do the same.
         scene()["a"].pos_x = 100;
         scene().Detach("a");
       },
       false},
      {"in a room that is not shown",
       [this] {
         scene()["a"].pos_x = 100;
         MakeHolder("room", "room_hub");
         scene().Attach("a", "room");
       },
       false},
      {"shrunk to nothing",
       [this] {
         scene()["a"].pos_x = 100;
         scene()["a"].scale_x = scene()["a"].scale_y = 0;
       },
       false}};
  for (const Case& c : cases) {
    // Make replaces both objects each time, so no case inherits the changes of the one before.
    Make("a", {0, 0});
    Make("b", {100, 0});
    c.change();
    EXPECT_EQ(scene().Overlap("a", "b"), c.overlap) << c.what;
    EXPECT_EQ(scene().Overlap("b", "a"), c.overlap) << c.what;
  }
}
