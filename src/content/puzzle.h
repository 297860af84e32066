#pragma once

#include "content/steps.h"

// A puzzle in a zone. Its win is the event "win_<name>"; a PuzzleModule shows it.
struct PuzzleRecord {
  Name name;
  Name zone;
  Names after;
  Name area;                           // all that belongs to it; it comes with the events before
  bool in_sight = false;               // seen from the start, also while it can't be touched
  bool has_buttons = true;             // to skip it and to begin anew
  std::optional<bool> is_riddle = {};  // its win sounds, and counts; else if it has buttons
  bool drag_mode = true;               // on phones; without it a drag moves nothing but the pieces
  Steps plays = {};                    // when it is solved
  Changes zone_after = {}, room_after = {};
  Steps then = {};
};
