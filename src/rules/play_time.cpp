/*
 * Keeps one stopwatch for the whole story and one for each puzzle or search that has been entered
 * but not won. Entering creates or restarts such a timer, leaving stops it, and Won reports its
 * time and deletes it. Whether a timer exists therefore also tells whether the start has been
 * reported.
 */
#include "rules/play_time.h"

#include "rules/rooms.h"
#include "shared/names.h"
#include "shared/profile.h"

namespace {

constexpr char play_clock[] = "tmr_play";

std::string TimerOf(const std::string& name) { return "tmr_enter_subgame_" + name; }

}  // namespace

// It hangs where the options stop it, and neither map nor guide do.
PlayTime::PlayTime(Hub& hub) : Module(hub) {
  Object& made = scene.Create(Kind::timer, play_clock);
  made.stopwatch = made.playing = true;
  scene.Attach(play_clock, "zt_interface_internal");
}

double PlayTime::Now() const { return scene[play_clock].time; }

void PlayTime::StandStill(bool is_away) { scene[play_clock].paused = is_away; }

// A scene goes by the name of its place, what is solved in a room by its own.
std::string PlayTime::ReportedName(const std::string& name) const {
  // In "ho_" places the name passed in is ignored, so start and finish are reported under the same
  // place name.
  const std::string& place = Get<Rooms>().GetCurrent();
  return place.starts_with("ho_") ? place : name;
}

void PlayTime::LogEvents_Enter_subgame(const std::string& kind, const std::string& name) {
  const std::string timer = TimerOf(name);
  if (!scene.Exists(timer)) {
    scene.Create(Kind::timer, timer).stopwatch = true;
    scene.Attach(timer, "zt_level");
    platform.phone.Analytics("startProgressionEvent",
                             {{"eventName", ReportedName(name)}, {"source", "not_F2P"}});
  }
  // A puzzle left at 40 seconds in a "rm_" room goes on from 40; in an "mg_" place, or for kind
  // "ho", it starts from 0.
  const bool goes_on = kind == "mg" && !Get<Rooms>().GetCurrent().starts_with("mg_");
  if (!goes_on) scene[timer].time = 0;
  scene[timer].playing = true;
}

// The time stays on the timer, for a return or for Won to read.
void PlayTime::LogEvents_Exit_subgame(const std::string& name) { scene[TimerOf(name)].playing = false; }

void PlayTime::Won(const std::string& event) {
  const std::string name = GetObjectName(event), timer = TimerOf(name), place = Get<Rooms>().GetCurrent();
  // This also keeps a second call for the same event from reporting twice, as the first one
  // deletes the timer.
  if (!scene.Exists(timer)) return;
  platform.phone.Analytics("finishProgressionEvent", {{"energy_type", platform.config["edition.currency"]},
                                                      {"eventName", ReportedName(name)},
                                                      {"duration", std::to_string(int(scene[timer].time))},
                                                      {"spent", "0"},
                                                      {"earned", "0"}});
  // The duration has to be read before this. Entering again afterwards makes a new timer and
  // reports a new start.
  scene.Delete(timer);
  if (place.starts_with("ho_")) return platform.phone.Analytics("CompleteHO", {{"ho_name", place}});
  const bool is_skipped = zt_global.Played().events[event].state.contains("skip_clk");
  platform.phone.Analytics("CompleteMiniGame", {{"mg_name", GetObjectName(place) + "|" + event},
                                                {"skip", is_skipped ? "true" : "false"}});
}
