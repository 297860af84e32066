// How long the player is in the story, and how long in a scene or at a minigame: that is told to those who
// tune the game, when it is won.
#pragma once

#include <string>

#include "shared/hub.h"

class PlayTime : public Module {
 public:
  explicit PlayTime(Hub& hub);

  // Seconds that were spent in the story. In a room beside it they stand still, as in the options.
  double Now() const;
  void StandStill(bool is_away);

  // By its own name. A puzzle ("mg") in a room that was left goes on from where it stood; a place of its own
  // or a search ("ho") counts from the last time that it was entered.
  void LogEvents_Enter_subgame(const std::string& kind, const std::string& name);
  void LogEvents_Exit_subgame(const std::string& name);
  // What was never entered, since the console told it, has no time.
  void Won(const std::string& event);

 private:
  std::string ReportedName(const std::string& name) const;
};
