// The player finds what is collected beside the story.
#pragma once

#include "shared/hub.h"

class Finds : public Module {
 public:
  using Module::Module;

  // The picture of the find flies away; its place changes at once.
  void Find(const std::string& event, const std::string& picture);
  // What was found in another game lies in none of this chapter's rooms.
  void Recall();
};
