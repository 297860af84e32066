// A shot that glances off eight plates on a circle. Each of six stages wants a path of its own, from either
// end. The third miss, counted over all stages, leads back to the first.
#pragma once

#include "content/board.h"

class SkirmishBoard : public Board {
 public:
  static constexpr int plates = 8, stages = 6, most_misses = 3;  // plates and stages are counted from 1

  int Stage() const { return stage_; }
  int Misses() const { return misses_; }
  const std::vector<int>& Path() const { return path_; }
  bool CanHit(int plate) const;  // each once
  void Hit(int plate) { path_.push_back(plate); }

  bool IsHit() const;     // the stage's path is right
  bool IsMissed() const;  // the path is as long, and wrong
  void NextStage() { *this = {stage_ + 1, misses_}; }
  bool TryAgain();  // false: from the first stage

  bool IsSolved() const override { return stage_ == stages && IsHit(); }
  void Solve() override;
  void Reset() override { path_.clear(); }
  void Save(nlohmann::json& record) const override;
  void Load(const nlohmann::json& record) override;

  SkirmishBoard(int stage = 1, int misses = 0) : stage_(stage), misses_(misses) {}

 private:
  int stage_, misses_;
  std::vector<int> path_;
};
