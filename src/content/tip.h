#pragma once

#include "content/steps.h"

// What the game explains there, once. It comes as soon as that is due, also when the game was closed
// meanwhile.
struct TipRecord {
  Name page;         // of the tutorial: "tutorial_page_1"
  Names after = {};  // events
  Name until = {};   // the player knows it by then
};
