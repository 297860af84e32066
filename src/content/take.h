#pragma once

#include "content/steps.h"

// Something that is taken by pressing it.
struct TakeRecord {
  Name item;
  Name zone = {};         // none: it lies in the room itself
  Name gives = {};        // the item, if that has another name
  Name piece_of = {};     // the item that it becomes a part of, by the name of its last piece: "star44"
  Names after = {};       // events that come first
  Names also = {};        // items that are taken along
  Name on_note = {};      // the opened note that it lies on, and that goes with it
  bool in_sight = false;  // seen from the start, also while it can't be reached
  Changes zone_after = {}, room_after = {};
  Steps then = {};
};
