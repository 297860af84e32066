// A recipe is chosen, and then followed: nine steps, each with a thing that is put where it belongs.
#pragma once

#include <array>

#include "content/board.h"

enum MedicineStep {
  powder_in_bowl,
  flower_cut,
  flower_in_flask,
  juice_in_bowl,
  masher_in_bowl,
  berries_in_bowl,
  paste_on_saucer,
  burner_lit,
  saucer_heated,
  medicine_steps
};

class MedicineBoard : public Board {
 public:
  bool HasRecipe() const { return has_recipe_; }
  void ChooseRecipe() { has_recipe_ = true; }
  bool IsDone(MedicineStep step) const { return is_done_[size_t(step)]; }
  bool IsMashed() const { return IsDone(masher_in_bowl) && IsDone(berries_in_bowl); }
  // Whether what the step needs is there to be taken.
  bool CanTake(MedicineStep step) const;
  bool Do(MedicineStep step);  // false: something else comes first

  bool IsSolved() const override { return IsDone(saucer_heated); }
  void Solve() override;
  void Reset() override { is_done_ = {}; }  // the recipe stays
  void Save(nlohmann::json& record) const override;
  void Load(const nlohmann::json& record) override;

 private:
  bool IsReadyFor(MedicineStep step) const;  // all that comes before it is done

  bool has_recipe_ = false;
  std::array<bool, medicine_steps> is_done_ = {};
};
