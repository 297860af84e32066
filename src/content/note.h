#pragma once

#include "content/steps.h"

// Something that can be read. While it is open, "spr_<name>_dark" lies behind it, if there is such a picture.
struct NoteRecord {
  Name name;        // of the small sprite, without "spr_"
  Name takes = {};  // an item that lies with it and is taken first
  Name event = {};  // happens when it has been read, in its zone
  Name zone = {};
  Names after = {};                      // events that come first; it can be read before, and doesn't count
  Steps first_look = {};                 // when it is opened for the first time
  bool silent = false;                   // without the remark on it
  std::optional<Point> back_to = {};     // where it goes when it is put back; none: to where it lay
  Steps when_open = {}, when_back = {};  // each time
};
