/*
 * Exchanges, checks, solves and loads the ring's order; position_ keeps each segment's slot plus
 * one.
 */
#include "levels/level1/mg_mgshell/shell_board.h"

void ShellBoard::Exchange(int one, int other) {
  std::swap(position_[size_t(one) - 1], position_[size_t(other) - 1]);
}

bool ShellBoard::IsSolved() const {
  for (int segment = 1; segment <= segments; ++segment)
    if (!IsRight(segment)) return false;
  return true;
}

void ShellBoard::Solve() {
  for (int segment = 1; segment <= segments; ++segment)
    position_[size_t(segment) - 1] = RightSlot(segment) + 1;
}

void ShellBoard::Load(const nlohmann::json& record) {
  Reset();
  const auto saved = SavedField<std::vector<int>>(record, "loadPosition");
  // A list of another length or with repeated slots is ignored, and the order from Reset stays.
  if (saved && saved->size() == segments && AreDifferent(*saved, 1, segments)) position_ = *saved;
}
