#pragma once

#include "content/steps.h"

// Something for the player's collection: a piece of the puzzle, or a thing.
struct CollectRecord {
  int piece = 0;          // its number
  Name thing = {};        // "1_2": the second of chapter 1
  Name zone = {};         // none: it lies in the room itself
  Names after = {};       // events that come first
  bool in_sight = false;  // seen from the start, also while it can't be reached
};
