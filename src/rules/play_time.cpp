#include "rules/play_time.h"

namespace {

std::string TimerOf(const std::string& name) { return "tmr_enter_subgame_" + name; }

}  // namespace

void PlayTime::LogEvents_Enter_subgame(const std::string& kind, const std::string& name) {
  const std::string timer = TimerOf(name);
  if (kind != "mg") scene.Delete(timer);
  if (!scene.Exists(timer)) {
    scene.Create(Kind::timer, timer).stopwatch = true;
    scene.Attach(timer, "zt_level");
  }
  scene[timer].playing = true;
}

double PlayTime::LogEvents_Exit_subgame(const std::string& kind, const std::string& name) {
  const std::string timer = TimerOf(name);
  if (!scene.Exists(timer)) return 9999;
  const double time = scene[timer].time;
  if (kind == "mg")
    scene[timer].playing = false;
  else
    scene.Delete(timer);
  return time;
}
