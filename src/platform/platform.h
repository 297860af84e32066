// The engine as the game sees it: all that outlives a level start, and the stage that one start has.
#pragma once

#include <memory>
#include <random>
#include <string>

#include "platform/config.h"
#include "platform/flights.h"
#include "platform/input.h"
#include "platform/messages.h"
#include "platform/phone.h"
#include "platform/profiles.h"
#include "platform/scene.h"
#include "platform/settings.h"
#include "platform/sounds.h"
#include "platform/strings.h"

// A picture of the pointer and the system's own kind that stands in for it.
struct Cursor {
  std::string picture;
  int kind = 2;  // 0 none, 2 arrow, 4 hand, 10 four arrows, 14 arrow up
};

class Platform;

// A place as it stands at a moment of the story: another game, which was taken there, and the place's object.
struct Moment {
  std::shared_ptr<Platform> game;
  std::string place;
  Rect area = {};              // the part of the place that a picture shows
  std::vector<Rect> lit = {};  // what it is about
};
constexpr Size moment_size{740, 500};  // the shape of that part, and its least size

class Platform {
 public:
  static constexpr char version[] = "1.0";

  struct Options {
    std::string home = ".";  // profiles and settings
    unsigned seed = 1;       // of the random numbers
    ::Log trace;             // hears every log line; none: standard error
  };
  explicit Platform(const Options& options);

  // --- Time moves only here, in whole steps; the rest is kept for the next call.
  void Update(double seconds);
  Action after_each_step;  // for somebody who plays without hands
  long Steps() const { return steps_; }
  double GameTime() const { return steps_ * step_time; }
  // For what lives in pictures: it stands while the level pauses. 0: all is to be as it was drawn.
  double LivingTime() { return scene().DoDecorationsMove() ? lived_steps_ * step_time : 0; }
  double speed = 1;  // test speed: a factor on game time

  // --- Levels. The switch waits for the running callback: then everything of the old level is
  // dropped and the start runs on an empty stage.
  void SwitchLevel(Action start) { switch_ = std::move(start); }
  bool IsLoading() const { return loading_; }
  void PauseLevel(bool paused) {
    scene()["zt_level_internal"].paused = scene()["zt_interface_internal"].paused = paused;
  }
  void Quit() { quit_ = true; }
  bool HasQuit() const { return quit_; }

  Scene& scene() { return stage_->scene; }
  Input& input() { return stage_->input; }
  Flights& flights() { return stage_->flights; }

  void Log(const std::string& line, LogLevel level = LogLevel::message) const;
  ::Log on_log;                   // for somebody who reads along
  int Random(int from, int to);   // both included
  std::string LocalTime() const;  // "2024-03-05 17:04:09"

  // --- The screen. The game field is always 1024 x 768; a wide window shows more at its sides.
  double ApplicationWidth() const { return settings["wide_screen"] != 0 ? 1366 : 1024; }
  Rect VisibleField() const { return {512 - ApplicationWidth() / 2, 0, ApplicationWidth(), 768}; }
  void SetScreenMode(bool full_screen, bool wide_screen);
  void ResetSettings();                                    // all of them, as on a new device
  std::function<bool()> apply_screen_mode;                 // set by the window; false: the mode can't be had
  bool OpenLink(const std::string& link) const;            // in the user's browser; false: it can't be done
  std::function<bool(const std::string& link)> open_link;  // set by the window, which can do that

  // Takes another game to what a picture is to show: a chapter, "@", and what comes next there. Nothing of
  // that game is kept.
  std::function<Moment(const std::string& picture)> take_to;

  // What the window has drawn, for whoever looks at its speed.
  struct {
    long frames = 0;
    size_t pictures = 0;  // in the last frame
  } drawn;

  Config config;
  FileWriter files;
  Settings settings;
  Strings strings;
  Messages messages;
  Profiles profiles;
  Sounds sounds;
  Phone phone;
  Cursor cursor;

 private:
  struct Stage {
    explicit Stage(Platform& platform)
        : scene(platform.strings, [&platform](const std::string& fault) { platform.Report(fault); }),
          input(scene),
          flights(scene, input) {}
    Scene scene;
    Input input;
    Flights flights;
  };

  void Step();
  void StartLevel(const Action& start);
  void SubscribeRequests();
  void Report(const std::string& fault);  // of an error in a callback of the game

  ::Log trace_;
  std::unique_ptr<Stage> stage_;
  std::vector<Messages::Subscription> subscriptions_;
  std::mt19937 random_;
  Action switch_;
  double rest_ = 0;
  long steps_ = 0, lived_steps_ = 0;
  bool loading_ = false;
  bool quit_ = false;
};
