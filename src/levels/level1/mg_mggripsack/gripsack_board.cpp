/*
 * Keeps only the point of each stone and works out the rest: the free point from the sum of the
 * positions, and a move from whether the stone's point links to it. A loaded position has to pass
 * checks before it replaces the start.
 */
#include "levels/level1/mg_mggripsack/gripsack_board.h"

#include <algorithm>
#include <numeric>

std::span<const int> GripsackBoard::Links(int point) {
  // Each line is entered at both ends, as 1 lists 14 and 14 lists 1, so a slide can be taken back.
  static const std::vector<int> links[points] = {
      {2, 4, 14, 15},     {1, 3, 15, 16},        {2, 4, 16, 17}, {1, 3, 14, 17},        {6, 8, 13, 19},
      {5, 7, 12, 19},     {6, 8, 11, 12},        {5, 7, 11, 13}, {10, 12, 14, 18},      {9, 18, 19},
      {7, 8, 12, 13, 17}, {6, 7, 9, 11, 14, 19}, {5, 8, 11, 19}, {1, 4, 9, 12, 15, 17}, {1, 2, 14, 16, 18},
      {2, 3, 15, 17},     {3, 4, 11, 14, 16},    {9, 10, 15},    {5, 6, 10, 12, 13},    {}};
  return links[point - 1];
}

int GripsackBoard::FreePoint() const {
  // The points add up to 210 and the starting stones to 195, so 15 is free. This needs all
  // positions to differ.
  return points * (points + 1) / 2 - std::accumulate(position_.begin(), position_.end(), 0);
}

int GripsackBoard::WayOut(int stone) const {
  const std::span<const int> links = Links(PointOf(stone));
  const int free = FreePoint();
  return std::ranges::find(links, free) == links.end() ? 0 : free;
}

void GripsackBoard::Slide(int stone) {
  if (const int target = WayOut(stone)) position_[size_t(stone) - 1] = target;
}

bool GripsackBoard::IsSolved() const {
  for (int stone = 1; stone <= stones; ++stone)
    if (PointOf(stone) != stone && PointOf(stone) != points) return false;
  return true;
}

void GripsackBoard::Solve() { std::iota(position_.begin(), position_.end(), 1); }

void GripsackBoard::Load(const nlohmann::json& record) {
  // Comes first, so that a rejected record leaves the starting position.
  Reset();
  GripsackBoard saved;
  saved.position_ = SavedField<std::vector<int>>(record, "position").value_or(std::vector<int>());
  if (saved.position_.size() != stones || !AreDifferent(saved.position_, 1, points)) return;
  // With point 20 free nothing can move.
  if (saved.FreePoint() != points || saved.IsSolved()) *this = saved;
}
