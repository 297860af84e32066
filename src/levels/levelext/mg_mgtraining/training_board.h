// Nineteen chips and as many slots. A chip belongs upright in the slot of its own number; it may lie in any
// that is free. Both are counted from 1.
#pragma once

#include <vector>

#include "content/board.h"

class TrainingBoard : public Board {
 public:
  static constexpr int chips = 19, steps = 6, no_slot = 0;

  int SlotOf(int chip) const { return slots_[size_t(chip) - 1]; }
  int StepOf(int chip) const { return turned_[size_t(chip) - 1]; }  // 1 to 6; 6: upright
  bool IsFree(int slot) const;
  bool IsRight(int chip) const { return SlotOf(chip) == chip && StepOf(chip) == steps; }
  void Lay(int chip, int slot) { slots_[size_t(chip) - 1] = slot; }
  void Turn(int chip, int by = 1);

  bool IsSolved() const override;
  void Solve() override;
  void Reset() override { *this = {}; }
  void Save(nlohmann::json& record) const override;
  void Load(const nlohmann::json& record) override;

 private:
  std::vector<int> slots_ = {0, 0, 0, 0, 0, 0, 0, 0, 0, 10, 0, 0, 0, 0, 0, 0, 0, 0, 0};
  std::vector<int> turned_ = {1, 2, 3, 4, 5, 6, 1, 2, 3, 6, 4, 5, 6, 1, 2, 3, 4, 5, 6};
};
