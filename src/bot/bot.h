// Plays the story by itself, chapter after chapter, with nothing but what a player has: it presses and drags
// what is on the screen. What comes next it knows from the records of the hint button.
// `settings.h` tells how else it can play. With `developer=true` it tells each of its steps.
#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "bot/curiosity.h"
#include "bot/hand.h"
#include "bot/lookout.h"
#include "bot/own_ways.h"
#include "bot/settings.h"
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
  bool WaitsForPerson() const { return !persons_event_.empty() || (game_.hub && StandsStill()); }
  std::vector<std::string> Missing() const;  // events that have not happened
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
  double Setting(const char* name) const { return BotSetting(game_.platform.config, name); }

  void Step();
  bool StandsStill() const;
  void SetSpeed(double speed);  // unless somebody has chosen another
  bool IsLeftToPerson();
  void BeginChapter();
  std::string BusyWith() const;  // "": the player can act
  void PlayOn();
  void LeaveMenu();
  void BeginAnew(int chapter) const;
  void LeaveAndComeBack(int times);
  bool OpenMap();
  std::string NextEvent();
  void Act(const Hint& hint);
  bool IsAtPuzzle() const;
  void Press(const std::string& object);
  void Drag(const std::string& item, const std::string& place);
  bool PressPlace(const std::string& place);  // before an item is dropped there
  int Insist(const std::string& object);      // how often it has been tried in a row
  void GetPast(const std::string& event);     // that can't be played
  bool Win();
  void SkipPuzzle();
  void FillCup() const;
  bool FollowHint();
  void TouchAll(const std::vector<std::string>& things);
  void Rest();
  void End(bool has_won, const std::string& obstacle);

  Application& game_;
  Messages::Subscription look_;
  double speed_ = 1;  // that it has set
  Hand hand_;
  Walk walk_{game_, hand_};
  Lookout lookout_{game_, hand_, walk_};
  Curiosity curiosity_{game_, hand_, walk_};
  std::string chapter_;
  double next_step_ = 0;
  int busy_steps_ = 0;
  std::map<std::string, int> tries_;                                // at an event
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
