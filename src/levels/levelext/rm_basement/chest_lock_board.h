// Four wheels with the digits from 0 to 9. They are counted from 1.
#pragma once

#include <vector>

#include "content/board.h"

class ChestLockBoard : public Board {
 public:
  static constexpr int wheels = 4, digits = 10;

  int DigitOf(int wheel) const { return shown_[size_t(wheel) - 1]; }
  void Turn(int wheel, int by = 1);
  int NextToTurn() const;  // the first that is wrong; 0: none

  bool IsSolved() const override { return shown_ == code; }
  void Solve() override { shown_ = code; }
  void Reset() override { *this = {}; }
  void Save(nlohmann::json& record) const override { record["value"] = shown_; }
  void Load(const nlohmann::json& record) override;

 private:
  using Digits = std::vector<int>;
  static inline const Digits code = {5, 6, 7, 2};

  Digits shown_ = {2, 7, 7, 4};
};
