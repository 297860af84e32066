// Signs that are pressed in the right order, each of them once. They are counted from 1.
#pragma once

#include "content/board.h"

struct CodeRules {
  int signs;
  std::vector<int> code;
  bool tells_at_once = false;  // a wrong press is taken back alone; none: all are, when the code is complete
};

class CodeBoard : public Board {
 public:
  explicit CodeBoard(CodeRules rules) : rules_(std::move(rules)) {}

  int Signs() const { return rules_.signs; }
  const std::vector<int>& Presses() const { return presses_; }
  bool IsPressed(int sign) const;
  void Press(int sign) { presses_.push_back(sign); }
  bool IsWrong() const;  // so something must be taken back
  void TakeBack();
  int Next() const;  // what leads on; 0: nothing is left to press

  bool IsSolved() const override { return presses_ == rules_.code; }
  void Solve() override { presses_ = rules_.code; }
  void Reset() override { presses_.clear(); }
  void Save(nlohmann::json& record) const override { record["value"] = presses_; }
  void Load(const nlohmann::json& record) override;

 private:
  bool IsBegunRight() const;

  CodeRules rules_;
  std::vector<int> presses_;
};
