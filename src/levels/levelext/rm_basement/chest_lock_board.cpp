/*
 * Turns the wheels, finds the first wrong one, and restores saved digits only if there are four of
 * them, each from 0 to 9; otherwise the starting digits stay.
 */
#include "levels/levelext/rm_basement/chest_lock_board.h"

#include <algorithm>

void ChestLockBoard::Turn(int wheel, int by) {
  int& digit = shown_[size_t(wheel) - 1];
  // Adding digits first lets a wheel go back below 0: 0 turned by -1 gives 9.
  digit = (digit + digits + by) % digits;
}

int ChestLockBoard::NextToTurn() const {
  const auto wrong = std::ranges::mismatch(shown_, code).in1;
  return wrong == shown_.end() ? 0 : int(wrong - shown_.begin()) + 1;
}

void ChestLockBoard::Load(const nlohmann::json& record) {
  Reset();
  const auto saved = SavedField<Digits>(record, "value");
  const auto is_digit = [](int digit) { return digit >= 0 && digit < digits; };
  if (saved && saved->size() == wheels && std::ranges::all_of(*saved, is_digit)) shown_ = *saved;
}
