// Sixteen locks in two columns, exchanged from one to the other until each lies beside its own number. Places
// 1 to 8 are the left column from above, 9 to 16 the right one.
#pragma once

#include "content/exchange_board.h"

class LocksBoard : public ExchangeBoard {
 public:
  static constexpr int rows = 8, locks = 2 * rows;

  LocksBoard() : ExchangeBoard({.places = {10, 13, 16, 14, 6, 1, 3, 4, 12, 11, 8, 15, 7, 9, 2, 5}}) {}
  int ColumnOf(int lock) const { return Column(PlaceOf(lock)); }
  bool IsInItsColumn(int lock) const { return ColumnOf(lock) == Column(lock); }

  void Save(nlohmann::json& record) const override;
  void Load(const nlohmann::json& record) override;

 private:
  static int Column(int place) { return place > rows; }
};
