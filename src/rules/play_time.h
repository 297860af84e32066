// How long the player stays in a zone, a scene or a minigame: told to those who tune the game.
#pragma once

#include <string>

#include "shared/hub.h"

class PlayTime : public Module {
 public:
  using Module::Module;

  // Kinds: "zz", "ho", "mg". A minigame that was left goes on from where it stood; the others begin anew.
  void LogEvents_Enter_subgame(const std::string& kind, const std::string& name);
  // In seconds; 9999 for what was never entered.
  double LogEvents_Exit_subgame(const std::string& kind, const std::string& name);
};
