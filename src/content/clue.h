#pragma once

#include "content/steps.h"

// A glowing spot that tells something when it is pressed, in one bubble or several. Then it is dark, and
// tells it again where nothing else lies.
struct ClueRecord {
  Name name;
  Name zone = {};    // none: the room's own view
  Names after = {};  // events that come first
  int bubbles = 3;
  bool counts = false;                 // the zone isn't finished without it
  std::optional<Point> notes_at = {};  // of the screen, where its notes begin; none: at its light
};
