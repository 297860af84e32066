// A lock that opens when its buttons are pressed in the right order.
#pragma once

#include "content/board.h"

class CodeBoard : public Board {
 public:
  static constexpr int buttons = 5;  // counted from 1

  void Press(int button) { presses_.push_back(button); }
  bool IsPressed(int button) const;
  int Presses() const { return int(presses_.size()); }
  bool IsWrong() const { return presses_.size() == code_.size() && !IsSolved(); }
  int Next() const { return IsSolved() ? 0 : code_[presses_.size()]; }  // of the code

  bool IsSolved() const override { return presses_ == code_; }
  void Solve() override { presses_ = code_; }
  void Reset() override { presses_.clear(); }
  void Save(nlohmann::json& record) const override { record["value"] = presses_; }
  void Load(const nlohmann::json& record) override;

 private:
  std::vector<int> code_ = {1, 2, 5}, presses_;
};
