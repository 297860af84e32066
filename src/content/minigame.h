#pragma once

#include "content/steps.h"

// A puzzle in a place of its own, "mg_<name>", with its win "win_<name>". The player is led there once, and
// comes back when all is done there; meanwhile the gate "gmg_<room>_<name>" leads to it. What can be taken
// there afterwards is stated as in a zone: `take({.item = "mechanism", .zone = "mggripsack", ...})`.
// Its scene names the plate that leads back, "grm_<name>_<room>"; that hangs in the same place in each.
struct MinigameRecord {
  Name name;
  Names after;
  bool has_map = true;       // that can be opened meanwhile
  bool is_open = false;      // from the start: some of the events before happen in the minigame itself
  Steps plays = {};          // when it is solved
  Changes place_after = {};  // in the minigame
  Changes room_after = {};
  Steps then = {};
};
