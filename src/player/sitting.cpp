#include "player/sitting.h"

namespace player {
namespace {

constexpr double dusk = 0.4;        // over what the picture isn't about
constexpr double least_radius = 9;  // in units of the screen, as is the next
constexpr double ring_width = 2.5;
constexpr double ring_colour[] = {120, 214, 255};  // blue, green, red

// An ellipse, in pixels.
struct Ring {
  Point middle;
  Size radius;

  // From its line; below 0 inside. Far away it is only known to be far.
  double Distance(double x, double y) const {
    const double right = (x - middle.x) / radius.w, down = (y - middle.y) / radius.h;
    const double square = right * right + down * down;
    return square > 4 ? 1e9 : (std::sqrt(square) - 1) * std::min(radius.w, radius.h);
  }
};

}  // namespace

Sitting::Sitting(Moment moment, Size size, double pixels_per_unit, Drawer& drawer)
    : moment_(std::move(moment)),
      pixels_per_unit_(pixels_per_unit),
      surface_(SDL_CreateRGBSurfaceWithFormat(0, int(std::lround(size.w * pixels_per_unit)),
                                              int(std::lround(size.h * pixels_per_unit)), 32,
                                              SDL_PIXELFORMAT_ARGB8888)),
      renderer_(SDL_CreateSoftwareRenderer(surface_.get())),
      painter_(renderer_.get(), *moment_.game, drawer) {}

Surface Sitting::Paint() {
  painter_.DrawPlace(moment_.place, moment_.area);
  if (!painter_.IsComplete()) return nullptr;
  SDL_RenderFlush(renderer_.get());
  if (!moment_.lit.empty()) LightUp();
  return std::move(surface_);
}

// Golden rings around what the picture is about, and dusk over the rest.
void Sitting::LightUp() {
  const double scale = painter_.Scale(), least = least_radius * pixels_per_unit_;
  std::vector<Ring> rings;
  for (const Rect& lit : moment_.lit) {
    const Point middle{lit.x + lit.w / 2 - moment_.area.x, lit.y + lit.h / 2 - moment_.area.y};
    rings.push_back({{middle.x * scale, middle.y * scale},
                     {std::max(least, 0.6 * lit.w * scale), std::max(least, 0.6 * lit.h * scale)}});
  }
  for (int y = 0; y < surface_->h; ++y) {
    Uint8* pixel = (Uint8*)surface_->pixels + y * surface_->pitch;
    for (int x = 0; x < surface_->w; ++x, pixel += 4) {
      double away = 1e9;
      for (const Ring& ring : rings) away = std::min(away, ring.Distance(x + 0.5, y + 0.5));
      const double light = 1 - dusk * std::clamp(away + 0.5, 0.0, 1.0);
      const double gold = std::clamp(ring_width * pixels_per_unit_ / 2 + 0.5 - std::abs(away), 0.0, 1.0);
      for (int colour = 0; colour < 3; ++colour)
        pixel[colour] = Uint8(pixel[colour] * light * (1 - gold) + ring_colour[colour] * gold);
      pixel[3] = std::max(pixel[3], Uint8(255 * gold));
    }
  }
}

}  // namespace player
