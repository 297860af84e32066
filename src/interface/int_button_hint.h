// The button that shows the next step.
#pragma once

#include "interface/recharge_button.h"

class int_button_hint : public RechargeButton {
 public:
  explicit int_button_hint(Hub& hub);

  void Init() override;
  void WideScreenUpdate() override;
  void Measure() override;
};
