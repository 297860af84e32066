/*
 * Looks up, completes and restores the list of glued pieces, whose length alone tells whether the
 * page is whole.
 */
#include "levels/levelext/rm_basement/torn_page_board.h"

#include <algorithm>

bool TornPageBoard::IsGlued(int piece) const { return std::ranges::find(glued_, piece) != glued_.end(); }

void TornPageBoard::Solve() {
  // Pieces already glued are skipped, so the list ends with exactly ten entries: with 3 and 7 in
  // it, the other eight are added.
  for (int piece = 1; piece <= pieces; ++piece)
    if (!IsGlued(piece)) Glue(piece);
}

void TornPageBoard::Load(const nlohmann::json& record) {
  glued_ = SavedField<std::vector<int>>(record, "posted").value_or(std::vector<int>());
  // A list that fails the check is dropped whole, because a piece entered twice would count twice
  // in IsSolved.
  if (!AreDifferent(glued_, 1, pieces)) glued_.clear();
}
