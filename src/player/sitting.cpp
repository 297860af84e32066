#include "player/sitting.h"

namespace player {

Sitting::Sitting(Moment moment, Size size, double pixels_per_unit, Drawer& drawer)
    : moment_(std::move(moment)),
      surface_(SDL_CreateRGBSurfaceWithFormat(0, int(std::lround(size.w * pixels_per_unit)),
                                              int(std::lround(size.h * pixels_per_unit)), 32,
                                              SDL_PIXELFORMAT_ARGB8888)),
      renderer_(SDL_CreateSoftwareRenderer(surface_.get())),
      painter_(renderer_.get(), *moment_.game, drawer) {}

Surface Sitting::Paint() {
  painter_.DrawPlace(moment_.place);
  if (!painter_.IsComplete()) return nullptr;
  SDL_RenderFlush(renderer_.get());
  return std::move(surface_);
}

}  // namespace player
