// Playing clips, typing texts, and doing things later.
#include "test_level.h"

class TimingTest : public LevelTest {
 protected:
  // The base constructor has already started the level, so rm_hall exists and the clip and the
  // text can be attached to it. The clip lasts one second, and the times in the tests count on
  // that.
  TimingTest() {
    Object& clip = Make(Kind::clip, "anm_hall_door");
    clip.length = 1;
    app->platform.scene().Create(Kind::text, "txt_hall_sign");
    scene().Attach("txt_hall_sign", "rm_hall");
  }

  Object& Make(Kind kind, const std::string& name) {
    scene().Create(kind, name);
    scene().Attach(name, "rm_hall");
    return scene()[name];
  }

  // Writes down that something has ended.
  Action Note(const std::string& what) {
    // The label is copied into the action, which may run long after Note has returned. The list is
    // reached through the test itself.
    return [this, what] { ended.push_back(what); };
  }

  Lines ended;
};

TEST_F(TimingTest, AClipPlaysOnceAndThenGoesOn) {
  // A clip that doesn't exist must not hold up the story: its end action runs at once, and its
  // sound is left out.
  Get<Timing>().AnimPlay("anm_hall_gone", Note("missing"), "aud_gone");
  EXPECT_EQ(ended, Lines{"missing"}) << "inside the call";
  EXPECT_FALSE(WasLogged("aud_gone"));
  // Neither a clip nor an end action: the call must simply return.
  Get<Timing>().AnimPlay("anm_hall_gone");

  const Object& clip = scene()["anm_hall_door"];
  // A clip hidden with alp 0 is made fully visible when it plays, while one that is half
  // transparent stays so.
  for (const auto& [before, after] : {std::pair{0.0, 1.0}, {0.5, 0.5}}) {
    ended.clear();
    scene()["anm_hall_door"].alp = before;
    Get<Timing>().AnimPlay("anm_hall_door", Note("replaced"));
    Run(0.5);
    // Played again half-way, the clip starts over and forgets its first end action. That one would
    // have come at 1.0 s and the new one comes at 1.5 s, so at 1.4 s nothing has ended yet, and
    // later there is just "played".
    Get<Timing>().AnimPlay("anm_hall_door", Note("played"));
    EXPECT_EQ(clip.alp, after);
    Run(0.9);
    EXPECT_EQ(ended, Lines{});
    Run(1.5);
    EXPECT_EQ(ended, Lines{"played"});
  }
}

TEST_F(TimingTest, AClipsSoundIsOneOfTheChapterUnlessItNamesItsFolder) {
  Listen();
  // A bare name is looked for in the folder of the current level, a name with a folder is taken
  // from assets, and an empty name plays nothing.
  const std::pair<const char*, Lines> cases[] = {{"aud_door", {"sfx assets/audio/test_level/aud_door"}},
                                                 {"audio/aud_door", {"sfx assets/audio/aud_door"}},
                                                 {"", {}}};
  for (const auto& [sound, played] : cases) {
    Run(0.2);
    heard.sounds.clear();
    Get<Timing>().AnimPlay("anm_hall_door", {}, sound);
    EXPECT_EQ(heard.sounds, played) << sound;
  }
}

TEST_F(TimingTest, DelaysRunSideBySideUnlessTheyShareAName) {
  // The three are asked for in the order half, fifth, next step, and must end in the order of
  // their times. Even a delay of 0 waits for the next step, so that a caller can finish its own
  // work first.
  Get<Timing>().DelayFunc(0.5, Note("half"));
  Get<Timing>().DelayFunc(0.2, Note("fifth"));
  Get<Timing>().DelayFunc(0, Note("next step"));
  EXPECT_EQ(ended, Lines{}) << "never inside the call";
  Run(1);
  EXPECT_EQ(ended, (Lines{"next step", "fifth", "half"}));

  ended.clear();
  Get<Timing>().DelayFunc(1, Note("replaced"), "", "tmr_door");
  Run(0.2);
  // The same name replaces the first delay, which was due at 1.0 s. At 1.15 s nothing has ended;
  // "door" comes at 1.2 s. Its action starts a delay under the very name that is just ending, and
  // the clearing away of the old one must not take the new one with it.
  Get<Timing>().DelayFunc(
      1,
      [this] {
        ended.push_back("door");
        Get<Timing>().DelayFunc(0.1, Note("door again"), "", "tmr_door");
      },
      "anm_hall_door", "tmr_door");
  Run(0.95);
  EXPECT_EQ(ended, Lines{});
  Run(1);
  EXPECT_EQ(ended, (Lines{"door", "door again"}));
  EXPECT_FALSE(scene().Exists("tmr_door"));

  // The third argument names a parent. Deleting the parent drops the delay, so the list keeps its
  // two entries.
  Get<Timing>().DelayFunc(0.1, Note("gone with its parent"), "anm_hall_door");
  scene().Delete("anm_hall_door");
  Run(1);
  EXPECT_EQ(ended.size(), 2u);
}

TEST_F(TimingTest, TheSharedTimerRunsWhatItWasGivenLast) {
  Get<Timing>().PlayTimer(Note("replaced"));
  // There is one shared timer, so the second call takes the place of the first. It runs out
  // between 0.28 and 0.38 s after that.
  Get<Timing>().PlayTimer(Note("last"));
  Run(0.28);
  EXPECT_EQ(ended, Lines{});
  Run(0.1);
  Get<Timing>().PlayTimer(Note("stopped"));
  // Stopping the timer also drops the action that it was given.
  Get<Timing>().StopTimer();
  Run(1);
  EXPECT_EQ(ended, Lines{"last"});
}

TEST_F(TimingTest, ATextIsTypedLetterByLetterInTheTimeGiven) {
  const Object& sign = scene()["txt_hall_sign"];
  // Thirteen letters in 1.3 s make 0.1 s for each, the first at once. At 0.45 s there are 1 + 4
  // letters, at 0.75 s there are 1 + 7. At 1.25 s all of them stand there, but the last still has
  // its time, so the end comes at 1.3 s. Some of the letters take two bytes, so counting bytes
  // would cut the text in the wrong places.
  Get<Timing>().PrintText("txt_hall_sign", "Жанна, ça va?", 1.3, Note("typed"));
  EXPECT_EQ(sign.text, "Ж");
  Run(0.45);
  EXPECT_EQ(sign.text, "Жанна");
  Run(0.3);
  EXPECT_EQ(sign.text, "Жанна, ç");
  Run(0.5);
  EXPECT_EQ(ended, Lines{});
  Run(0.1);
  EXPECT_EQ(ended, Lines{"typed"});
  EXPECT_EQ(sign.text, "Жанна, ça va?");

  // More letters than the clock has steps.
  const std::string letters(200, 'x');
  // At 0.01 s a letter, one step may have to add several. Half of the time must show about half of
  // the text, and the end must come neither before 1.95 s nor after 2.05 s.
  Get<Timing>().PrintText("txt_hall_sign", letters, 2, Note("long"));
  Run(1);
  EXPECT_NEAR(double(sign.text.size()), 100, 2);
  Run(0.95);
  EXPECT_EQ(ended.size(), 1u);
  Run(0.1);
  EXPECT_EQ(ended.size(), 2u);
}

TEST_F(TimingTest, ATypedTextCanBeCompletedAtOnce) {
  const Object& sign = scene()["txt_hall_sign"];
  Get<Timing>().PrintText("txt_hall_sign", "window_title", 3,
                          [this] { Get<Timing>().PrintText("txt_hall_sign", "and more", 0.8); });
  EXPECT_EQ(sign.text, "T") << "of its text, not of its id";
  // Completing the first text runs its end action inside the call. That starts typing "and more",
  // of which just the first letter can be seen.
  Get<Timing>().ShowText("txt_hall_sign");
  EXPECT_EQ(sign.text, "a") << "the end may type the next one";
  Get<Timing>().ShowText("txt_hall_sign");
  // With nothing left to type, a further call changes nothing.
  Get<Timing>().ShowText("txt_hall_sign");
  EXPECT_EQ(sign.text, "and more");
  EXPECT_FALSE(sign.disprawtext);
  // An empty text has nothing to wait for: it ends inside the call, whatever time it is given.
  Get<Timing>().PrintText("txt_hall_sign", "", 1, Note("empty"));
  EXPECT_EQ(ended, Lines{"empty"});
}

TEST_F(TimingTest, AClipCanStartLaterWhileThePlayerWaits) {
  // Unlike AnimPlay, this doesn't run the end action of a missing clip, as "missing" doesn't turn
  // up in the list below. Nor may it lock the player, since no clip would come to free him.
  Get<Timing>().AnimDelay("anm_hall_gone", 0.5, Note("missing"));
  EXPECT_FALSE(Get<int_lock>().IsLocked());
  scene()["anm_hall_door"].alp = 0;
  Get<Timing>().AnimDelay("anm_hall_door", 0.5, Note("played"));
  EXPECT_TRUE(Get<int_lock>().IsLocked());
  // The clip stays hidden until its delay of 0.5 s is over, then plays for its one second. So it
  // ends at 1.5 s: not yet at 1.45 s, but by 1.55 s.
  Run(0.45);
  EXPECT_EQ(scene()["anm_hall_door"].alp, 0);
  Run(0.1);
  EXPECT_EQ(scene()["anm_hall_door"].alp, 1);
  Run(0.9);
  EXPECT_EQ(ended, Lines{});
  Run(0.1);
  EXPECT_EQ(ended, Lines{"played"});
}

TEST_F(TimingTest, ACurveIsFlownAtTheSameSpeedEverywhere) {
  Make(Kind::sprite, "spr_hall_bird");
  const Object& bird = scene()["spr_hall_bird"];
  Get<Timing>().CubicInterpolation("spr_hall_bird", 0, 0.015, {{0, 0}, {0, 90}, {90, 90}, {90, 0}},
                                   Note("there"));
  std::vector<Point> places = {{bird.pos_x, bird.pos_y}};
  // The bound of 200 keeps the test from running forever if the flight doesn't end.
  while (ended.empty() && places.size() < 200) {
    Run(step_time);
    places.push_back({bird.pos_x, bird.pos_y});
  }
  // The start counts as a place, so 67 places are 66 steps. After 33 of them the bird should be
  // near the top of the curve, which lies half-way at (45, 67.5).
  EXPECT_EQ(places.size(), 67u);
  EXPECT_EQ(places.front(), (Point{0, 0}));
  EXPECT_NEAR(places[33].x, 44.3, 0.1);
  EXPECT_NEAR(places[33].y, 67.5, 0.1);
  EXPECT_NEAR(places.back().x, 90, 0.1);
}

TEST_F(TimingTest, AFoundThingGlowsAndGoes) {
  Object& thing = Make(Kind::sprite, "spr_hall_vase");
  thing.pos_x = 300;
  thing.input = true;
  Get<Timing>().PlayEffectHO("spr_hall_vase", Note("gone"), 1);
  // The glow stands where the thing stands, and the thing takes no more presses from the start, so
  // it can't be found twice.
  EXPECT_EQ(scene().FieldPosition("pfx_effect_ho_spr_hall_vase"), (Point{300, 0}));
  EXPECT_FALSE(thing.input);
  Run(0.75);
  EXPECT_NEAR(thing.alp, 0.5, 0.05);
  Run(0.3);
  EXPECT_EQ(ended, Lines{"gone"});
  // The glow has to be cleared away from the top layer too.
  EXPECT_TRUE(scene().Children(InterfaceWidget_Top_Name).empty());
}

TEST_F(TimingTest, LightsAreSwitchedWhereverTheyHang) {
  Make(Kind::plain, "obj_hall_shelf");
  // The names decide: gfx_ and a gzz_ name ending in _focus are lights to be switched, while pfx_
  // and the grm_ name are to be left alone. gfx_two hangs below another light, so the search has
  // to go deeper than one level.
  for (const char* name : {"gfx_one", "gfx_two", "pfx_fire", "gzz_hall_shelf_focus", "grm_hall_attic_focus"})
    scene().Create(Kind::particles, name);
  scene().Attach("gfx_one", "obj_hall_shelf");
  scene().Attach("gfx_two", "gfx_one");
  for (const char* name : {"pfx_fire", "gzz_hall_shelf_focus", "grm_hall_attic_focus"})
    scene().Attach(name, "obj_hall_shelf");
  for (const bool on : {true, false}) {
    Get<Timing>().TurnChildGfx({"rm_hall"}, on);
    for (const char* name : {"gfx_one", "gfx_two", "gzz_hall_shelf_focus"})
      EXPECT_EQ(scene()[name].visible, on) << name;
    // The pass that switches off is the telling one, since both would be visible after switching
    // on anyway.
    EXPECT_TRUE(scene()["pfx_fire"].visible && scene()["grm_hall_attic_focus"].visible);
  }
}
