// Which aids the player has in the chosen game mode.
#pragma once

#include "shared/hub.h"
#include "shared/profile.h"

class GameModes : public Module {
 public:
  using Module::Module;

  // An aid is named by its switch of the custom mode: `Has(&CustomGameMode::hint)`.
  bool Has(bool CustomGameMode::*aid) const;
};
