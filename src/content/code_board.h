// Signs that are pressed, each of them once, mostly in the right order. They are counted from 1.
#pragma once

#include "content/board.h"

struct CodeRules {
  int signs;
  std::vector<int> code;
  bool tells_at_once = false;  // a wrong press is taken back alone; none: all are, when the code is complete
  bool in_any_order = false;   // then the code is all signs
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

  bool IsSolved() const override { return IsBegunRight() && presses_.size() == rules_.code.size(); }
  void Solve() override { presses_ = rules_.code; }
  void Reset() override { presses_.clear(); }
  void Save(nlohmann::json& record) const override { record["value"] = presses_; }
  void Load(const nlohmann::json& record) override;

 private:
  bool IsBegunRight() const;

  CodeRules rules_;
  std::vector<int> presses_;
};
