/*
 * Sorting its own copy brings equal numbers side by side and the extremes to the ends; an empty
 * list passes.
 */
#include "content/board.h"

#include <algorithm>

bool AreDifferent(std::vector<int> numbers, int first, int last) {
  std::ranges::sort(numbers);
  return std::ranges::adjacent_find(numbers) == numbers.end() &&
         (numbers.empty() || (numbers.front() >= first && numbers.back() <= last));
}
