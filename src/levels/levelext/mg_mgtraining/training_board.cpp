/*
 * Keeps for each chip the slot it lies in and the step it is turned to, in two lists indexed by
 * chip number less one. Slots have no list of their own: whether one is free is found by searching
 * the chips. Load resets first and replaces both lists together, or neither.
 */
#include "levels/levelext/mg_mgtraining/training_board.h"

#include <algorithm>
#include <numeric>

bool TrainingBoard::IsFree(int slot) const { return std::ranges::find(slots_, slot) == slots_.end(); }

void TrainingBoard::Turn(int chip, int by) {
  int& step = turned_[size_t(chip) - 1];
  // A positive turn counts down: 3 becomes 2, and 1 becomes 6. Adding steps keeps the remainder
  // from going negative for any turn of up to a full round.
  step = (step + steps - 1 - by) % steps + 1;
}

bool TrainingBoard::IsSolved() const {
  for (int chip = 1; chip <= chips; ++chip)
    if (!IsRight(chip)) return false;
  return true;
}

void TrainingBoard::Solve() {
  std::iota(slots_.begin(), slots_.end(), 1);
  std::ranges::fill(turned_, steps);
}

void TrainingBoard::Save(nlohmann::json& record) const {
  record["value"] = slots_;
  record["ang"] = turned_;
}

void TrainingBoard::Load(const nlohmann::json& record) {
  Reset();
  const auto slots = SavedField<std::vector<int>>(record, "value");
  const auto turned = SavedField<std::vector<int>>(record, "ang");
  if (!slots || !turned || slots->size() != chips || turned->size() != chips) return;
  std::vector<int> taken = *slots;
  // Many chips may lie in no slot at once, so the zeros are dropped before the slots are compared
  // for duplicates.
  std::erase(taken, no_slot);
  const auto is_step = [](int step) { return step >= 1 && step <= steps; };
  if (!AreDifferent(taken, 1, chips) || !std::ranges::all_of(*turned, is_step)) return;
  slots_ = *slots;
  turned_ = *turned;
}
