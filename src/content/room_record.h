#pragma once

#include "content/steps.h"

// What is heard there beside the room itself: "aud_<name>_env".
struct SoundRecord {
  Name name;
  Name zone = {};         // in whose close-up alone it is heard
  Name outside = {};      // ... or everywhere but in this one, where it sounds nearer
  Names after = {};       // begins with these events
  Name until = {};        // ... and ends with this one
  bool is_music = false;  // in place of the music in the background
};

// What happens when the player comes into the room.
struct RoomRecord {
  Names after = {};  // events that lead here, unless a door does
  Steps first_visit = {};
  Steps on_open = {};  // each time when nothing else is due
  Name env = {};       // the room whose ambience is heard here, if not its own
  std::vector<SoundRecord> sounds = {};
};
