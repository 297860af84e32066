// Fifteen tiles on four rows of four places; one beside the free place can move there. Both are counted from
// 1, row by row, and each tile belongs on the place of its own number.
#pragma once

#include "content/board.h"

class TilesBoard : public Board {
 public:
  static constexpr int tiles = 15;

  int PlaceOf(int tile) const { return places_[size_t(tile) - 1]; }
  bool CanMove(int tile) const;
  void Move(int tile);

  bool IsSolved() const override { return places_ == Ordered(); }
  void Solve() override { places_ = Ordered(); }
  void Reset() override { places_ = start_; }
  void Save(nlohmann::json& record) const override { record["value"] = places_; }
  void Load(const nlohmann::json& record) override;

 private:
  static std::vector<int> Ordered();
  int Free() const;

  std::vector<int> start_ = {14, 15, 3, 1, 9, 10, 16, 11, 12, 4, 5, 8, 13, 2, 6}, places_ = start_;
};
