/*
 * Holds the rules of the sliding tiles: each tile has its place in a list, and the free place is
 * worked out from that list whenever it is needed.
 */
#include "levels/level2/rm_rivorusroom/tiles_board.h"

#include <cstdlib>
#include <numeric>

namespace {

constexpr int side = 4, places = side * side;

}  // namespace

std::vector<int> TilesBoard::Ordered() {
  std::vector<int> ordered(tiles);
  std::iota(ordered.begin(), ordered.end(), 1);
  return ordered;
}

int TilesBoard::Free() const {
  // The places 1 to 16 add up to 136, and what the tiles leave of it is the free one. At the start
  // they take 129, so place 7 is free.
  return std::accumulate(places_.begin(), places_.end(), places * (places + 1) / 2, std::minus());
}

bool TilesBoard::CanMove(int tile) const {
  const int from = PlaceOf(tile) - 1, to = Free() - 1;
  // Exactly one step along a row or a column. Places 4 and 5 follow each other but lie on
  // different rows: 1 + 3 is 4, so no move.
  return std::abs(from / side - to / side) + std::abs(from % side - to % side) == 1;
}

// Doesn't check the rule itself; the caller asks CanMove first.
void TilesBoard::Move(int tile) { places_[size_t(tile) - 1] = Free(); }

void TilesBoard::Load(const nlohmann::json& record) {
  const auto saved = SavedField<std::vector<int>>(record, "value");
  // Two tiles on one place would make the sum in Free wrong, so such a record gives the starting
  // order instead.
  places_ = saved && saved->size() == tiles && AreDifferent(*saved, 1, places) ? *saved : start_;
}
