// The pointer's look, as the game wants it: a picture of its own or one of the system's kinds.
#pragma once

#include <SDL.h>

#include <memory>

#include "platform/platform.h"
#include "player/drawer.h"

namespace player {

class Pointer {
 public:
  explicit Pointer(Drawer& drawer) : drawer_(drawer) {}
  void Show(const Cursor& wanted, bool system_kind, double pixels_per_unit);

 private:
  struct Free {
    void operator()(SDL_Cursor* cursor) const { SDL_FreeCursor(cursor); }
  };

  Drawer& drawer_;
  Cursor shown_{"", -1};
  bool shown_system_ = false;
  double shown_scale_ = 0;
  std::unique_ptr<SDL_Cursor, Free> cursor_;  // none: the system's arrow
};

}  // namespace player
