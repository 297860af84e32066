/*
 * Tells whether a point lies in an outline, by counting the sides it crosses, and whether two
 * transformed rectangles overlap, by looking for a line that parts them.
 */
#include "platform/geometry.h"

#include <algorithm>
#include <array>
#include <utility>

namespace {

using Corners = std::array<Point, 4>;

Corners CornersOf(const Rect& r, const Matrix& space) {
  return {space.Map({r.x, r.y}), space.Map({r.x + r.w, r.y}), space.Map({r.x + r.w, r.y + r.h}),
          space.Map({r.x, r.y + r.h})};
}

std::pair<double, double> Shadow(const Corners& corners, Point axis) {
  std::pair<double, double> range{1e300, -1e300};
  for (const Point& p : corners) {
    const double at = p.x * axis.x + p.y * axis.y;
    range = {std::min(range.first, at), std::max(range.second, at)};
  }
  return range;
}

// Two convex shapes are apart when their shadows are, on a line across one of the sides.
bool ApartAcrossSidesOf(const Corners& shape, const Corners& other) {
  // Two sides are enough, since a Matrix keeps opposite sides parallel.
  for (int i = 0; i < 2; ++i) {
    const Point across{shape[i + 1].y - shape[i].y, shape[i].x - shape[i + 1].x};
    const auto [low, high] = Shadow(shape, across);
    const auto [other_low, other_high] = Shadow(other, across);
    if (high <= other_low || other_high <= low) return true;
  }
  return false;
}

}  // namespace

bool IsWithin(const std::vector<Point>& outline, Point p) {
  bool is_within = false;
  for (size_t i = 0; i < outline.size(); ++i) {
    const Point from = outline[i], to = outline[(i + 1) % outline.size()];
    // Counts the sides to the right of the point; an odd number means within. A corner at the
    // point's height counts as not above it, so it isn't counted twice, and level sides drop out
    // before the division by their height of 0.
    if ((from.y > p.y) != (to.y > p.y) && p.x < from.x + (to.x - from.x) * (p.y - from.y) / (to.y - from.y))
      is_within = !is_within;
  }
  return is_within;
}

bool Overlap(const Rect& a, const Matrix& a_space, const Rect& b, const Matrix& b_space) {
  const Corners first = CornersOf(a, a_space), second = CornersOf(b, b_space);
  return !ApartAcrossSidesOf(first, second) && !ApartAcrossSidesOf(second, first);
}
