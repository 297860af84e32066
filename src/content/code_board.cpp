/*
 * Judges a list of presses against the code; the list is the whole state, and the rest is worked
 * out from it.
 */
#include "content/code_board.h"

#include <algorithm>

bool CodeBoard::IsPressed(int sign) const { return std::ranges::find(presses_, sign) != presses_.end(); }

// The length is compared first, or std::equal would read past the end of the code.
bool CodeBoard::IsBegunRight() const {
  return presses_.size() <= rules_.code.size() &&
         (rules_.in_any_order || std::equal(presses_.begin(), presses_.end(), rules_.code.begin()));
}

// With the code 3, 1, 2 a first press of 1 is wrong at once if the board tells at once, otherwise
// only when three signs are pressed.
bool CodeBoard::IsWrong() const {
  return !IsBegunRight() && (rules_.tells_at_once || presses_.size() >= rules_.code.size());
}

void CodeBoard::TakeBack() { rules_.tells_at_once ? presses_.pop_back() : presses_.clear(); }

// After a mistake any press will do: the sooner it is over, the better.
int CodeBoard::Next() const {
  if (IsSolved()) return 0;
  // Begun right and not solved means fewer presses than the code has, so the index is valid.
  if (IsBegunRight() && !rules_.in_any_order) return rules_.code[presses_.size()];
  int next = 1;
  while (IsPressed(next)) ++next;
  return next;
}

// A saved 3, 2 for the code 3, 1, 2 comes back as 3 if the board tells at once. The loop ends at
// the latest with an empty list, which is never wrong.
void CodeBoard::Load(const nlohmann::json& record) {
  presses_ = SavedField<std::vector<int>>(record, "value").value_or(std::vector<int>());
  if (presses_.size() > rules_.code.size() || !AreDifferent(presses_, 1, rules_.signs)) presses_.clear();
  while (IsWrong()) TakeBack();
}
