#pragma once

#include "content/steps.h"

// What only the magnifier shows, the item "wondermagnifier" of the bar: it hangs in the room's layer
// "<room>_loupe". While the glass lies over "obj_<room>_use_wondermagnifier" the clip "anm_<room>_rune" plays
// there, and then it has happened.
// Where several points are to be found, the magnifier is the item "tracemagnifier", the room's layer
// "<room>_loupeext", and the points in it "spr_<room>_point_1" and so on.
struct LoupeRecord {
  Name event;
  int points_count = 0;
  Names after = {};  // events that come first
  Name opens = {};   // an item that lies in the bar: whenever the magnifier is put away after that
  Changes room_after = {};
  Steps then = {};
};
