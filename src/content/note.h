#pragma once

#include "content/steps.h"

// Something that can be read.
struct NoteRecord {
  Name name;        // of the small sprite, without "spr_"
  Name takes = {};  // an item that lies with it and is taken first
  Name event = {};  // happens when it has been read, in its zone
  Name zone = {};
  Names after = {};
  Steps first_look = {};  // when it is opened for the first time
};
