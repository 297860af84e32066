// How well the player plays. What is earned is kept at once; the notices follow. Without a name it is the
// place itself that is meant. Played again for its own sake, nothing counts.
#pragma once

#include <optional>
#include <set>
#include <string>
#include <vector>

#include "shared/hub.h"

class Achievements : public Module {
 public:
  using Module::Module;

  // A minigame, or a puzzle in a zone, comes on the screen, is left, and is solved or skipped.
  void PassingMgStart(const std::string& puzzle = "") { Start(puzzle); }
  void PassingMgStop(const std::string& puzzle = "") { Stop(puzzle); }
  void PassingMgWin(const std::string& puzzle = "");
  void SoundMgWin(const std::string& puzzle = "");  // when the win has been seen
  // A hidden-object scene, or a search in a zone, comes on the screen, is left, and is won.
  void PassingHoStart(const std::string& place = "") { Start(place); }
  void PassingHoStop(const std::string& place = "") { Stop(place); }
  void PassingHoCheck(const std::string& place = "");  // something was found
  void PassingHoWin(const std::string& place = "");

  void Check();     // gives what has been earned by now
  void TellSoon();  // also what was earned at the very end of the chapter before
  // A part of the game, "main_game" or "bonus_game", is finished. True when nothing at all is left to do.
  bool IsAllProgressDone(const std::string& part = "");
  // What the player has done for it, and what it takes; 0 for what is earned at one moment.
  static std::pair<int, int> WayTo(const std::string& id, const Profile& profile);
  static std::vector<std::string> All();  // as they lie in their room

  void Measure() override;

  std::function<bool()> is_searching;  // told by the search that is shown: a notice would cover it

 private:
  struct Visit {
    double before = 0;                 // seconds until it went on last
    std::optional<double> since = {};  // while the player is there
    std::vector<double> finds = {};    // when things were found, since the game was started
  };

  void Start(const std::string& place);
  void Stop(const std::string& place);
  double TimeOf(const Visit& visit) const;
  std::string NameOf(const std::string& place) const;
  bool Counts() const;
  bool IsSkipped(const std::string& name) const;  // a search only by developers
  void Earn(const std::string& id);
  void WaitForQuiet(int looks);
  bool IsQuiet() const;
  void Tell();

  std::set<std::string> announced_;      // each has a notice of its own, and waits for its turn
  std::map<std::string, Visit> visits_;  // by the place's own name, until it is won
};
