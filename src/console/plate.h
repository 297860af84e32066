// What the console consists of: plain plates with a word on each.
#pragma once

#include <string>

#include "rules/application.h"
#include "shared/cursors.h"

struct Plate {
  std::string name;  // of "spr_cheater_<name>" and its word "txt_cheater_<name>"
  Rect area;
  std::string text;
  Action press = {};  // none: it only tells something
  Colour colour = {1, 1, 1};
  double fontsize = 15;
  bool is_framed = false;
  Action enter = {}, leave = {};  // the pointer
  CursorId cursor = CURSOR_HAND;  // over a plate that can be pressed
};

// In the space of the parent; one that was there before is replaced.
void PutPlate(Application& game, const std::string& parent, const Plate& plate);
