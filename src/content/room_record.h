#pragma once

#include "content/room_life.h"
#include "content/steps.h"

// What is heard there beside the room itself: "aud_<name>_env".
struct SoundRecord {
  Name name;
  Name zone = {};         // the only one where it is heard
  Name outside = {};      // where it isn't heard, since something sounds nearer there
  Names after = {};       // begins with these events
  Name until = {};        // ends with this event
  bool is_music = false;  // in place of the music in the background
};

// A way on, or back, whose light comes and goes by itself, whatever the pointer does.
struct BlinkRecord {
  Name gate;
  Names after = {};  // begins with these events
  Name until = {};   // ends with this event
};

// What happens when the player comes into the room.
struct RoomRecord {
  Names after = {};  // events that lead here, unless a door does
  Steps first_visit = {};
  Name env = {};  // the room whose ambience is heard here, if not its own
  std::vector<SoundRecord> sounds = {};
  std::vector<BlinkRecord> blinks = {};
  bool fades_over = false;               // comes out of the room before it, not out of the dark
  std::vector<LayerRecord> layers = {};  // that follow the pointer
  // So many clips, "vid_<room>_videonoise_1" and so on. Every 5 to 7 s one of them plays.
  int clips_by_chance = 0;
};
