// Five knots on a sheet of paper, joined by six ropes that must not cross. All is measured from the middle of
// the paper.
#pragma once

#include <array>

#include "content/board.h"
#include "platform/geometry.h"

class RopesBoard : public Board {
 public:
  static constexpr int knots = 5, ropes = 6;  // counted from 1; a higher rope lies above

  struct Ends {
    int from, to;
  };
  static Ends EndsOf(int rope);
  static bool Holds(int knot, int rope) { return EndsOf(rope).from == knot || EndsOf(rope).to == knot; }

  static Point DrawnIn(Point at);  // onto the paper, from its very edge
  Point PlaceOf(int knot) const { return pos_[size_t(knot) - 1]; }
  // False, and all stays as it was, when the knot can't lie there.
  bool Move(int knot, Point to);

  bool IsFree(int rope) const;  // it crosses no other one and no edge

  bool IsSolved() const override;
  void Solve() override { pos_ = untangled; }
  void Reset() override { pos_ = begun_anew; }
  void Save(nlohmann::json& record) const override;
  void Load(const nlohmann::json& record) override;

 private:
  using Places = std::array<Point, knots>;
  static constexpr Places start = {{{6, -65}, {-104, -36}, {118, -39}, {-70, 74}, {104, 72}}};
  static constexpr Places begun_anew = {{{17, -111}, {-131, -78}, {149, -42}, {-93, 85}, {107, 98}}};
  static constexpr Places untangled = {{{20, -90}, {-90, -60}, {-150, 40}, {-40, 110}, {120, 60}}};

  static bool IsOnPaper(Point at);
  static bool IsBetweenRopesOf(int knot, int rope);
  bool Touch(int rope, int knot) const;

  Places pos_ = start;
};
