/*
 * Keeps the steps of the six feathers and moves linked ones together. Move clamps every step to
 * its groove, so a linked feather that already stands at an end stays there while the others go
 * on. The board is solved when all stand at step 1. Load takes back only the strings that Save
 * writes, and otherwise leaves the board reset.
 */
#include "levels/levelext/mg_mgstonefeathers/feathers_board.h"

#include <algorithm>

namespace {

struct Link {
  int feather, moved, by;
};

constexpr Link links[] = {{1, 3, -1}, {1, 4, 1},  {2, 3, 1}, {2, 5, 1}, {3, 5, -1},
                          {4, 5, 1},  {5, 2, -1}, {5, 3, 1}, {6, 2, 1}, {6, 4, -1}};

// In the record
std::string NameOf(int feather) { return "obj" + std::to_string(feather); }
std::string Position(int feather, int step) { return std::to_string(feather) + "_" + std::to_string(step); }

}  // namespace

bool FeathersBoard::Move(int feather, int by) {
  const auto move = [this](int moved, int way) {
    int& step = steps_[size_t(moved) - 1];
    return std::exchange(step, std::clamp(step + way, 1, steps)) != step;
  };
  if (!move(feather, by)) return false;
  // The last number gives the direction: from the start, Move(1, -1) lifts 1 and 4 to step 5,
  // while 3 would go to 7 and stays at 6. Followers take none of their own along.
  for (const Link& link : links)
    if (link.feather == feather) move(link.moved, by * link.by);
  return true;
}

bool FeathersBoard::IsSolved() const {
  return std::ranges::all_of(steps_, [](int step) { return step == 1; });
}

void FeathersBoard::Save(nlohmann::json& record) const {
  nlohmann::json& saved = record["cur_positions"] = nlohmann::json::object();
  for (int feather = 1; feather <= feathers; ++feather)
    saved[NameOf(feather)] = Position(feather, StepOf(feather));
}

void FeathersBoard::Load(const nlohmann::json& record) {
  Reset();
  auto saved = SavedField<std::map<std::string, std::string>>(record, "cur_positions");
  if (!saved) return;
  std::array<int, feathers> loaded;
  for (int feather = 1; feather <= feathers; ++feather) {
    int step = steps;
    while (step > 0 && (*saved)[NameOf(feather)] != Position(feather, step)) --step;
    // A missing entry reads as an empty string and matches no step. Since steps_ is assigned only
    // after all six are read, a bad record changes nothing beyond the reset.
    if (step == 0) return;
    loaded[size_t(feather) - 1] = step;
  }
  steps_ = loaded;
}
