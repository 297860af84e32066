/*
 * Steps through the points tool by tool, and saves and restores the place reached.
 */
#include "levels/levelext/rm_boardinghousehall/pulse_board.h"

void PulseBoard::Touch() {
  ++point_;
  // After tool 1, point 3 comes tool 2, point 1. The last tool runs on to point 4, which means
  // solved.
  if (point_ > points && tool_ < tools) ++tool_, point_ = 1;
}

void PulseBoard::Save(nlohmann::json& record) const {
  record["cur_level"] = tool_;
  record["cur_task"] = point_;
}

void PulseBoard::Load(const nlohmann::json& record) {
  Reset();
  const int tool = SavedField<int>(record, "cur_level").value_or(0);
  const int point = SavedField<int>(record, "cur_task").value_or(0);
  // Only the last tool may stand at point 4. A missing field reads as 0 and leaves the board
  // reset.
  if (tool < 1 || tool > tools || point < 1 || point > points + (tool == tools)) return;
  tool_ = tool;
  point_ = point;
}
