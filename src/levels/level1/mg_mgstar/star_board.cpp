/*
 * Keeps the turn and the set mark of each tile for two pictures, and works on the one that stage_
 * selects through At(). Turn changes a tile's quarters, Set accepts it only at 4, and a full
 * picture lets the caller move on with NextStage. Save and Load handle both pictures at once.
 */
#include "levels/level1/mg_mgstar/star_board.h"

#include <algorithm>

void StarBoard::Turn(int tile, int by) {
  int& quarters = At().quarters[size_t(tile)];
  // Turning by 1 counts down and wraps: 4 gives 6 % 4 + 1 = 3, and 1 gives 3 % 4 + 1 = 4. A by
  // above 4 could make the remainder negative and leave the range 1 to 4.
  quarters = (quarters + 3 - by) % 4 + 1;
}

bool StarBoard::Set(int tile) {
  if (Quarters(tile) != 4) return false;
  At().is_set[size_t(tile)] = 1;
  return true;
}

bool StarBoard::IsStageSet() const {
  return std::ranges::all_of(At().is_set, [](int is_set) { return is_set == 1; });
}

void StarBoard::Solve() {
  // Fills one picture per call; from a full first picture it steps on and fills the second.
  if (IsStageSet()) NextStage();
  At().is_set.fill(1);
}

void StarBoard::Save(nlohmann::json& record) const {
  record["stage"] = stage_;
  record["ang"] = {pictures_[0].quarters, pictures_[1].quarters};
  record["value"] = {pictures_[0].is_set, pictures_[1].is_set};
}

void StarBoard::Load(const nlohmann::json& record) {
  *this = {};
  using Pictures = std::vector<std::vector<int>>;
  const int stage = SavedField<int>(record, "stage").value_or(0);
  const Pictures quarters = SavedField<Pictures>(record, "ang").value_or(Pictures());
  const Pictures is_set = SavedField<Pictures>(record, "value").value_or(Pictures());
  const auto are_within = [](const Pictures& pictures, int first, int last) {
    return pictures.size() == 2 && std::ranges::all_of(pictures, [=](const std::vector<int>& numbers) {
             return numbers.size() == tiles && std::ranges::all_of(numbers, [=](int number) {
                      return number >= first && number <= last;
                    });
           });
  };
  // A missing field became 0 or an empty list above and fails here too, so a record is taken whole
  // or not at all.
  if (stage < 1 || stage > 2 || !are_within(quarters, 1, 4) || !are_within(is_set, 0, 1)) return;
  stage_ = stage;
  for (size_t picture = 0; picture < 2; ++picture) {
    std::ranges::copy(quarters[picture], pictures_[picture].quarters.begin());
    std::ranges::copy(is_set[picture], pictures_[picture].is_set.begin());
  }
}
