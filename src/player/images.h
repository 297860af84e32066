// Picture files, brought to the size in which they are shown.
#pragma once

#include <memory>
#include <string>

#include "player/canvas.h"
#include "player/drawer.h"
#include "player/movements.h"

namespace player {

class Living;

struct Image {
  Surface surface;   // none: there is no such picture, or it is broken
  Size size = {};    // in units, of what it shows
  Size margin = {};  // by these parts of its size the picture reaches further on each side
  std::string fault = {};
  std::shared_ptr<Living> living = {};  // what moves in it, and is not on the surface
  bool is_opaque = false;
  std::string parts = {};  // the file of what lives in it, if that is still to come
};

// The picture of a path without its ending: one made from a drawing, or a file of its own. It is brought to
// the size that is wanted, or else keeps its own. It is whole unless what lives in it is to move from that
// moment on.
Image LoadImage(const std::string& path, Size wanted, double pixels_per_unit, double living_time = 0,
                double acted = when_done);
// A part of a picture, in its pixels, in another size; there is nothing beside it. Each new pixel is the mean
// of those that it covers. Colours count as much as they can be seen.
Surface Shrink(const SDL_Surface& from, const Rect& part, int width, int height);
// Whether the path is that of a drawing whose picture is still to come.
bool IsToCome(const std::string& path, Drawer& drawer);
// Whether loading a picture would be felt while the game runs.
bool IsLargeImage(const std::string& path);

}  // namespace player
