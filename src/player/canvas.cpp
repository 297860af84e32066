/*
 * Paints shapes by distance: for the pixels near a shape it works out how far each one's middle
 * lies from the edge, turns that into opacity with Cover and lays the ink over what is there.
 * Shade and ShadeAlong do the looping. Stamp instead takes its opacity from letters drawn
 * beforehand.
 */
#include "player/canvas.h"

#include <numbers>

namespace player {

constexpr double largest = 4096;  // pixels; something larger is painted more coarsely

Box Box::Grown(double by) const {
  return {{rect.x - by, rect.y - by, rect.w + 2 * by, rect.h + 2 * by}, std::max(0.0, radius + by)};
}

double Box::Distance(Point p) const {
  // Measured from the middle of the nearest corner's arc, as all four corners mirror each other.
  // In a box of 10 by 6 with radius 1 the centre has x = -4 and y = -2, so it lies 3 inside.
  const double x = std::abs(p.x - rect.x - rect.w / 2) - rect.w / 2 + radius;
  const double y = std::abs(p.y - rect.y - rect.h / 2) - rect.h / 2 + radius;
  if (x <= 0 || y <= 0) return std::max(x, y) - radius;
  return std::sqrt(x * x + y * y) - radius;
}

// The surface's size needs the scale, so that member must stay declared before it. 8192 units at 1
// pixel each get a scale of 0.5.
Canvas::Canvas(const Rect& wanted, double pixels_per_unit)
    : scale(
          std::min({pixels_per_unit, largest / std::max(1.0, wanted.w), largest / std::max(1.0, wanted.h)})),
      surface(SDL_CreateRGBSurfaceWithFormat(0, std::max(1, int(std::lround(wanted.w * scale))),
                                             std::max(1, int(std::lround(wanted.h * scale))), 32,
                                             SDL_PIXELFORMAT_ARGB8888)) {
  if (!surface) throw std::bad_alloc();
  // The sides were rounded to whole pixels, so the area follows the surface and not the wish.
  area = {wanted.x, wanted.y, surface->w / scale, surface->h / scale};
}

bool Canvas::IsOpaque() const {
  for (int y = 0; y < surface->h; ++y)
    if (std::any_of(Row(y), Row(y) + surface->w, [](Uint32 pixel) { return pixel >> 24 != 255; }))
      return false;
  return true;
}

void Canvas::Fill(const Box& box, Ink ink) {
  // Cover gives some ink up to half a pixel outside the edge; the extra pixel makes room for it.
  Shade(box.Grown(1 / scale).rect, [&](Point p) { return ink.Faint(Cover(box.Distance(p))); });
}

void Canvas::Stroke(const Box& box, double width, Ink ink) {
  ShadeAlong(box, width / 2,
             [&](Point p) { return ink.Faint(Cover(std::abs(box.Distance(p)) - width / 2)); });
}

void Canvas::Dash(const Box& box, double width, Ink ink, double dash, double gap) {
  // One quarter of the outline, from the middle of a long edge to the middle of a short one; the others
  // mirror it. The dashes are stretched so that one lies on each middle.
  const double across = box.rect.w / 2 - box.radius, down = box.rect.h / 2 - box.radius;
  const double corner = box.radius * std::numbers::pi / 2, quarter = across + corner + down;
  // A quarter of 50 with dash 8 and gap 4 would hold 4.17 periods; it gets 4 of 12.5 each.
  const double period = quarter / std::max(1.0, std::round(quarter / (dash + gap)));
  const double half_dash = period * dash / (dash + gap) / 2;
  const Point middle{box.rect.x + box.rect.w / 2, box.rect.y + box.rect.h / 2};
  ShadeAlong(box, width / 2, [&](Point p) {
    const double outside = std::abs(box.Distance(p)) - width / 2;
    if (outside * scale > 1) return ink.Faint(0);
    const double x = std::abs(p.x - middle.x) - across, y = std::abs(p.y - middle.y) - down;
    // How far along the quarter the point lies: 0 in the middle of the upper or lower edge, all of
    // it in the middle of a side. In a corner the angle counts.
    double way = across + corner - y;
    if (x > 0 && y > 0)
      way = across + box.radius * std::atan2(x, y);
    else if (y > x)
      way = across + x;
    const double beside = std::abs(way - period * std::round(way / period)) - half_dash;
    return ink.Faint(Cover(outside) * Cover(beside));
  });
}

void Canvas::Line(Point from, Point to, double width, Ink ink) {
  const double dx = to.x - from.x, dy = to.y - from.y, length = std::hypot(dx, dy);
  const Rect bounds{std::min(from.x, to.x) - width, std::min(from.y, to.y) - width, std::abs(dx) + 2 * width,
                    std::abs(dy) + 2 * width};
  Shade(bounds, [&](Point p) {
    // The point in the line's own directions: along it from its start, and across it.
    const double along = ((p.x - from.x) * dx + (p.y - from.y) * dy) / length;
    const double beside = ((p.x - from.x) * dy - (p.y - from.y) * dx) / length;
    return ink.Faint(Cover(std::abs(beside) - width / 2) * Cover(std::abs(along - length / 2) - length / 2));
  });
}

void Canvas::Stamp(const SDL_Surface& letters, Point corner, Ink ink) {
  const int left = int(std::lround((corner.x - area.x) * scale));
  const int top = int(std::lround((corner.y - area.y) * scale));
  // Only what falls on the canvas is visited: with left at -3, x begins at 3, on the first pixel
  // of the row.
  for (int y = std::max(0, -top); y < std::min(letters.h, surface->h - top); ++y) {
    const Uint32* from = (const Uint32*)((const Uint8*)letters.pixels + y * letters.pitch);
    Uint32* to = Row(top + y) + left;
    for (int x = std::max(0, -left); x < std::min(letters.w, surface->w - left); ++x)
      if (const Uint32 a = from[x] >> 24) to[x] = Over(ink.Faint(a / 255.0), to[x], 0.5f);
  }
}

}  // namespace player
