// The closet with the souvenirs: six signs, of which the landlady's note tells three.
#pragma once

#include "content/code_puzzle.h"

class ClosetLock : public CodePuzzle {
 public:
  explicit ClosetLock(Hub& hub) : CodePuzzle(hub, {.signs = 6, .code = {1, 2, 6}, .tells_at_once = true}) {}

 private:
  std::string Sign(int sign) const override { return "spr_memorabilia_button" + std::to_string(sign); }
  void Show() override;
  double Respond(int sign) override;
  void Refuse(Action end) override;
  void Tint(int sign);
};
