// A place that is painted small, alone and without being shown, while the game goes on.
#pragma once

#include "player/painter.h"

namespace player {

class Sitting {
 public:
  Sitting(Moment moment, Size size, double pixels_per_unit, Drawer& drawer);
  Surface Paint();  // none as long as a part of it is still being drawn or loaded

 private:
  void LightUp();

  Moment moment_;
  double pixels_per_unit_;  // of the screen
  Surface surface_;
  Renderer renderer_;
  Painter painter_;
};

}  // namespace player
