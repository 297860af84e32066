// Plays the story by itself, chapter after chapter, with nothing but what a player has: it presses and drags
// what is on the screen. What comes next it knows from the records of the hint button.
//
// Settings, as `--set bot.start=1`:
//   start             plays from the level that is started to the credits, and ends the game with them;
//                     in the menu it begins that chapter anew, 4 for the bonus chapter
//   auto_bonus        goes on with the bonus chapter after the credits
//   force_quit        after each event leaves for the menu and comes back, so many times;
//                     everything must stand as it did. Broken off, it goes on there the next time
//   use_alternate_progress   takes any event that is possible, by chance
//   hint_on_step      presses the hint button and what it marks, like a player who has no idea;
//                     where there is no such button it goes its own way
//   all_objs_touch    presses everything else, too, so many times (1)
//   use_place_clicks  presses a place before an item is used there (1)
//   get_collect       picks up what can be collected, also when it touches nothing else
//   get_screensaver   the same for pieces of a screen saver
//   map_open          opens the map for each event and place, so many times
//   tutorial_skip     wants no more tips
//   ho_skip           ends searches with the developers' key
//   stop_on_mg        ends at a puzzle in a zone or an item, for a person to play it
//   clicker.<event>   any text: goes to its place, and waits there while a person plays this event
//   no_hint_skip      leaves out events that have no record for the hint button (1); 0: it gives up at them
//   clicks_before_fake  presses of one thing in a row, after which it is told of them directly (4).
//                     That is no success: the report names what a player could not have done
//   clicks_before_stop  ... after which the bot gives the event up (6)
//   allow_skip        lets an event happen that was given up, and goes on
//   screenshot_steps_wait    saves a picture each so many tries at an event
//   hint_screenshot_time     ... and so many seconds after a hint
//   step_wait_time    seconds between two steps (1.5)
//   game_lock_check_max      steps until it gives up while the game is locked, or something comes up (30)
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
#include "bot/own_ways.h"
#include "bot/walk.h"
#include "rules/application.h"
#include "rules/hints.h"
#include "shared/hub.h"

class Bot {
 public:
  explicit Bot(Application& game);
  // The chapter in which a `force_quit` run that plays there has not come to its end; "" when all did.
  static std::string BrokenOffIn(const std::string& home);
  ~Bot();

  bool HasEnded() const { return has_ended_; }
  bool HasWon() const { return has_won_ && faked_.empty(); }  // the story is over, and a player could do so
  std::vector<std::string> Missing() const;                   // events that have not happened
  std::string Report() const;

  void BotStop(const std::string& obstacle) { End(false, obstacle); }
  void Interrupt();  // the game goes on without it; it tells how far it came

  std::map<std::string, OwnWay> own_ways;  // by event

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
  bool IsLeftToPerson();
  void BeginChapter();
  std::string BusyWith() const;    // "": the player can act
  std::string AnswerWhatCameUp();  // "": nothing did
  void PlayOn();
  void LeaveMenu();
  void SendKey(int key) const;  // of the developers
  void BeginAnew(int chapter) const;
  void LeaveAndComeBack(int times);
  bool OpenMap();
  std::string NextEvent();
  void Act(const Hint& hint);
  void Press(const std::string& object);
  void Drag(const std::string& item, const std::string& place);
  bool PressPlace(const std::string& place);  // before an item is dropped there
  int Insist(const std::string& object);      // how often it has been tried in a row
  void GetPast(const std::string& event);     // that can't be played
  bool Win();
  void SkipPuzzle();
  void FillCup() const;
  bool FollowHint();
  bool Touch();
  void TouchAll(const std::vector<std::string>& things);
  void Rest();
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
  std::string insisted_on_;                                         // pressed or dragged last
  nlohmann::json insisted_at_;                                      // how its puzzle stood then
  int insisted_ = 0;                                                // so many times
  std::set<std::string> faked_;                                     // what was told of its press directly
  std::map<std::pair<std::string, std::string>, int> maps_opened_;  // for an event in a place
  int tries_since_screenshot_ = 0;
  std::string event_;          // the last one that was tried
  std::string persons_event_;  // that somebody is to play
  bool has_ended_ = false, has_won_ = false;
  std::string obstacle_;
};
