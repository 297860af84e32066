// Nineteen stones on twenty points, joined by lines. A stone slides along a line to the free point. Nothing
// leads to point 20: who set the lock has left stone 8 there.
#pragma once

#include <span>

#include "content/board.h"

class GripsackBoard : public Board {
 public:
  static constexpr int stones = 19, points = 20;

  static std::span<const int> Links(int point);
  int PointOf(int stone) const { return position_[size_t(stone) - 1]; }
  int WayOut(int stone) const;  // the point that it can slide to; 0: none
  void Slide(int stone);        // if it can

  // Each stone lies on the point of its own number; the one that can't move doesn't count.
  bool IsSolved() const override;
  void Solve() override;
  void Reset() override { *this = {}; }
  void Save(nlohmann::json& record) const override { record["position"] = position_; }
  void Load(const nlohmann::json& record) override;

 private:
  int FreePoint() const;

  std::vector<int> position_ = {14, 12, 2, 4, 5, 6, 8, 20, 11, 18, 17, 7, 13, 9, 1, 16, 3, 19, 10};
};
