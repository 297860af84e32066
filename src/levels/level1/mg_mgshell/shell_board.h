// A ring of sixteen segments in sixteen slots, counted from the top against the clock. Any two are exchanged.
#pragma once

#include "content/board.h"

class ShellBoard : public Board {
 public:
  static constexpr int segments = 16;  // counted from 1

  int SlotOf(int segment) const { return position_[size_t(segment) - 1] - 1; }
  static int RightSlot(int segment) { return (segments + 1 - segment) % segments; }
  bool IsRight(int segment) const { return SlotOf(segment) == RightSlot(segment); }
  void Exchange(int one, int other);

  bool IsSolved() const override;
  void Solve() override;
  void Reset() override { *this = {}; }
  void Save(nlohmann::json& record) const override { record["loadPosition"] = position_; }
  void Load(const nlohmann::json& record) override;

 private:
  std::vector<int> position_ = {1, 13, 7, 11, 15, 10, 16, 14, 12, 2, 9, 8, 3, 6, 4, 5};  // slot + 1
};
