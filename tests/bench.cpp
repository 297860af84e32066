// Prints what the game costs: time, memory, and a frame beside the bare SDL calls for the same pictures.
#include <sys/resource.h>

#include <chrono>
#include <cstdio>
#include <filesystem>

#include "player/window.h"
#include "rules/application.h"
#include "rules/hints.h"
#include "rules/progress.h"
#include "rules/travel.h"
#include "shared/hub.h"

namespace {

double Now() {
  return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

void PrintFrame(const char* what, Platform& platform) {
  const FrameCost cost = MeasureFrame(platform);
  std::printf("a frame of %-12s %5.2f ms, the bare SDL calls %5.2f ms: %.2f times\n", what, cost.frame * 1000,
              cost.bare * 1000, cost.frame / cost.bare);
}

}  // namespace

int main() {
  const std::string home = std::filesystem::temp_directory_path() / "agency-bench";
  std::filesystem::remove_all(home);
  const double start = Now();
  Application application({.home = home, .trace = [](const std::string&) {}});
  Platform& platform = application.platform;
  platform.config.Load("assets/config.json");
  application.Start("level1");
  platform.Update(0.5);
  SaveShot(platform, home + "/shot.png");
  std::printf("first picture after  %5.2f s (with writing it to a file)\n", Now() - start);

  // With the pointer on the room, and notes and remarks to follow.
  platform.input().Move({512, 330});
  constexpr double game_seconds = 10000;
  const double before = Now();
  platform.Update(game_seconds);
  std::printf("game time            %.0f seconds in one second\n", game_seconds / (Now() - before));

  PrintFrame("the room", platform);
  application.hub->Get<Travel>().GotoSubRoom("zz_desktop");
  platform.Update(1);
  PrintFrame("an open zone", platform);

  // As many steps as the longest chapter has, nearly all still to be done.
  Hints& hints = application.hub->Get<Hints>();
  application.game = {};
  for (int i = 0; i < 200; ++i) {
    const std::string event = "get_" + std::to_string(i), before = "get_" + std::to_string(i - 1);
    application.game.AddRow({event, "rm_frontarea", {"get_0", before}});
    hints.hint[event] = {.type = "get", .room = "rm_frontarea"};
    application.hub->Get<Progress>().RecordOf(event).done = i == 0;
  }
  constexpr int hint_count = 10000;
  const double asked = Now();
  for (int i = 0; i < hint_count; ++i) hints.GetNextStep();
  std::printf("choosing a hint      %.4f ms\n", (Now() - asked) / hint_count * 1000);

  rusage used;
  getrusage(RUSAGE_SELF, &used);
  std::printf("memory at most       %ld MB\n", used.ru_maxrss / 1024);
  std::filesystem::remove_all(home);
}
