// How objects are drawn that have no picture: as what they are, each look by its name.
#pragma once

#include <string>

#include "player/canvas.h"
#include "player/fonts.h"

namespace player {

struct Look {
  std::string name;  // one that is not known gives a plain card
  std::string text;  // written on it, if it is a look with a text
  Size size;
  bool lit = false;  // under the pointer
};

bool LookExists(const std::string& name);
bool LookAnswers(const std::string& name);  // has a lit variant; backgrounds have none

// The place that the look takes around the middle of the object, with its shadow.
Rect LookArea(const Look& look);
void PaintLook(const Look& look, Canvas& canvas, Fonts& fonts);

}  // namespace player
