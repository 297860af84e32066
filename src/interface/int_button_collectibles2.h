// Tells the player how many pieces of the puzzle are found.
#pragma once

#include "interface/notice.h"

class int_button_collectibles2 : public Notice {
 public:
  explicit int_button_collectibles2(Hub& hub) : Notice(hub, 1) {}

  void Init() override;
  void ShowCount(int pieces, int all);  // with the one that was just found

 private:
  void Opened() override;
  void Roll(int place, int digit);

  int pieces_ = 0;
};
