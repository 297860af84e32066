#pragma once

#include "content/steps.h"
#include "rules/zones.h"

// A part of the room that can be looked at closely.
struct ZoneRecord {
  Name name;
  Name frame = "over_frame";
  Point at = {512, 364};               // where its middle stands when it is open
  std::optional<Point> from = {};      // where it grows out of; none: the pointer
  std::optional<Point> close_at = {};  // its close button, from its middle; none: by its frame
  Name also_by = {};                   // what leads there from another zone, as its gate does from the room
  bool stays = false;                  // the gate stays when all in the zone is done
  Steps on_open = {}, on_close = {};   // each time
  Steps when_opening = {}, when_closing = {};  // each time that it begins to open or close
};
