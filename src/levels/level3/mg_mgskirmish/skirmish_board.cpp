/*
 * Holds the path hit so far and judges it against the fixed one of its stage. Hit lets it grow
 * plate by plate, IsHit and IsMissed judge it, and NextStage or TryAgain empties it for the next
 * attempt.
 */
#include "levels/level3/mg_mgskirmish/skirmish_board.h"

#include <algorithm>

namespace {

const std::vector<int> paths[SkirmishBoard::stages] = {{3, 4, 5, 2, 1, 6},       {4, 8, 5, 1, 3, 7},
                                                       {8, 6, 4, 2, 3, 5, 7},    {5, 7, 3, 4, 8, 2, 6},
                                                       {1, 5, 4, 6, 3, 7, 2, 8}, {2, 5, 8, 7, 3, 4, 1, 6}};

const std::vector<int>& PathOf(int stage) { return paths[stage - 1]; }

}  // namespace

bool SkirmishBoard::CanHit(int plate) const { return std::ranges::find(path_, plate) == path_.end(); }

bool SkirmishBoard::IsHit() const {
  // At stage 1 both 3 4 5 2 1 6 and 6 1 2 5 4 3 are right.
  return path_ == PathOf(stage_) ||
         std::ranges::equal(path_.rbegin(), path_.rend(), PathOf(stage_).begin(), PathOf(stage_).end());
}

bool SkirmishBoard::IsMissed() const { return path_.size() == PathOf(stage_).size() && !IsHit(); }

bool SkirmishBoard::TryAgain() {
  path_.clear();
  if (++misses_ < most_misses) return true;
  *this = {};
  return false;
}

void SkirmishBoard::Solve() {
  stage_ = stages;
  path_ = PathOf(stages);
}

void SkirmishBoard::Save(nlohmann::json& record) const {
  record["stage"] = stage_;
  record["mistakes"] = misses_;
  record["value"] = path_;
}

void SkirmishBoard::Load(const nlohmann::json& record) {
  const int stage = SavedField<int>(record, "stage").value_or(0);
  const int misses = SavedField<int>(record, "mistakes").value_or(-1);
  const auto path = SavedField<std::vector<int>>(record, "value");
  *this = {};
  // The board is fresh by now, so a record that fails here leaves stage 1 with no misses; a path
  // shorter than the stage's is accepted.
  if (stage < 1 || stage > stages || misses < 0 || misses >= most_misses || !path ||
      path->size() > PathOf(stage).size() || !AreDifferent(*path, 1, plates))
    return;
  *this = {stage, misses};
  path_ = *path;
}
