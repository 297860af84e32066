#pragma once

#include "content/steps.h"

// What happens when the player comes into the room.
struct RoomRecord {
  Names after = {};  // events that lead here, unless a door does
  Steps first_visit = {};
  Name env = {};  // the room whose ambience is heard here, if not its own
  // What sounds in one of its zones when these events are done, until another one is: "aud_<tune>_zz_env",
  // and from outside "aud_<tune>_rm_env".
  Name tune = {}, tune_zone = {};
  Names tune_after = {};
  Name tune_until = {};
};
