// Prints what the game costs: time, memory, and a frame beside the bare SDL calls for the same pictures. Of
// times it shows the best of several, since other programs want the processor, too.
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <memory>

#include "interface/interface.h"
#include "player/window.h"
#include "rules/application.h"
#include "rules/hints.h"
#include "rules/progress.h"
#include "rules/travel.h"
#include "shared/chapters.h"
#include "shared/game_config.h"
#include "shared/hub.h"
#include "shared/place.h"

namespace {

const std::string home = std::filesystem::temp_directory_path() / "agency-bench";

using Clock = std::chrono::steady_clock;
double SecondsSince(Clock::time_point began) {
  return std::chrono::duration<double>(Clock::now() - began).count();
}

// The shortest of several times.
double Best(const std::function<double()>& measure) {
  double best = measure();
  for (int i = 0; i < 4; ++i) best = std::min(best, measure());
  return best;
}

struct Game : Application {
  Game() : Application({.home = home, .trace = [](const std::string&) {}}) {
    platform.config = GameConfig();
    platform.config.Set("tutorial", "false");  // whether the player wants it is asked until somebody answers
  }

  void PutAwayWhatCameUp() {
    for (platform.Update(1); !hub->Get<Interface>().GetIntShown().empty(); platform.Update(1))
      platform.messages.Send("Event_Android_BackPressed");
  }

  std::vector<std::string> Rooms() const {
    std::vector<std::string> rooms = game.room_names;
    std::erase_if(rooms, [](const std::string& name) { return !name.starts_with("rm_"); });
    return rooms;
  }
};

// Until the window shows its first picture; the second step follows it.
double StartSeconds() {
  const auto began = Clock::now();
  double shown = 0;
  Game game;
  game.platform.after_each_step = [&, steps = 0]() mutable {
    if (++steps < 2) return;
    shown = SecondsSince(began);
    game.platform.Quit();
  };
  game.Start("menu");
  PlayInWindow(game.platform);
  return shown;
}

// Until all pictures are there, too.
double ChangeSeconds(const char* chapter) {
  Game game;
  game.Start("menu");
  game.platform.Update(1);
  const auto began = Clock::now();
  game.Start(chapter);
  game.platform.Update(step_time);
  const double loaded = SecondsSince(began);
  return loaded + MeasureFrame(game.platform).first;
}

void PrintStarts() {
  std::printf("first picture after      %5.2f s\n", Best([] { return StartSeconds(); }));
  for (const ChapterRecord& chapter : chapters)
    std::printf("from the menu to %-8s %4.2f s\n", chapter.level,
                Best([&] { return ChangeSeconds(chapter.level); }));
}

// A room in which nobody does anything, with the pointer on it.
void PrintRest(const char* chapter) {
  constexpr double game_seconds = 5000;
  Game game;
  game.Start(chapter);
  game.PutAwayWhatCameUp();
  std::string slowest;
  double longest = 0;
  for (const std::string& room : game.Rooms()) {
    game.hub->Get<Travel>().GotoRoom(room);
    game.PutAwayWhatCameUp();
    game.platform.input().Move({512, 330});
    const double took = Best([&] {
      const auto began = Clock::now();
      game.platform.Update(game_seconds);
      return SecondsSince(began);
    });
    if (took > longest) slowest = room;
    longest = std::max(longest, took);
  }
  std::printf("at rest in %-8s %8.0f game seconds in one second, or more (%s)\n", chapter,
              game_seconds / longest, slowest.c_str());
}

void PrintFrame(const char* what, Platform& platform) {
  const FrameCost cost = MeasureFrame(platform);
  std::printf("a frame of %-12s  %5.2f ms, the bare SDL calls %5.2f ms: %.2f times\n", what,
              cost.frame * 1000, cost.bare * 1000, cost.frame / cost.bare);
}

void PrintFrames() {
  Game game;
  game.Start("level1");
  game.platform.Update(0.5);
  PrintFrame("the room", game.platform);
  game.hub->Get<Travel>().GotoSubRoom("zz_desktop");
  game.platform.Update(1);
  PrintFrame("an open zone", game.platform);
}

// As many steps as the longest chapter has, nearly all still to be done.
void PrintHint() {
  constexpr int hint_count = 10000;
  Game game;
  game.Start("level1");
  game.platform.Update(0.5);
  Hints& hints = game.hub->Get<Hints>();
  game.game = {};
  for (int i = 0; i < 200; ++i) {
    const std::string event = "get_" + std::to_string(i), before = "get_" + std::to_string(i - 1);
    game.game.AddRow({event, "rm_frontarea", {"get_0", before}});
    hints.hint[event] = {.type = "get", .room = "rm_frontarea"};
    game.hub->Get<Progress>().RecordOf(event).done = i == 0;
  }
  const auto began = Clock::now();
  for (int i = 0; i < hint_count; ++i) hints.GetNextStep();
  std::printf("choosing a hint          %.4f ms\n", SecondsSince(began) / hint_count * 1000);
}

// Every place and zone of a chapter is looked at, one after the other, more quickly than any player could.
void LookAtAll(const char* chapter) {
  Game game;
  game.Start(chapter);
  game.platform.Update(1);
  std::vector<std::pair<std::string, std::string>> views;  // the latest first
  for (const std::string& place : game.game.room_names)
    if (game.hub->Find<Place>(place) && !place.starts_with("inv_")) views.emplace_back(place, "");
  for (const auto& [event, hint] : game.hub->Get<Hints>().hint)
    if (hint.zz.starts_with("zz_")) views.emplace_back(hint.room, hint.zz);
  std::ranges::sort(views, std::greater());
  views.erase(std::unique(views.begin(), views.end()), views.end());

  double next = 0;
  game.platform.speed = 5;
  game.platform.after_each_step = [&] {
    if (game.platform.GameTime() < next) return;
    next = game.platform.GameTime() + 1;
    if (!game.hub->Get<Interface>().GetIntShown().empty())
      return void(game.platform.messages.Send("Event_Android_BackPressed"));
    if (views.empty()) return game.platform.Quit();
    const auto [room, zone] = views.back();
    views.pop_back();
    Travel& travel = game.hub->Get<Travel>();
    if (travel.GetCurrentRoom() != room) travel.GotoRoom(room);
    if (!zone.empty()) travel.GotoSubRoom(zone);
  };
  PlayInWindow(game.platform);
}

// Each chapter in a process of its own, as for a player who begins there. So this comes first, while there is
// little to inherit.
void PrintMemory() {
  for (const ChapterRecord& chapter : chapters) {
    std::fflush(stdout);
    if (fork() != 0) {
      wait(nullptr);
      continue;
    }
    LookAtAll(chapter.level);
    rusage used;
    getrusage(RUSAGE_SELF, &used);
    std::printf("memory at most           %ld MB, with every picture of %s seen\n", used.ru_maxrss / 1024,
                chapter.level);
    std::fflush(stdout);
    _exit(0);
  }
}

}  // namespace

int main() {
  setenv("SDL_VIDEODRIVER", "offscreen", 0);  // a window that nobody sees
  setenv("SDL_AUDIODRIVER", "dummy", 0);
  std::filesystem::remove_all(home);
  PrintMemory();
  PrintStarts();
  for (const ChapterRecord& chapter : chapters) PrintRest(chapter.level);
  PrintFrames();
  PrintHint();
  std::filesystem::remove_all(home);
}
