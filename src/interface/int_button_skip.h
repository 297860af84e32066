// The button that solves the minigame.
#pragma once

#include "interface/recharge_button.h"

class int_button_skip : public RechargeButton {
 public:
  explicit int_button_skip(Hub& hub);
};
