/*
 * Tells which buttons are pressed and restores the presses from a record.
 */
#include "levels/level1/rm_agency/code_board.h"

#include <algorithm>

bool CodeBoard::IsPressed(int button) const { return std::ranges::find(presses_, button) != presses_.end(); }

void CodeBoard::Load(const nlohmann::json& record) {
  const auto saved = SavedField<std::vector<int>>(record, "value").value_or(std::vector<int>());
  // {1, 3} is kept, being unfinished, but {1, 3, 4} is dropped: with a full wrong row Next() would
  // read past the code.
  const bool is_possible = saved == code_ || (saved.size() < code_.size() && AreDifferent(saved, 1, buttons));
  presses_ = is_possible ? saved : std::vector<int>();
}
