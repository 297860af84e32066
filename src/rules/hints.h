// Where the next steps of the story lie.
#pragma once

#include "shared/hub.h"

// For the hint button and for whoever plays by itself.
struct Hint {
  std::string type;  // "get", "use", "click", "win"
  std::string room, zz, zz_gate;
  std::string get_obj;             // get: what to press
  std::string inv_obj, use_place;  // use: what to drop, and where
  std::string clk_place;           // click: what to press
};

class Hints : public Module {
 public:
  using Module::Module;

  std::map<std::string, Hint> hint;  // by event
};
