/*
 * Keeps which half stands on which stand, lowest first. Move and Load both ask Takes, so a stand
 * holds nothing, one half, or a lower half with one more on it. An upper half on no stand counts
 * as laid aside.
 */
#include "levels/level1/rm_guestroom/dolls_board.h"

#include <algorithm>

namespace {

constexpr int upper = 1, lower = 2;

bool Takes(const DollsBoard::Stand& stand) {
  return stand.empty() || (stand.size() == 1 && stand.front().part == lower);
}

}  // namespace

bool DollsBoard::IsFree(Half half) const {
  return std::ranges::none_of(stands_,
                              [&](const Stand& stand) { return stand.size() > 1 && stand.front() == half; });
}

bool DollsBoard::Move(Half half, int stand) {
  if (!IsFree(half)) return false;
  // The half is lifted before the goal is asked, so that an upper half can be put back on its own
  // stand: {lower, upper} shrinks to {lower}, which takes it. If the goal refuses, this copy
  // undoes the lifting.
  const auto before = stands_;
  for (Stand& left : stands_) std::erase(left, half);
  Stand& goal = stands_[size_t(stand) - 1];
  const bool is_taken = Takes(goal);
  if (is_taken)
    goal.push_back(half);
  else
    stands_ = before;
  return is_taken;
}

void DollsBoard::LayAside(Half half) {
  if (half.part != upper) return;
  for (Stand& left : stands_) std::erase(left, half);
}

bool DollsBoard::IsWhole(int doll) const { return On(doll) == Stand{{doll, lower}, {doll, upper}}; }

bool DollsBoard::IsSolved() const {
  for (int doll = 1; doll <= dolls; ++doll)
    if (!IsWhole(doll)) return false;
  return true;
}

void DollsBoard::Solve() {
  for (int doll = 1; doll <= dolls; ++doll) stands_[size_t(doll) - 1] = {{doll, lower}, {doll, upper}};
}

void DollsBoard::Save(nlohmann::json& record) const {
  nlohmann::json& saved = record["value"] = nlohmann::json::array();
  for (const Stand& stand : stands_) {
    nlohmann::json& halves = saved.emplace_back(nlohmann::json::array());
    for (const Half& half : stand) halves.push_back({half.doll, half.part});
  }
}

void DollsBoard::Load(const nlohmann::json& record) {
  Reset();
  using Halves = std::vector<std::array<int, 2>>;
  const auto saved = SavedField<std::vector<Halves>>(record, "value").value_or(std::vector<Halves>());
  if (saved.size() != dolls) return;
  std::array<Stand, dolls> stands;
  std::vector<int> there;  // the lower halves can't be anywhere else
  int lower_halves = 0;
  for (size_t stand = 0; stand < saved.size(); ++stand)
    for (const auto& [doll, part] : saved[stand]) {
      if (doll < 1 || doll > dolls || part < upper || part > lower || !Takes(stands[stand])) return;
      stands[stand].push_back({doll, part});
      // A different number for each half, from 3 for {1, 1} to 8 for {3, 2}, so a half saved twice
      // shows up.
      there.push_back(doll * 2 + part);
      lower_halves += part == lower;
    }
  // Upper halves may be absent, lower ones not. A record that fails any check leaves the board as
  // Reset made it.
  if (lower_halves == dolls && AreDifferent(there, 0, 2 * dolls + lower)) stands_ = stands;
}
