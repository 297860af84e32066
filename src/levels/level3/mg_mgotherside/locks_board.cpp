/*
 * Turns the places of the locks into two saved lists, the lock in each row of a column, and back.
 */
#include "levels/level3/mg_mgotherside/locks_board.h"

void LocksBoard::Save(nlohmann::json& record) const {
  std::vector<int> columns[2] = {std::vector<int>(rows), std::vector<int>(rows)};
  // Place 11 is row (11 - 1) % 8 = 2 of the right column.
  for (int lock = 1; lock <= locks; ++lock) columns[ColumnOf(lock)][size_t(PlaceOf(lock) - 1) % rows] = lock;
  record["left"] = columns[0];
  record["right"] = columns[1];
}

void LocksBoard::Load(const nlohmann::json& record) {
  std::vector<int> lying = SavedField<std::vector<int>>(record, "left").value_or(std::vector<int>());
  const auto right = SavedField<std::vector<int>>(record, "right").value_or(std::vector<int>());
  lying.insert(lying.end(), right.begin(), right.end());
  std::vector<int> places(locks);
  for (size_t place = 0; place < lying.size(); ++place)
    if (lying[place] >= 1 && lying[place] <= locks) places[size_t(lying[place]) - 1] = int(place) + 1;
  // A lock that the record doesn't name is passed on with place 0.
  ExchangeBoard::Load({{"value", places}});
}
