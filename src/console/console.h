// The developers' console: a bar over the running game, with its rooms, its events, short cuts and the log.
// Alt+F1 or the key above Tab opens and closes it, and so does a press into the upper left corner.
#pragma once

#include <deque>
#include <optional>

#include "bot/bot.h"
#include "console/cheats.h"
#include "console/keyboard.h"
#include "console/list.h"
#include "console/overlay.h"
#include "console/review.h"
#include "console/switches.h"
#include "rules/application.h"

class Console {
 public:
  explicit Console(Application& game);
  ~Console() { game_.platform.on_log = nullptr; }

  std::optional<Bot> bot;

 private:
  struct Page {
    std::string name, help;
    bool is_of_story;  // the menu has none, nor has a replay
    void (Console::*fill)();
  };
  static const std::vector<Page> pages;

  template <class T>
  T& Get() const {
    return game_.hub->Get<T>();
  }
  Scene& scene() const { return game_.platform.scene(); }

  void KeyPressed(int key, bool with_alt);
  std::vector<Cheat> AllCheats();
  void Use(const Cheat& cheat);
  void ReviewMode();
  std::string StartStopBot();

  double Row() const;  // how high a row of the bar is
  void MakeCorner();
  void Toggle();
  void Open(std::string typed = "");  // with what stood in its line
  void ShowBar();
  void ShowPage(const std::string& name);  // "": none
  void ShowField(const std::string& help);
  void Enter();
  void Tick();
  std::string State();

  void FillRooms();
  void FillEvents();
  void FillCheats();
  void FillLog();

  Application& game_;
  List list_{game_};
  Keyboard keyboard_{game_};
  Review review_{game_};
  Overlay overlay_{game_};
  Switches switches_{game_};
  bool is_open_ = false;  // also after the next start of a level
  std::string page_;      // the open one
  std::string searched_;
  bool is_show_done_ = false, is_for_fingers_ = false;
  std::deque<std::string> log_;
  std::vector<Messages::Subscription> subscriptions_;
};
