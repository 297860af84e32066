/*
 * Keeps the angles of the two hands within one turn, moves them by half hours, and tells which
 * hand has still to be set.
 */
#include "levels/level2/rm_servantshouse/clock_board.h"

#include <cmath>

void ClockBoard::Turn(int hand, int by) {
  double& angle = angles_[size_t(hand) - 1];
  // Angles grow against the clock, so going on means subtracting. The added turn keeps the result
  // from being negative: one step on from 0 gives 23/24 of a turn.
  angle = std::fmod(angle - by * step + full_turn, full_turn);
}

bool ClockBoard::IsAt(int hand, double angle) const { return std::abs(AngleOf(hand) - angle) < near; }

// The first hand may stop at either, and the second belongs at the other.
int ClockBoard::NextToTurn() const {
  if (!IsAt(1, four) && !IsAt(1, seven)) return 1;
  return IsAt(2, IsAt(1, four) ? seven : four) ? 0 : 2;
}

void ClockBoard::Load(const nlohmann::json& record) {
  // Comes first, so that a missing record or one of the wrong length leaves the starting position.
  Reset();
  const auto saved = SavedField<std::vector<double>>(record, "value");
  if (!saved || saved->size() != angles_.size()) return;
  for (size_t hand = 0; hand < angles_.size(); ++hand)
    angles_[hand] = std::fmod(std::fmod((*saved)[hand], full_turn) + full_turn, full_turn);
}
