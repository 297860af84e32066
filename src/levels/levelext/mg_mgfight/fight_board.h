// A lock of three rings. Beside each sign on the ring lies one that doesn't turn; the two can be exchanged.
// The outer place wants a certain sign, and keeps it. The ring's signs are 1 to 6, the blanks 7 to 12.
#pragma once

#include "content/board.h"

class FightBoard : public Board {
 public:
  static constexpr int stages = 3, first_blank = 7;  // stages and points are counted from 1
  static int PointsOf(int stage);

  int Stage() const { return stage_; }
  int Points() const { return int(ring_.size()); }
  int OnRing(int point) const { return ring_[size_t(point) - 1]; }
  int Outside(int point) const { return outside_[size_t(point) - 1]; }
  bool IsFixed(int point) const;

  void Turn();  // each sign of the ring comes to the next point
  void Exchange(int point);
  bool IsStageSolved() const;
  void NextStage() { Begin(stage_ + 1); }

  bool IsSolved() const override { return stage_ == stages && IsStageSolved(); }
  void Solve() override;
  void Reset() override { Begin(1); }
  void Save(nlohmann::json& record) const override;
  void Load(const nlohmann::json& record) override;

  FightBoard() { Begin(1); }

 private:
  void Begin(int stage);

  int stage_ = 1;
  std::vector<int> ring_, outside_;
};
