/*
 * Holds the signs of a lock in three stages as two rows of equal length, ring_ and outside_, where
 * the same index means the same point. Turn() moves the ring past the outside, Exchange() swaps
 * the two signs at a point, and a stage is solved when outside_ equals its wanted row. Begin()
 * replaces both rows.
 */
#include "levels/levelext/mg_mgfight/fight_board.h"

#include <algorithm>
#include <numeric>

namespace {

const struct {
  std::vector<int> ring, wanted;
} rounds[FightBoard::stages] = {
    {{1, 2, 3}, {2, 3, 1}}, {{1, 2, 3, 4}, {2, 4, 3, 1}}, {{2, 1, 4, 3, 6, 5}, {1, 2, 3, 4, 5, 6}}};

const std::vector<int>& WantedIn(int stage) { return rounds[stage - 1].wanted; }

}  // namespace

int FightBoard::PointsOf(int stage) { return int(WantedIn(stage).size()); }

void FightBoard::Begin(int stage) {
  stage_ = stage;
  ring_ = rounds[stage - 1].ring;
  outside_.resize(ring_.size());
  std::iota(outside_.begin(), outside_.end(), first_blank);
}

bool FightBoard::IsFixed(int point) const { return Outside(point) == WantedIn(stage_)[size_t(point) - 1]; }
bool FightBoard::IsStageSolved() const { return outside_ == WantedIn(stage_); }

// {1, 2, 3} becomes {3, 1, 2}: the last sign comes round to the first point.
void FightBoard::Turn() { std::rotate(ring_.begin(), ring_.end() - 1, ring_.end()); }

void FightBoard::Exchange(int point) {
  if (!IsFixed(point)) std::swap(ring_[size_t(point) - 1], outside_[size_t(point) - 1]);
}

void FightBoard::Solve() {
  Begin(stages);
  // Brings the blanks onto the ring, so that the solved stage still has each sign once, as Load()
  // demands.
  ring_.swap(outside_);
  outside_ = WantedIn(stages);
}

void FightBoard::Save(nlohmann::json& record) const {
  record["stage"] = stage_;
  record["pos"] = ring_;
  record["pos_set"] = outside_;
}

void FightBoard::Load(const nlohmann::json& record) {
  Reset();
  const int stage = SavedField<int>(record, "stage").value_or(0);
  const auto ring = SavedField<std::vector<int>>(record, "pos");
  const auto outside = SavedField<std::vector<int>>(record, "pos_set");
  if (stage < 1 || stage > stages || !ring || !outside) return;
  Begin(stage);
  // All signs of the stage must be there, wherever they lie.
  std::vector<int> signs = ring_, saved = *ring;
  signs.insert(signs.end(), outside_.begin(), outside_.end());
  saved.insert(saved.end(), outside->begin(), outside->end());
  // With the ring's length right, the comparison of all signs also settles the length of outside_.
  if (ring->size() != ring_.size() || !std::ranges::is_permutation(signs, saved)) return Reset();
  ring_ = *ring;
  outside_ = *outside;
}
