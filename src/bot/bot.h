// Plays the story by itself, chapter after chapter, with nothing but what a player has: it presses and drags
// what is on the screen. What comes next it knows from the records of the hint button.
//
// Settings, as `--set bot.start=1`:
//   start             plays from the level that is started to the credits, and ends the game with them;
//                     in the menu it begins that chapter anew, 4 for the bonus chapter
//   auto_bonus        goes on with the bonus chapter after the credits
//   force_quit        after each event leaves for the menu and comes back, so many times;
//                     everything must stand as it did
//   use_alternate_progress   takes any event that is possible, by chance
//   hint_on_step      presses the hint button and what it marks, like a player who has no idea
//   all_objs_touch    presses everything else, too, so many times (1)
//   use_place_clicks  presses a place before an item is used there (1)
//   get_collect       picks up what can be collected, also when it touches nothing else
//   map_open          opens the map for each event and place, so many times
//   tutorial_skip     wants no more tips
//   ho_skip           ends searches with the developers' key
//   stop_on_mg        ends at a puzzle in a zone or an item, for a person to play it
//   clicker.<event>   any text: waits while a person plays this event
//   allow_skip        lets an event happen that can't be played, and goes on
//   screenshot_steps_wait    saves a picture each so many tries at an event
//   hint_screenshot_time     ... and so many seconds after a hint
//   step_wait_time    seconds between two steps (1.5)
//   game_lock_check_max      steps until it gives up while the game is locked (30)
//   game_prg_repeats_count   ... and at an event (100)
//   speed             of the game in a window (5)
// With `developer=true` it tells each of its steps.
#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "bot/hand.h"
#include "bot/lookout.h"
#include "bot/walk.h"
#include "rules/application.h"
#include "rules/hints.h"
#include "shared/hub.h"

class Bot {
 public:
  explicit Bot(Application& game);
  ~Bot();

  bool HasEnded() const { return has_ended_; }
  bool HasWon() const { return has_won_; }   // the story is over
  std::vector<std::string> Missing() const;  // events that have not happened
  std::string Report() const;

  // For events that need a way of their own; one that answers false leaves the event to the usual way.
  std::map<std::string, std::function<bool()>> own_ways;

 private:
  template <class T>
  T& Get() const {
    return game_.hub->Get<T>();
  }
  Scene& scene() const { return game_.platform.scene(); }
  const ProgressSection& Story() const;
  double Setting(const char* name, double otherwise) const;

  void Step();
  bool StandsStill() const;
  bool LeaveToPerson();  // true while one plays the event, at the usual speed
  void BeginChapter();
  std::string BusyWith() const;  // "": the player can act
  bool AnswerWhatCameUp();
  void PlayOn();
  void LeaveMenu();
  void SendKey(int key) const;  // of the developers
  void BeginAnew(int chapter) const;
  void LeaveAndComeBack(int times);
  bool OpenMap();
  std::string NextEvent();
  void Act(const Hint& hint);
  void Use(const Hint& hint);
  bool Win();
  void SkipPuzzle();
  void FillCup() const;
  void FollowHint();
  bool Touch();
  void TouchAll(const std::vector<std::string>& things);
  void End(bool has_won, const std::string& obstacle);

  Application& game_;
  Hand hand_;
  Walk walk_{game_, hand_};
  Lookout lookout_{game_, hand_, walk_};
  std::string chapter_;
  double next_step_ = 0;
  int busy_steps_ = 0;
  std::map<std::string, int> tries_;                                // at an event
  std::map<std::string, int> touched_;                              // object -> presses
  std::vector<std::string> followed_;                               // marks of the last hint
  std::map<std::string, int> place_clicks_;                         // on places for items, for their remark
  std::map<std::pair<std::string, std::string>, int> maps_opened_;  // for an event in a place
  int tries_since_screenshot_ = 0;
  std::string event_;  // the last one that was tried
  bool has_ended_ = false, has_won_ = false;
  std::string obstacle_;
};
