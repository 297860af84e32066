// What moves by itself: animations, clips, videos and timers, and the ends that the game hangs on them.
#include <limits>

#include "stage.h"

// Checks how things run in time and when their ends are called. The fixture sets up one object for
// an animation, one clip, one video and one timer; StartAll gives each half a second and an end
// that writes its name down. Tests then move time with Step or Run and take the list with Heard,
// which also empties it, so each check sees only what ended since the last one. Half a second is
// 30 steps, hence the many checks after 29 steps and one more.
class SceneTimeTest : public StageTest {
 protected:
  SceneTimeTest() {
    Make("thing");
    Make("clip", {}, "zt_level_internal", Kind::clip).length = 0.5;
    Make("video", {}, "zt_level_internal", Kind::video).length = 0.5;
    Make("timer", {}, "zt_level_internal", Kind::timer);
  }

  // One of each, all half a second long.
  void StartAll(const std::string& ending = "") {
    // The ending is added to each name, so that a test can tell the ends of two starts apart.
    scene().Animate("thing", &Properties::alp, {{0.5, Ease::linear, 0}}, Note("thing" + ending));
    scene().Play("clip", Note("clip" + ending));
    scene().Play("video", Note("video" + ending));
    scene().Arm("timer", 0.5, Note("timer" + ending));
  }

  // In the order in which StartAll starts them, because ends that fall into one step run in the
  // order of their starts.
  const Names all = {"thing", "clip", "video", "timer"};
};

TEST_F(SceneTimeTest, WhatIsStartedEndsExactlyOnceWhereverItHangs) {
  const std::pair<const char*, std::function<void(const std::string&)>> places[] = {
      {"shown", [](const std::string&) {}},
      {"hidden", [this](const std::string& name) { scene()[name].visible = false; }},
      {"parked", [this](const std::string& name) { scene().Attach(name, "room_hub"); }},
      {"detached", [this](const std::string& name) { scene().Detach(name); }}};
  for (const auto& [place, put] : places) {
    SCOPED_TRACE(place);
    // The objects are not made anew, so the changes add up: what is parked is also still hidden.
    for (const std::string& name : all) put(name);
    StartAll();
    Step(29);
    EXPECT_EQ(Heard(), Names());
    Step();
    EXPECT_EQ(Heard(), all);
    // Long enough for anything that repeats to be heard a second time.
    Run(2);
    EXPECT_EQ(Heard(), Names());
  }
}

// Hurry reaches what hangs below the named object. The animation of "piece" ends within 4 steps
// instead of 30, while "thing" outside is not affected.
TEST_F(SceneTimeTest, WhatIsInTheWayHurriesButNoStopwatch) {
  Make("place");
  Object& watch = Make("watch", {}, "place", Kind::timer);
  watch.stopwatch = watch.playing = true;
  Make("piece", {}, "place");
  for (const char* name : {"thing", "piece"})
    scene().Animate(name, &Properties::alp, {{0.5, Ease::linear, 0}}, Note(name));
  for (int i = 0; i < 4; ++i) {
    scene().Hurry("place");
    Step();
  }
  EXPECT_EQ(Heard(), Names{"piece"});
  // The stopwatch measures real time, so it shows just the four steps.
  EXPECT_NEAR(watch.time, 4 * step_time, 1e-9);
}

TEST_F(SceneTimeTest, OnlyAStopAReplacementOrADeletionCancelsTheEnd) {
  StartAll(" old");
  Step(10);
  // The old runs would have ended after 20 more steps. Nothing is heard in 29, so a replacement
  // drops the old end without calling it.
  StartAll(" new");
  Step(29);
  EXPECT_EQ(Heard(), Names());
  Step();
  EXPECT_EQ(Heard(), (Names{"thing new", "clip new", "video new", "timer new"}));

  StartAll();
  Step(10);
  // An animation is stopped by object and property, the others by name alone. All keep the value
  // they had reached.
  scene().StopAnimation("thing", &Properties::alp);
  for (const char* name : {"clip", "video", "timer"}) scene().Stop(name);
  const double alp = scene()["thing"].alp;
  const int frame = scene()["clip"].frame;
  Run(1);
  EXPECT_EQ(Heard(), Names());
  EXPECT_EQ(scene()["thing"].alp, alp);
  EXPECT_EQ(scene()["clip"].frame, frame);
  // A timer counts down, so what is left is 0.5 less the ten steps.
  EXPECT_NEAR(scene()["timer"].time, 0.5 - 10 * step_time, 1e-9);
}

TEST_F(SceneTimeTest, InactiveIsFrozenAndGoesOnFromWhereItStood) {
  MakeHolder("zone");
  for (const std::string& name : all) scene().Attach(name, "zone");
  const std::pair<const char*, bool Properties::*> switches[] = {{"inactive", &Properties::active},
                                                                 {"level paused", &Properties::paused}};
  for (const auto& [what, field] : switches) {
    SCOPED_TRACE(what);
    // The two switches work in opposite senses, active being on and paused off in normal running.
    // The normal value is read here and turned round below.
    const bool on = scene()["zone"].*field;
    StartAll();
    Step(20);
    scene()["zone"].*field = !on;
    const double alp = scene()["thing"].alp;
    Run(2);
    EXPECT_EQ(scene()["thing"].alp, alp);
    // Even a timer that is due at once waits while a holder above it is frozen.
    scene().Arm("timer", 0, Note("timer"));  // started meanwhile
    Run(2);
    EXPECT_EQ(Heard(), Names());
    scene()["zone"].*field = on;
    // With the 20 steps before the freeze this makes 29, so the late timer is heard alone and the
    // other three end with the step after.
    Step(9);
    EXPECT_EQ(Heard(), Names{"timer"});
    Step();
    EXPECT_EQ(Heard(), (Names{"thing", "clip", "video"}));
  }
}

// A looping animation and a clip without an end stand still while hidden, unlike runs with an end,
// which go on anywhere.
TEST_F(SceneTimeTest, WhatMovesForEverRestsWhereNobodySeesIt) {
  MakeHolder("zone").visible = false;
  scene().Attach("thing", "zone");
  scene().Attach("clip", "zone");
  scene()["clip"].playing = true;
  scene().Animate("thing", &Properties::alp, {{0, Ease::linear, 0}, {1, Ease::linear, 1}}, {},
                  {.loop = true});
  for (const double seen : {0.0, 0.25}) {
    SCOPED_TRACE(seen);
    scene()["zone"].visible = seen > 0;
    Step(15);
    // Only the visible 15 steps count: a quarter of a second gives alp 0.25 and frame int(7.5) =
    // 7.
    EXPECT_NEAR(scene()["thing"].alp, seen, 1e-9);
    EXPECT_EQ(scene()["clip"].frame, int(seen * frames_per_second));
  }
}

// --- Animations

TEST_F(SceneTimeTest, TheLastAnimationOfAPropertyWins) {
  scene().Animate("thing", pos_xy, {{1, Ease::linear, 60, 60}}, Note("group"));
  scene().Animate("thing", &Properties::alp, {{1, Ease::linear, 0}}, Note("other property"));
  Step(30);
  // Taking over pos_x cancels the whole group, with its end, and not just the x part. From 30 it
  // heads for 0 in a second, so after half of it x is 15.
  scene().Animate("thing", &Properties::pos_x, {{1, Ease::linear, 0}}, Note("single"));
  Step(30);
  EXPECT_NEAR(scene()["thing"].pos_x, 15, 1e-9);
  EXPECT_NEAR(scene()["thing"].pos_y, 30, 1e-9) << "the group stopped where it stood";
  EXPECT_EQ(Heard(), Names{"other property"});
  // The group in turn replaces the single animation, whose end is never heard.
  scene().Animate("thing", pos_xy, {{0.1, Ease::linear, 0, 0}}, Note("group again"));
  Run(2);
  EXPECT_EQ(Heard(), Names{"group again"});
}

// The value is there as soon as the call returns, but the end waits for the next step, so a caller
// never has its end run inside its own call. Negative lengths and NaN count as no length.
TEST_F(SceneTimeTest, AnAnimationWithoutLengthSetsItsValueNowAndEndsAtTheNextStep) {
  const double no_number = std::numeric_limits<double>::quiet_NaN();
  for (const double length : {0.0, -1.0, no_number}) {
    SCOPED_TRACE(length);
    scene()["thing"].alp = 1;
    scene().Animate("thing", &Properties::alp, {{length, Ease::smooth, 0.25}}, Note("end"));
    EXPECT_EQ(scene()["thing"].alp, 0.25);
    EXPECT_EQ(Heard(), Names());
    Step();
    EXPECT_EQ(Heard(), Names{"end"});
    EXPECT_EQ(scene()["thing"].alp, 0.25);
  }
  // Without any key the value is left alone, yet the end still comes.
  scene().Animate("thing", &Properties::alp, {}, Note("no way at all"));
  EXPECT_EQ(scene()["thing"].alp, 0.25);
  Step();
  EXPECT_EQ(Heard(), Names{"no way at all"});
}

TEST_F(SceneTimeTest, AKeyShapesTheStretchThatEndsAtIt) {
  // Halfway in time, on the way from 0 to 10: accelerating has done a quarter, decelerating three
  // quarters.
  const std::pair<Ease, double> halfway[] = {
      {Ease::linear, 5}, {Ease::accelerate, 2.5}, {Ease::decelerate, 7.5}, {Ease::smooth, 5}};
  for (const auto& [ease, value] : halfway) {
    // A start other than 0 shows that a key at time 0 replaces the value the object had.
    scene()["thing"].pos_x = 3;
    scene().Animate("thing", &Properties::pos_x, {{0, Ease::linear, 0}, {1, ease, 10}, {2, ease, 10}});
    EXPECT_EQ(scene()["thing"].pos_x, 0) << "the first key applies at once";
    Run(0.5);
    EXPECT_NEAR(scene()["thing"].pos_x, value, 1e-9);
    // Now at 1.5 seconds, between the second and third key, which are both 10.
    Run(1);
    EXPECT_EQ(scene()["thing"].pos_x, 10) << "held between equal keys";
  }
}

TEST_F(SceneTimeTest, ValuesCanBeAddedToTheStartAndGoRound) {
  scene()["thing"].pos_x = 100;
  // Keys are added to the starting 100: up to 110 at half a second and back to 100 at one. A
  // quarter second in, that is 105.
  scene().Animate("thing", &Properties::pos_x, {{0.5, Ease::linear, 10}, {1, Ease::linear, 0}}, Note("end"),
                  {.loop = true, .relative = true});
  for (int round = 0; round < 3; ++round) {
    Run(0.25);
    EXPECT_NEAR(scene()["thing"].pos_x, 105, 1e-9);
    Run(0.75);
    EXPECT_NEAR(scene()["thing"].pos_x, 100, 1e-9);
  }
  // A loop never finishes, so its end is not called.
  EXPECT_EQ(Heard(), Names());
}

TEST_F(SceneTimeTest, EndsRunInTheOrderOfTheirStartsAndEachMayStartTheNext) {
  // All three animations end in the same step. The values are set before the first end runs, so it
  // already reads y as 8.
  scene().Animate("thing", &Properties::alp, {{0.1, Ease::linear, 0}}, [this] {
    heard.push_back("first, y " + std::to_string(int(scene()["thing"].pos_y)));
    scene().Animate("thing", &Properties::alp, {{0, Ease::linear, 1}}, Note("next"));
    // This replaces the third animation before its turn, so "replaced" is not heard although it
    // was due in this step.
    scene().Animate("thing", &Properties::ang, {{0, Ease::linear, 1}});  // ended in this very step
  });
  scene().Animate("thing", &Properties::pos_y, {{0.1, Ease::linear, 8}}, Note("second"));
  scene().Animate("thing", &Properties::ang, {{0.1, Ease::linear, 8}}, Note("replaced"));
  Run(0.1);
  EXPECT_EQ(Heard(), (Names{"first, y 8", "second"}));
  // "next" has no length, but having been started inside an end it must wait for the following
  // step.
  Step();
  EXPECT_EQ(Heard(), Names{"next"});
}

// An end may remove its own object, or even the root, while it runs. Both the function being run
// and the object it refers to have to last until it returns.
TEST_F(SceneTimeTest, AnEndMayDeleteWhateverItLikes) {
  for (const std::string doomed : {"thing", "zt_level_internal", "zt_application", "zt_root"}) {
    SCOPED_TRACE(doomed);
    // The long text lies outside the string object itself, so reading it after the deletion shows
    // whether what the function captured is still alive.
    const std::string before = doomed + " still holds what it needs, in a text too long to lie inside";
    scene().Animate("thing", &Properties::alp, {{0, Ease::linear, 0}}, [this, doomed, before] {
      Object& thing = scene()["thing"];
      scene().Delete(doomed);
      // The new object is never attached, so from the second round on it is this call, not the
      // deletion above, that removes the old "thing".
      scene().Create(Kind::plain, "thing").alp = 0.5;
      // Goes to the removed object; the new one under the same name keeps its 0.5.
      thing.alp = 0.1;
      heard.push_back(before + thing.name);
    });
    scene().Animate("thing", &Properties::pos_x, {{0, Ease::linear, 0}}, Note("its end went along"));
    Step();
    EXPECT_EQ(Heard(), Names{before + "thing"});
    EXPECT_EQ(scene()["thing"].alp, 0.5);
    // The pointer must also cope with a tree whose nodes have just gone.
    input().Move({0, 0});
    Step();
  }
}

// --- Clips and videos

TEST_F(SceneTimeTest, AClipStaysOnItsLastPictureAndCanBePlayedAgain) {
  // The second round shows that a finished clip starts from frame 0 again.
  for (int time = 0; time < 2; ++time) {
    scene().Play("clip", Note("end"), "DoAnim");
    EXPECT_EQ(scene()["clip"].frame, 0);
    EXPECT_EQ(scene()["clip"].animfunc, "DoAnim");
    Run(0.2);
    EXPECT_EQ(scene()["clip"].frame, 6);
    Run(1);
    // Half a second at 30 frames a second is 15 pictures, numbered 0 to 14.
    EXPECT_EQ(scene()["clip"].frame, 14);
    EXPECT_FALSE(scene()["clip"].playing);
    EXPECT_EQ(Heard(), Names{"end"});
  }
}

TEST_F(SceneTimeTest, PlayingSwitchedOnLoopsAClipAndStartsAVideo) {
  scene()["clip"].playing = scene()["video"].playing = true;
  Run(1.2);
  EXPECT_TRUE(scene()["clip"].playing);
  // Two full rounds take 1 second; the remaining 0.2 give frame 6.
  EXPECT_EQ(scene()["clip"].frame, 6);
  EXPECT_FALSE(scene()["video"].playing);
  EXPECT_EQ(scene()["video"].frame, 14);
  scene()["clip"].playing = false;
  scene()["video"].playing = true;
  // The clip, switched off, holds its frame. The video had run to its end, so switching it on
  // starts it over: 0.1 seconds give frame 3.
  Run(0.1);
  EXPECT_EQ(scene()["clip"].frame, 6);
  EXPECT_EQ(scene()["video"].frame, 3) << "from its start again";

  scene()["clip"].playing = true;
  scene()["clip"].end_trigger = Note("end");
  Run(1);
  EXPECT_EQ(Heard(), Names{"end"}) << "with an end it plays once";
}

TEST_F(SceneTimeTest, AVideoCanBePausedAndSetBack) {
  scene().Play("video", Note("end"));
  Run(0.4);
  scene()["video"].playing = false;
  Run(1);
  EXPECT_EQ(scene()["video"].frame, 12);
  // Setting the frame moves the video back in time as well: it needs the full half second again,
  // and its end has survived the pause.
  scene()["video"].frame = 0;
  scene()["video"].playing = true;
  Run(0.4);
  EXPECT_EQ(scene()["video"].frame, 12);
  Run(0.1);
  EXPECT_EQ(Heard(), Names{"end"});
}

TEST_F(SceneTimeTest, WithoutAFileOrALengthAClipLastsAShortWhile) {
  // Create replaces the clip and the video of the fixture, and their length of 0.5 goes with them.
  scene().Create(Kind::clip, "clip").res = "assets/no such clip";
  scene().Create(Kind::video, "video");
  scene().Create(Kind::sprite, "sprite");
  for (const char* name : {"clip", "video", "sprite"}) scene().Play(name, Note(name));
  Step();
  EXPECT_EQ(Heard(), Names{"sprite"});
  // A sprite has nothing to play and ends at the first step. The clip ends at the 60th, after one
  // second, and the video some time later.
  Step(59);
  EXPECT_EQ(Heard(), Names{"clip"});
  Run(2);
  EXPECT_EQ(Heard(), Names{"video"});
}

// --- Timers

TEST_F(SceneTimeTest, ATimerFiresOnceAStepAndMayArmItselfAgain) {
  int count = 0;
  // Arming with 0 from inside the end must not fire again in the same step, or this would never
  // stop.
  const std::function<void()> again = [&] {
    ++count;
    scene().Arm("timer", 0, again);
  };
  scene().Arm("timer", 0, again);
  EXPECT_EQ(count, 0) << "never inside the call";
  Step(5);
  EXPECT_EQ(count, 5);
}

TEST_F(SceneTimeTest, ATimerCanBeHeldReadAndKeptFromItsEnd) {
  // The last argument arms the timer without letting it run; setting playing starts it.
  scene().Arm("timer", 0.5, Note("end"), false);
  Run(1);
  EXPECT_EQ(scene()["timer"].time, 0.5);
  scene()["timer"].playing = true;
  Run(0.3);
  scene()["timer"].playing = false;
  Run(1);
  EXPECT_NEAR(scene()["timer"].time, 0.2, 1e-9);
  scene()["timer"].playing = true;
  // Removing the end does not stop the countdown: the timer goes on to zero and switches itself
  // off in silence.
  scene()["timer"].end_trigger = nullptr;
  Run(0.1);
  EXPECT_NEAR(scene()["timer"].time, 0.1, 1e-9) << "runs on without its end";
  Run(1);
  EXPECT_FALSE(scene()["timer"].playing);
  EXPECT_EQ(Heard(), Names());
}

TEST_F(SceneTimeTest, AStopwatchCountsUpFromItsStart) {
  Object& watch = scene()["timer"];
  watch.stopwatch = watch.playing = true;
  // A stopwatch may start from any time: 10 and 2 seconds of running make 12, and the pause adds
  // nothing.
  watch.time = 10;
  Run(2);
  scene()["timer"].playing = false;
  Run(2);
  EXPECT_NEAR(scene()["timer"].time, 12, 1e-9);
}
