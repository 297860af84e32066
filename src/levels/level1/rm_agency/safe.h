// The safe in the card index: five signs, of which the cipher tells three.
#pragma once

#include "content/code_puzzle.h"

class Safe : public CodePuzzle {
 public:
  explicit Safe(Hub& hub) : CodePuzzle(hub, {.signs = 5, .code = {1, 2, 5}}) {}

 private:
  std::string Sign(int sign) const override { return "spr_cardindex_button" + std::to_string(sign); }
  void Show() override;
  double Respond(int sign) override;
  void Refuse(Action end) override;
};
