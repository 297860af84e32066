#pragma once

#include "content/steps.h"

// A way into another room of the chapter. The way back is a door of that room. One into a hidden-object scene
// is there until that is won, and leads back by itself.
struct DoorRecord {
  Name to;                  // "hall", "ho_howeapon"
  Names opened_by = {};     // all of these events; none: it was never shut
  Name closed_by = {};      // for good
  bool leads_back = false;  // to where the player has been before it opens
};
