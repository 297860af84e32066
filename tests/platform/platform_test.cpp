// The clock, and what goes on from one level to the next.
#include "platform/platform.h"

#include "stage.h"

using PlatformTest = StageTest;

TEST_F(PlatformTest, TimeMovesInWholeStepsAndTheRestIsKept) {
  Make("thing");
  // Goes 100 units in 100 seconds, so pos_x reads as the seconds of game time that have reached
  // the scene.
  scene().Animate("thing", &Properties::pos_x, {{100, Ease::linear, 100}});
  Run(0.5 * step_time);
  EXPECT_EQ(scene()["thing"].pos_x, 0);
  // 0.5 + 0.7 makes 1.2 steps: one is taken and 0.2 is kept. The 0.8 that follows fills up the
  // second step exactly.
  Run(0.7 * step_time);
  EXPECT_NEAR(scene()["thing"].pos_x, step_time, 1e-9);
  Run(0.8 * step_time);
  EXPECT_NEAR(platform.GameTime(), 2 * step_time, 1e-9);
  for (int i = 0; i < 100; ++i) Run(0.1);
  EXPECT_NEAR(platform.GameTime(), 10 + 2 * step_time, 1e-9);
  Run(3600);
  EXPECT_NEAR(platform.GameTime(), 3610 + 2 * step_time, 1e-6);
  // At speed 5, two seconds outside are ten in the game: 3610 becomes 3620.
  platform.speed = 5;
  Run(2);
  EXPECT_NEAR(platform.GameTime(), 3620 + 2 * step_time, 1e-6);
}

TEST_F(PlatformTest, ARunCanBeRepeatedExactly) {
  const auto play = [this](const std::vector<double>& frames) {
    // A platform of its own for each run, with the same seed, so that the runs can differ only in
    // how the time is cut into frames.
    Platform other({.home = home.path, .seed = 7});
    Scene& scene = other.scene();
    scene.Create(Kind::plain, "ball");
    scene.Create(Kind::timer, "timer");
    std::vector<double> places;
    // It is a named std::function because the lambda arms the timer with itself. It holds
    // references to locals of play, which live until the last Update() is over.
    const std::function<void()> jump = [&] {
      places.push_back(scene["ball"].pos_x);
      // The move takes 0.3 seconds but is replaced after about 0.21, so the places recorded lie in
      // the middle of a move. A timer or an animation that is off by one step would show in them.
      scene.Animate("ball", &Properties::pos_x, {{0.3, Ease::smooth, double(other.Random(0, 1000))}});
      scene.Arm("timer", 0.21, jump);
    };
    jump();
    for (const double frame : frames) other.Update(frame);
    return places;
  };
  const std::vector<double> places = play(std::vector<double>(300, step_time));
  // Five seconds have room for 23 spans of 0.21 seconds, and the call before the first frame makes
  // it 24.
  EXPECT_EQ(places.size(), 24u);
  EXPECT_EQ(places, play({5}));
  EXPECT_EQ(places, play(std::vector<double>(1000, 0.005)));
}

TEST_F(PlatformTest, RandomNumbersKeepToTheirBounds) {
  std::set<int> seen;
  for (int i = 0; i < 200; ++i) seen.insert(platform.Random(-1, 2));
  // Both bounds can be drawn. With four values and 200 draws, it is practically impossible that
  // one is missing by chance.
  EXPECT_EQ(seen, (std::set<int>{-1, 0, 1, 2}));
  EXPECT_EQ(platform.Random(0, -1), 0) << "nothing to choose from";
}

TEST_F(PlatformTest, AFaultyHandlerCostsOnlyItself) {
  Names errors;
  const auto subscription = platform.messages.Subscribe(
      "Event_notEngine_ScriptHub_Script_Error",
      [&](const Record& fields, Record&) { errors.push_back(fields.at("error").Text()); });
  // Keeps just the pointer to the text, which is enough for the string literals used here.
  const auto fail = [](const char* what) { return [what] { throw std::runtime_error(what); }; };
  Make("thing").event_mdown = fail("press");
  Make("timer", {}, "zt_level", Kind::timer);
  Make("next", {}, "zt_level", Kind::timer);
  scene().Arm("timer", 0, fail("timer"));
  scene().Arm("next", 0, Note("next"));
  // No object of this name has been made, yet the end of the flight is still called and its error
  // reported.
  platform.flights().Start({.way = Flight::Way::scene_to_inventory, .object = "gone", .end = fail("flight")});
  Step();
  Press({0, 0});
  // The step runs the timers before it ends the flight, and the press comes after the step. The
  // second timer rings although the first one threw.
  EXPECT_EQ(errors, (Names{"timer", "flight", "press"}));
  EXPECT_EQ(log.size(), 3u);
  EXPECT_EQ(Heard(), Names{"next"});
}

// --- Levels

TEST_F(PlatformTest, ALevelSwitchWaitsForTheRunningCallback) {
  // Each entry has the request made from inside another kind of callback: a press, a timer, the
  // end of an animation, a message, the pointer entering and a drop.
  const std::function<void(Action)> askers[] = {
      [this](Action ask) {
        Make("button").event_mdown = ask;
        Press({0, 0});
      },
      [this](Action ask) {
        Make("timer", {}, "zt_level", Kind::timer);
        scene().Arm("timer", 2, ask);
      },
      [this](Action ask) {
        Make("thing");
        scene().Animate("thing", &Properties::alp, {{2, Ease::linear, 0}}, ask);
      },
      [this](Action ask) {
        // The subscription may end with this function, because Send() has run the receiver by the
        // time it returns.
        const auto subscription =
            platform.messages.Subscribe("ask", [ask](const Record&, Record&) { ask(); });
        platform.messages.Send("ask");
      },
      [this](Action ask) {
        Make("thing", {}, "zt_level_internal").event_menter = ask;
        input().Move({0, 0});
      },
      [this](Action ask) {
        Make("thing").event_drop = ask;
        input().StartDrag("thing");
        input().EndDrag();
      }};
  for (const auto& asker : askers) {
    // The game time goes on from one asker to the next, so each round is measured from its own
    // beginning.
    const double began = platform.GameTime();
    asker([this] {
      Object& old = Make("old", {}, "zt_level");
      // The reference is bound when the switch is asked for, so it means the old scene. Inside the
      // start, scene() already returns the new one, while the old one has to be still alive.
      platform.SwitchLevel([this, &before = scene()] {
        heard.push_back("start");
        EXPECT_TRUE(before.Exists("old")) << "for the modules that the start replaces";
        EXPECT_EQ(scene().Children("zt_level_internal"), Names());
        EXPECT_FALSE(scene().Exists("old"));
        EXPECT_TRUE(platform.IsLoading());
        EXPECT_EQ(platform.messages.Send("Request_Level_IsLoading")["loading"].Number(), 1);
        Make("timer", {}, "zt_level", Kind::timer);
        scene().Arm("timer", 3, Note("new timer"));
      });
      // The reference to the old object must stay valid up to the end of the callback that asked
      // for the switch, and scene() must still give the old scene here.
      old.pos_x = 5;
      EXPECT_EQ(scene()["old"].pos_x, 5);
      heard.push_back("still counts");
    });
    // The latest request comes after 2 seconds and the new timer needs 3 more, so ten seconds are
    // enough for each asker.
    Run(10);
    EXPECT_EQ(Heard(), (Names{"still counts", "start", "new timer"}));
    EXPECT_NEAR(platform.GameTime(), began + 10, 1e-6);
    EXPECT_FALSE(platform.IsLoading());
  }
}

TEST_F(PlatformTest, WhatOutlivesALevel) {
  const auto subscription =
      platform.messages.Subscribe("news", [this](const Record&, Record&) { heard.push_back("news"); });
  Make("button", {50, 50}, "zt_interface");
  Listen("button");
  input().Move({50, 50});
  platform.PauseLevel(true);
  platform.speed = 2;
  Step();
  // Throws away what was heard up to here, such as the pointer entering the button.
  Heard();
  platform.SwitchLevel([this] {
    Make("other", {50, 50});
    Listen("other");
  });
  Step(2);
  // The pointer has not moved, but what lies under it is another object now. The old one is told
  // that it was left before the new one is entered.
  EXPECT_EQ(Heard(), (Names{"button leave", "other enter"})) << "the pointer is where it was";
  EXPECT_EQ(input().Position(), (Point{50, 50}));
  EXPECT_EQ(platform.speed, 2);
  platform.messages.Send("news");
  EXPECT_EQ(Heard(), Names{"news"});
}

TEST_F(PlatformTest, ALevelPauseRestsTheRoomAndItsInterfaceAndIsNoCount) {
  for (const char* parent : {"zt_level_internal", "zt_interface_internal", "zt_level", "zt_interface"}) {
    const std::string timer = std::string("timer in ") + parent;
    Make(timer, {}, parent, Kind::timer);
    scene().Arm(timer, 0.5, Note(timer));
  }
  scene()["zt_level_internal"].active = true;
  platform.PauseLevel(true);
  // The second pause must not add to the first: a single PauseLevel(false) below ends both.
  platform.PauseLevel(true);
  Run(1);
  EXPECT_EQ(Heard(), (Names{"timer in zt_level", "timer in zt_interface"}));
  platform.PauseLevel(false);
  // The second spent in the pause did not count for these two timers. They still have their 0.5
  // seconds to go and ring now.
  Run(1);
  EXPECT_EQ(Heard(), (Names{"timer in zt_level_internal", "timer in zt_interface_internal"}));
}

TEST_F(PlatformTest, QuittingTakesEffectAfterTheCallback) {
  Make("timer", {}, "zt_level", Kind::timer);
  scene().Arm("timer", 1, [this] {
    platform.Quit();
    heard.push_back("returned");
    // Armed after Quit(), so it never rings: Run(10) stops at the step in which the game was quit,
    // and the clock stays at 1.
    scene().Arm("timer", 1, Note("too late"));
  });
  Run(10);
  EXPECT_TRUE(platform.HasQuit());
  EXPECT_EQ(Heard(), Names{"returned"});
  EXPECT_NEAR(platform.GameTime(), 1, 1e-9);
}

TEST_F(PlatformTest, TheMenuIsAnsweredAtTheNextStep) {
  const auto subscription = platform.messages.Subscribe(
      "Event_Application_LoadingComplete", [this](const Record&, Record&) { heard.push_back("answer"); });
  platform.messages.Send("Event_Menu_LoadingComplete");
  // Nothing is answered inside Send() itself. The answer comes with the steps below, and just once
  // in three of them.
  EXPECT_EQ(Heard(), Names());
  Step(3);
  EXPECT_EQ(Heard(), Names{"answer"});
}

// --- The screen

TEST_F(PlatformTest, AScreenModeThatCannotBeHadChangesNothing) {
  const auto toggled = platform.messages.Subscribe(
      "Event_Application_ToggleFullScreen", [this](const Record& fields, Record&) {
        // The flags tell what has changed, not what is set now. With neither of them an empty
        // string is noted, so that the message itself can still be seen.
        heard.push_back(std::string(fields.at("togglefullscreen").Flag() ? "full " : "") +
                        (fields.at("togglewidescreen").Flag() ? "wide" : ""));
      });
  const auto textures = platform.messages.Subscribe(
      "Command_Interface_UpdateTextures", [this](const Record&, Record&) { heard.push_back("textures"); });
  EXPECT_EQ(platform.ApplicationWidth(), 1366);
  // Starts from a wide window, so both values change: full screen goes on and the width falls from
  // 1366 to 1024.
  platform.SetScreenMode(true, false);
  EXPECT_EQ(Heard(), (Names{"full wide", "textures"}));
  EXPECT_EQ(platform.ApplicationWidth(), 1024);

  platform.apply_screen_mode = [] { return false; };
  platform.SetScreenMode(false, true);
  // The message is sent even after a refusal, with both flags off, but the textures are left as
  // they are.
  EXPECT_EQ(Heard(), Names{""});
  EXPECT_EQ(platform.settings["full_screen"], 1);
  EXPECT_EQ(platform.ApplicationWidth(), 1024);

  // Asks for what is already set. If even that is refused, full screen is given up in the
  // settings, unlike after the refusal of a new mode above.
  platform.SetScreenMode(true, false);
  EXPECT_EQ(platform.settings["full_screen"], 0) << "refused as it was set: the next start has a window";
}
