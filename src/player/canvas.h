// A picture painted on the processor: shapes with smooth edges, laid one over another. Places and
// lengths are units, as on the game field.
#pragma once

#include <SDL.h>

#include <algorithm>
#include <cmath>
#include <memory>

#include "platform/geometry.h"

namespace player {

struct Ink {
  float r = 0, g = 0, b = 0;
  float a = 1;

  Ink Faint(double part) const { return {r, g, b, float(a * part)}; }
};

// A rectangle with round corners. With the largest radius it is a circle or a pill.
struct Box {
  Rect rect;
  double radius = 0;

  Box Grown(double by) const;
  Box Moved(double x, double y) const { return {{rect.x + x, rect.y + y, rect.w, rect.h}, radius}; }
  double Distance(Point p) const;  // from the outline; below 0 inside
};

struct FreeSurface {
  void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
};
using Surface = std::unique_ptr<SDL_Surface, FreeSurface>;

class Canvas {
 public:
  Canvas(const Rect& area, double pixels_per_unit);

  void Fill(const Box& box, Ink ink);
  void Stroke(const Box& box, double width, Ink ink);
  void Dash(const Box& box, double width, Ink ink, double dash, double gap);
  void Line(Point from, Point to, double width, Ink ink);
  void Stamp(const SDL_Surface& letters, Point corner, Ink ink);  // the letters' opacity alone counts

  // Lays on each point the ink that `ink_at` gives for it: in a rectangle, or along the outline of a box
  // and so far to both sides of it.
  template <class InkAt>
  void Shade(const Rect& where, InkAt ink_at);
  template <class InkAt>
  void ShadeAlong(const Box& box, double reach, InkAt ink_at);
  // How much of a pixel lies inside a shape whose edge is that far away.
  double Cover(double distance) const { return std::clamp(0.5 - distance * scale, 0.0, 1.0); }

  bool IsOpaque() const;

  Rect area;           // in whole pixels
  const double scale;  // pixels for a unit
  const Surface surface;

 private:
  Uint32* Row(int y) const { return (Uint32*)((Uint8*)surface->pixels + y * surface->pitch); }
  static Uint32 Over(Ink ink, Uint32 below, float rounding);
  static float Rounding(int x, int y);
};

// Colours are rounded up and down by turns, so that dark gradients show no steps.
inline float Canvas::Rounding(int x, int y) {
  constexpr float pattern[] = {1, 9, 3, 11, 13, 5, 15, 7, 4, 12, 2, 10, 16, 8, 14, 6};
  return pattern[(y & 3) * 4 + (x & 3)] / 17;
}

inline Uint32 Canvas::Over(Ink ink, Uint32 below, float rounding) {
  // A clear pixel takes the colour of what nearly touches it: smooth scaling mixes it with its neighbours.
  const float kept = (below >> 24) / 255.f * (1 - ink.a);
  const float a = ink.a + kept;
  const float share = kept > 0 ? ink.a / a : 1;
  const auto mix = [&](float colour, int shift) {
    const float old = (below >> shift) & 255;
    return Uint32(old + (std::min(colour, 1.f) * 255 - old) * share + rounding) << shift;
  };
  return Uint32(a * 255 + 0.5f) << 24 | mix(ink.r, 16) | mix(ink.g, 8) | mix(ink.b, 0);
}

template <class InkAt>
void Canvas::Shade(const Rect& where, InkAt ink_at) {
  const auto pixel = [&](double units, int end) {
    return std::clamp(int(std::lround(units * scale)), 0, end);
  };
  const int left = pixel(where.x - area.x, surface->w), right = pixel(where.x + where.w - area.x, surface->w);
  const int top = pixel(where.y - area.y, surface->h), bottom = pixel(where.y + where.h - area.y, surface->h);
  for (int y = top; y < bottom; ++y) {
    Uint32* row = Row(y);
    for (int x = left; x < right; ++x) {
      const Ink ink = ink_at(Point{area.x + (x + 0.5) / scale, area.y + (y + 0.5) / scale});
      if (ink.a > 0 || row[x] == 0) row[x] = Over(ink, row[x], Rounding(x, y));
    }
  }
}

template <class InkAt>
void Canvas::ShadeAlong(const Box& box, double reach, InkAt ink_at) {
  const Rect all = box.Grown(reach + 1 / scale).rect;
  const double band = box.radius + 2 * reach + 2 / scale;
  const double w = std::min(band, all.w / 2), h = std::min(band, all.h / 2);
  Shade({all.x, all.y, all.w, h}, ink_at);
  Shade({all.x, all.y + all.h - h, all.w, h}, ink_at);
  Shade({all.x, all.y + h, w, all.h - 2 * h}, ink_at);
  Shade({all.x + all.w - w, all.y + h, w, all.h - 2 * h}, ink_at);
}

}  // namespace player
