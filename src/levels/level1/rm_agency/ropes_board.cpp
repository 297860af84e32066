/*
 * Keeps the places of the knots and judges the ropes between them by geometry. DrawnIn corrects a
 * drop near the edge, Move accepts or refuses it, and IsFree and IsSolved measure what lies there
 * now. The number of a rope is also its height, which decides where a knot may not be laid. Knots
 * and ropes are counted from 1, the arrays from 0.
 */
#include "levels/level1/rm_agency/ropes_board.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double rope_width = 18, knot_size = 20;
constexpr Point reach{171, 235};  // of a knot's middle
constexpr double over_edge = 24;
// About 185.9 by 250.1, so wider than the reach of 171 by 235. A rope between two knots within
// reach can't touch the edge; only one with a knot still at its starting place could.
constexpr Point paper{240 * 0.7744, 323 * 0.7744};  // half its width and height, without the torn edge

// On which side of the line a-b the point lies; 0: on it.
double Side(Point a, Point b, Point p) { return (b.x - a.x) * (p.y - a.y) - (b.y - a.y) * (p.x - a.x); }

// Touching counts.
bool Cross(Point a, Point b, Point c, Point d) {
  const auto apart = [](double a, double b, double c, double d) {
    return std::max(a, b) < std::min(c, d) || std::max(c, d) < std::min(a, b);
  };
  // The comparison of extents is needed for lines that lie on one another's course: there each
  // Side is 0, and the products alone would report a crossing even between distant pieces.
  return !apart(a.x, b.x, c.x, d.x) && !apart(a.y, b.y, c.y, d.y) && Side(a, b, c) * Side(a, b, d) <= 0 &&
         Side(c, d, a) * Side(c, d, b) <= 0;
}

}  // namespace

RopesBoard::Ends RopesBoard::EndsOf(int rope) {
  static constexpr Ends ends[ropes] = {{1, 4}, {1, 2}, {2, 3}, {1, 5}, {4, 5}, {3, 4}};
  return ends[rope - 1];
}

bool RopesBoard::IsOnPaper(Point at) { return std::abs(at.x) <= reach.x && std::abs(at.y) <= reach.y; }

Point RopesBoard::DrawnIn(Point at) {
  const Point in{std::clamp(at.x, -reach.x, reach.x), std::clamp(at.y, -reach.y, reach.y)};
  // With x at 190 the knot is 19 too far and is put at 171. With x at 200 it is 29 too far, stays
  // where it was dropped, and Move refuses it.
  return std::max(std::abs(at.x - in.x), std::abs(at.y - in.y)) <= over_edge ? in : at;
}

// Such a rope runs above one of the knot's own and below another, so the knot can't lie on it.
bool RopesBoard::IsBetweenRopesOf(int knot, int rope) {
  // Knot 3 holds ropes 3 and 6, so ropes 4 and 5 run between them. Knot 5 holds 4 and 5, and no
  // rope fits between.
  bool lies_above = false, lies_below = false;
  for (int own = 1; own <= ropes; ++own) {
    if (!Holds(knot, own)) continue;
    lies_above |= own < rope;
    lies_below |= own > rope;
  }
  return lies_above && lies_below && !Holds(knot, rope);
}

bool RopesBoard::Touch(int rope, int knot) const {
  const Point from = PlaceOf(EndsOf(rope).from), to = PlaceOf(EndsOf(rope).to), at = PlaceOf(knot);
  const double length = std::hypot(to.x - from.x, to.y - from.y);
  // Two knots in one place leave no direction, and the division below would fail.
  if (length == 0) return false;
  const double x = (to.x - from.x) / length, y = (to.y - from.y) / length;
  // Lays the rope's rectangle along its direction with its centre halfway between the ends; the
  // knot's square stays upright.
  const Matrix along{x, y, -y, x, (from.x + to.x) / 2, (from.y + to.y) / 2};
  return Overlap(Rect::Around({length, rope_width}), along, Rect::Around({knot_size, knot_size}),
                 {.x = at.x, .y = at.y});
}

bool RopesBoard::Move(int knot, Point to) {
  if (!IsOnPaper(to)) return false;
  // Touch reads the places from pos_, so the move is made first and taken back if a knot would lie
  // on a forbidden rope.
  const Places before = pos_;
  pos_[size_t(knot) - 1] = to;
  // Only pairs that the move can change are tested: the moved knot against every rope, and its own
  // ropes against every knot.
  for (int rope = 1; rope <= ropes; ++rope)
    for (int other = 1; other <= knots; ++other)
      if ((other == knot || Holds(knot, rope)) && IsBetweenRopesOf(other, rope) && Touch(rope, other)) {
        pos_ = before;
        return false;
      }
  return true;
}

bool RopesBoard::IsFree(int rope) const {
  static constexpr Point corners[] = {
      {-paper.x, -paper.y}, {paper.x, -paper.y}, {paper.x, paper.y}, {-paper.x, paper.y}};
  const auto [from, to] = EndsOf(rope);
  // Ropes that share a knot are passed over, the rope itself included, because they meet there and
  // touching counts as crossing.
  for (int other = 1; other <= ropes; ++other) {
    const Ends others = EndsOf(other);
    if (!Holds(from, other) && !Holds(to, other) &&
        Cross(PlaceOf(from), PlaceOf(to), PlaceOf(others.from), PlaceOf(others.to)))
      return false;
  }
  for (int edge = 0; edge < 4; ++edge)
    if (Cross(PlaceOf(from), PlaceOf(to), corners[edge], corners[(edge + 1) % 4])) return false;
  return true;
}

// Besides free ropes it takes a knot in each half of the paper; one exactly at y = 0 counts for
// both.
bool RopesBoard::IsSolved() const {
  for (int rope = 1; rope <= ropes; ++rope)
    if (!IsFree(rope)) return false;
  // Pushed together in one half of the paper doesn't count.
  return std::ranges::any_of(pos_, [](Point at) { return at.y <= 0; }) &&
         std::ranges::any_of(pos_, [](Point at) { return at.y >= 0; });
}

void RopesBoard::Save(nlohmann::json& record) const {
  record["pos"] = nlohmann::json::array();
  for (const Point& at : pos_) record["pos"].push_back({at.x, at.y});
}

void RopesBoard::Load(const nlohmann::json& record) {
  pos_ = start;
  const auto saved = SavedField<std::vector<std::array<double, 2>>>(record, "pos");
  if (!saved || saved->size() != knots) return;
  // Filled apart from pos_, so one place out of reach rejects the whole record and the starting
  // places stay.
  Places places;
  for (size_t knot = 0; knot < places.size(); ++knot) {
    places[knot] = {(*saved)[knot][0], (*saved)[knot][1]};
    if (!IsOnPaper(places[knot])) return;
  }
  pos_ = places;
}
