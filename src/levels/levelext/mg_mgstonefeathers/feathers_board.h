// Six feathers in grooves of six steps, counted from 1 at the top. A feather that moves by a step takes
// others along, up or down.
#pragma once

#include <array>

#include "content/board.h"

class FeathersBoard : public Board {
 public:
  static constexpr int feathers = 6, steps = 6;

  int StepOf(int feather) const { return steps_[size_t(feather) - 1]; }
  bool Move(int feather, int by);  // 1 down, -1 up; false at the end of its groove

  bool IsSolved() const override;
  void Solve() override { steps_.fill(1); }
  void Reset() override { steps_.fill(steps); }
  void Save(nlohmann::json& record) const override;
  void Load(const nlohmann::json& record) override;

 private:
  std::array<int, feathers> steps_ = {steps, steps, steps, steps, steps, steps};
};
