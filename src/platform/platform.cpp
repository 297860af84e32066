/*
 * Drives the game in fixed steps and joins what outlives a level to the stage that is replaced
 * with it. Update cuts the time it gets into steps. Each Step first carries out a level switch
 * that was asked for, then moves phone, scene, flights and input in this order, saves the settings
 * and sends a message to the game. Faults in the scene's callbacks come back through Report, as a
 * log line and a message. Screen modes are tried through a function of the window and taken back
 * when it refuses.
 */
#include "platform/platform.h"

#include <ctime>
#include <iostream>
#include <utility>

Platform::Platform(const Options& options)
    : settings(files, options.home + "/settings.json"),
      profiles(files, options.home + "/profiles"),
      sounds(settings),
      phone(
          config, messages, [this](const std::string& line) { Log(line, LogLevel::information); }, files,
          options.home),
      trace_(options.trace),
      stage_(std::make_unique<Stage>(*this)),
      random_(options.seed) {
  SubscribeRequests();
}

void Platform::SubscribeRequests() {
  const auto on = [this](const char* id, Messages::Receiver receiver) {
    subscriptions_.push_back(messages.Subscribe(id, std::move(receiver)));
  };
  on("Request_Level_IsLoading",
     [this](const Record&, Record& answer) { answer["loading"] = loading_ ? 1 : 0; });
  // A phone asks for its reminders when the player goes away.
  for (const char* leaving : {"Command_Pause_Show", "Event_Application_Closing"})
    on(leaving, [this](const Record&, Record&) { messages.Send("Event_LocalNotifications_GetInfo"); });
  on("Event_Menu_LoadingComplete", [this](const Record&, Record&) { phone.CheckStart(); });
}

void Platform::Update(double seconds) {
  rest_ += seconds * speed;
  const long steps = long(rest_ / step_time + 1e-6);  // whole steps add up to a time only nearly
  // This can leave slightly less than zero: 2.9999999 steps count as 3, and the next call makes up
  // for it. Steps that Quit cuts off are lost, as their time is already taken away here.
  rest_ -= steps * step_time;
  for (long i = 0; i < steps && !quit_; ++i) Step();
}

void Platform::StartLevel(const Action& start) {
  sounds.StopAll(0.5);
  auto fresh = std::make_unique<Stage>(*this);
  // This has to come before the exchange, while stage_ still is the old stage.
  fresh->input.ComeFrom(stage_->input);
  // The game's old modules may still look at the old scene until the start has replaced them.
  const auto old = std::exchange(stage_, std::move(fresh));
  loading_ = true;
  start();
  loading_ = false;
}

void Platform::Step() {
  // The wish is cleared before it is carried out, so a start can itself ask for another switch,
  // which then waits for the next step. Of several wishes between two steps the last one counts.
  if (const Action start = std::exchange(switch_, nullptr)) StartLevel(start);
  if (!files.Works()) messages.Send("Event_Profile_Unsaved");
  phone.Step(step_time);
  ++steps_;
  // A scene without that object counts as living.
  if (const Object* level = scene().Find("zt_level_internal"); !level || !level->paused) ++lived_steps_;
  scene().Step();
  flights().Step();
  input().Step();
  settings.SaveChanges();
  messages.Send("Event_Application_Step");
  if (after_each_step) after_each_step();
}

void Platform::Report(const std::string& fault) {
  Log("in a handler: " + fault, LogLevel::error);
  messages.Send("Event_notEngine_ScriptHub_Script_Error", {{"error", fault}});
}

void Platform::Log(const std::string& line, LogLevel level) const {
  if (level == LogLevel::information && !config.Flag("developer")) return;
  const char* mark = level == LogLevel::warning ? "warning: " : level == LogLevel::error ? "error: " : "";
  // on_log hears the line in addition, while trace_ takes the place of standard error.
  if (on_log) on_log(mark + line);
  if (trace_)
    trace_(mark + line);
  else
    std::cerr << mark << line << '\n';
}

int Platform::Random(int from, int to) {
  // Random(3, 7) has 5 values to choose from: a remainder of 0 to 4 is added to 3. An empty range
  // gives its start and draws no number.
  return to > from ? from + int(random_() % unsigned(to - from + 1)) : from;
}

std::string Platform::LocalTime() const {
  char text[32];
  const std::time_t now = std::time(nullptr);
  std::strftime(text, sizeof text, "%Y-%m-%d %H:%M:%S", std::localtime(&now));
  return text;
}

// Links stand in files: what is no page could start a program.
bool Platform::OpenLink(const std::string& link) const {
  const bool is_page = link.starts_with("https://") || link.starts_with("http://");
  return is_page && open_link && open_link(link);
}

void Platform::ResetSettings() {
  settings.Reset();
  sounds.ApplyVolumes();
  // The settings already hold these values, so SetScreenMode finds no change, and a refusal ends
  // in a window as it does at the start.
  SetScreenMode(settings["full_screen"] != 0, settings["wide_screen"] != 0);
}

void Platform::SetScreenMode(bool full_screen, bool wide_screen) {
  const bool was_full = settings["full_screen"] != 0, was_wide = settings["wide_screen"] != 0;
  // apply_screen_mode gets no arguments, so the wanted mode is set before the call. The old one is
  // read first, to go back to.
  settings.Set("full_screen", full_screen);
  settings.Set("wide_screen", wide_screen);
  const bool done = !apply_screen_mode || apply_screen_mode();
  if (!done) {
    // What was set already is refused only when the game starts. A window can always be had.
    const bool is_start = full_screen == was_full && wide_screen == was_wide;
    // Full screen refused from a window gives the window again. Full screen that was stored
    // already and is refused gives a window too, else it would be refused at each start.
    settings.Set("full_screen", was_full && !is_start);
    settings.Set("wide_screen", was_wide);
  }
  Log(std::string("Screen mode: ") + (settings["full_screen"] != 0 ? "full" : "window") +
          (settings["wide_screen"] != 0 ? ", wide" : "") + (done ? "" : "; the wanted one can't be had"),
      LogLevel::information);
  // When both were to change and were refused, "wide" is told.
  messages.Send("Event_Application_ToggleFullScreen",
                {{"refused", done                      ? ""
                             : wide_screen != was_wide ? "wide"
                                                       : "full"},
                 {"togglefullscreen", done && full_screen != was_full},
                 {"togglewidescreen", done && wide_screen != was_wide}});
  if (done) messages.Send("Command_Interface_UpdateTextures");
}
