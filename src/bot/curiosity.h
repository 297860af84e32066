// Presses what belongs to no event: that must do no harm, and can be a find.
#pragma once

#include <map>
#include <string>

#include "bot/walk.h"

class Curiosity {
 public:
  Curiosity(Application& game, Hand& hand, Walk& walk) : game_(game), hand_(hand), walk_(walk) {}

  bool Touch();  // one thing; false: there is nothing more
  void Forget() { touched_.clear(); }

 private:
  Application& game_;
  Hand& hand_;
  Walk& walk_;
  std::map<std::string, int> touched_;  // object -> presses
};
