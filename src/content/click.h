#pragma once

#include "content/steps.h"

// Something that opens by pressing it: all its spots, or one spot several times.
struct ClickRecord {
  Name event;
  Name zone = {};
  Names after = {};  // events that come first
  Names spots;
  Name sound = {};   // of each press
  Steps plays = {};  // one for each spot, or one for each press
  Steps open = {};   // after the last
  Changes zone_after = {}, room_after = {};
  Steps then = {};
};
