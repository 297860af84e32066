#pragma once

#include "content/steps.h"

// What happens when the player comes into the room.
struct RoomRecord {
  Names after = {};  // events that lead here, unless a door does
  Steps first_visit = {};
  Name env = {};  // the room whose ambience is heard here, if not its own
};
