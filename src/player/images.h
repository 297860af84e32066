// Picture files, brought to the size in which they are shown.
#pragma once

#include <string>

#include "player/canvas.h"
#include "player/drawer.h"

namespace player {

struct Image {
  Surface surface;   // none: there is no such picture, or it is broken
  Size size = {};    // in units, of what it shows
  Size margin = {};  // by these parts of its size the picture reaches further on each side
  std::string fault = {};
};

// The picture of a path without its ending: one made from a drawing, or a file of its own. It is brought to
// the size that is wanted, or else keeps its own.
Image LoadImage(const std::string& path, Size wanted, double pixels_per_unit);
// Whether it is a drawing whose picture is still to come.
bool IsToCome(const std::string& path, Drawer& drawer);
// Whether loading it would be felt while the game runs.
bool IsLargeImage(const std::string& path);

}  // namespace player
