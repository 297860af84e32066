// The drawer of the garden cart: eight slats in a frame of six by six cells. Five move up and down, three
// sideways; the third row must be free for the bolt.
#pragma once

#include <array>

#include "content/board.h"
#include "platform/geometry.h"

class SlatsBoard : public Board {
 public:
  static constexpr int slats = 8;

  // Where a slat lies, from the middle of the frame.
  Point PlaceOf(int slat) const { return places_[size_t(slat) - 1]; }
  // Pushes a slat along its own way, and by no more than a small step. False when something is in the way.
  bool Push(int slat, Point by);

  bool IsSolved() const override;
  void Solve() override;
  void Reset() override { *this = {}; }
  void Save(nlohmann::json& record) const override;
  void Load(const nlohmann::json& record) override;

 private:
  bool Lies(int slat, Point at) const;  // it can lie there

  std::array<Point, slats> places_ = {
      {{90, -90}, {-30, 30}, {30, 0}, {150, -30}, {-90, 120}, {-120, -150}, {-60, -90}, {120, 90}}};
};
