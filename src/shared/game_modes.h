// Which aids the player has in the chosen game mode.
#pragma once

#include "shared/hub.h"
#include "shared/profile.h"

class GameModes : public Module {
 public:
  using Module::Module;

  // An aid is named by its switch of the custom mode: `Has(&CustomGameMode::hint)`.
  bool Has(bool CustomGameMode::* aid) const;

  // Whether the player chooses the mode: where help costs energy, there is as much as one likes.
  bool CanBeChosen() const { return !platform.phone.SellsEnergy(); }

  // To be called after each change of the mode in the profile, and when a level begins. What is shown by it
  // hears of it by the event "update_game_mode".
  void UpdateGameMode();
  // To be called after each change of what a slow device does without: then all that only moves for its own
  // sake stands still.
  void UpdatePerformanceMode();
};
