/*
 * Keeps which of the nine steps are done and decides what may come next. During play Do is the
 * gate: it refuses a step that is done already, out of turn or without a recipe. CanTake is looser
 * and says whether the thing can be picked up. Load puts a saved game through the same IsReadyFor
 * rules, so a record that breaks them leaves an empty board.
 */
#include "levels/level2/mg_mgmedicinebox/medicine_board.h"

#include <algorithm>

bool MedicineBoard::CanTake(MedicineStep step) const {
  switch (step) {
    case flower_cut:
    case berries_in_bowl:
      return !IsDone(step);
    case flower_in_flask:
      return IsDone(flower_cut) && !IsDone(flower_in_flask);
    case masher_in_bowl:  // it stands there until there are berries to mash
      return !IsDone(masher_in_bowl) || IsMashed();
    case paste_on_saucer:
      // The bowl can be lifted once it holds powder, except while the masher stands in it without
      // berries.
      return IsDone(powder_in_bowl) && CanTake(masher_in_bowl);
    case saucer_heated:
      return IsDone(paste_on_saucer) && !IsDone(saucer_heated);
    default:
      return true;
  }
}

bool MedicineBoard::IsReadyFor(MedicineStep step) const {
  static const std::vector<MedicineStep> first[medicine_steps] = {
      {},
      {},
      {flower_cut},
      {powder_in_bowl, flower_in_flask},
      {juice_in_bowl},
      {juice_in_bowl},
      {masher_in_bowl, berries_in_bowl, burner_lit},
      {},
      {paste_on_saucer}};
  return has_recipe_ &&
         std::ranges::all_of(first[step], [this](MedicineStep earlier) { return IsDone(earlier); });
}

bool MedicineBoard::Do(MedicineStep step) {
  if (IsDone(step) || !IsReadyFor(step)) return false;
  is_done_[size_t(step)] = true;
  return true;
}

void MedicineBoard::Solve() {
  has_recipe_ = true;
  is_done_.fill(true);
}

void MedicineBoard::Save(nlohmann::json& record) const {
  record["paper"] = has_recipe_;
  record["items"] = is_done_;
}

void MedicineBoard::Load(const nlohmann::json& record) {
  *this = {};
  MedicineBoard saved;
  saved.has_recipe_ = SavedField<bool>(record, "paper").value_or(false);
  const std::vector<bool> done = SavedField<std::vector<bool>>(record, "items").value_or(std::vector<bool>());
  if (done.size() != medicine_steps) return;
  // The whole list is copied in before the check because a step can wait for one with a higher
  // number: paste_on_saucer (6) needs burner_lit (7).
  std::ranges::copy(done, saved.is_done_.begin());
  for (int step = 0; step < medicine_steps; ++step)
    if (done[size_t(step)] && !saved.IsReadyFor(MedicineStep(step))) return;
  *this = saved;
}
