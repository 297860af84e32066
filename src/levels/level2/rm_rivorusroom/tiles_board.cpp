#include "levels/level2/rm_rivorusroom/tiles_board.h"

#include <algorithm>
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
  return std::accumulate(places_.begin(), places_.end(), places * (places + 1) / 2, std::minus());
}

std::vector<int> TilesBoard::Pushed(int tile) const {
  const int from = PlaceOf(tile) - 1, to = Free() - 1;
  const bool is_in_row = from / side == to / side;
  if (!is_in_row && from % side != to % side) return {};
  const int step = (is_in_row ? 1 : side) * (from < to ? -1 : 1);
  std::vector<int> pushed;
  for (int place = to; place != from;) {
    place += step;
    pushed.push_back(int(std::ranges::find(places_, place + 1) - places_.begin()) + 1);
  }
  return pushed;
}

void TilesBoard::Move(int tile) { places_[size_t(tile) - 1] = Free(); }

void TilesBoard::Load(const nlohmann::json& record) {
  const auto saved = SavedField<std::vector<int>>(record, "value");
  places_ = saved && saved->size() == tiles && AreDifferent(*saved, 1, places) ? *saved : start_;
}
