// Points, sizes and the flat transforms that place objects on the game field.
#pragma once

#include <vector>

struct Point {
  double x = 0, y = 0;
  bool operator==(const Point&) const = default;
};

struct Size {
  double w = 0, h = 0;
};

struct Rect {
  double x = 0, y = 0, w = 0, h = 0;

  bool Contains(Point p) const { return p.x >= x && p.x < x + w && p.y >= y && p.y < y + h; }
  static Rect Around(Size size) { return {-size.w / 2, -size.h / 2, size.w, size.h}; }
};

// Maps an object's own space to its parent's or to the field: p -> (a*x + c*y + x0, b*x + d*y + y0).
struct Matrix {
  double a = 1, b = 0, c = 0, d = 1, x = 0, y = 0;

  Point Map(Point p) const { return {a * p.x + c * p.y + x, b * p.x + d * p.y + y}; }

  // The point that Map takes to p; a space shrunk to nothing has none, and answers far outside.
  Point Unmap(Point p) const {
    const double area = a * d - b * c;
    if (area == 0) return {1e9, 1e9};
    const double dx = p.x - x, dy = p.y - y;
    return {(d * dx - c * dy) / area, (a * dy - b * dx) / area};
  }

  Matrix operator*(const Matrix& m) const {
    const Point origin = Map({m.x, m.y});
    return {a * m.a + c * m.b, b * m.a + d * m.b, a * m.c + c * m.d, b * m.c + d * m.d, origin.x, origin.y};
  }

  bool operator==(const Matrix&) const = default;
};

// Whether the point lies within an outline. One that crosses itself leaves out what it goes round twice.
bool IsWithin(const std::vector<Point>& outline, Point p);

// Whether two rectangles, each in a space of its own, share an area; touching edges do not.
bool Overlap(const Rect& a, const Matrix& a_space, const Rect& b, const Matrix& b_space);
