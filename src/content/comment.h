#pragma once

#include "content/steps.h"

// Something that nobody needs. Who presses it hears a word about it, and the pointer promises nothing.
struct CommentRecord {
  Name name;
  Name zone = {};    // none: the room's own view
  Names after = {};  // events that come first
  Name until = {};   // the event that ends it
};
