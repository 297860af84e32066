#pragma once

#include "content/steps.h"

// What happens by itself as soon as the events before it are done and its place is on screen.
struct StoryRecord {
  Name event;
  Name zone = {};  // none: the room's own view
  Names after = {};
  Steps plays = {};
  Changes zone_after = {}, room_after = {};
  Steps then = {};
};
