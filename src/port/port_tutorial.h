// Tells what energy is good for, when there is too little, and leads to the shop.
#pragma once

#include "interface/interface.h"

class port_tutorial : public Panel {
 public:
  using Panel::Panel;

  std::string Parent() const override { return "zt_interface"; }
  void Init() override;
  // 1: the shop is left without its free pack. 2: the energy doesn't suffice, for the first time; in the shop
  // then follows 4, a present, until that has come. 3: it doesn't suffice again. What the player knows
  // already isn't told.
  void Teach(int step);
  bool LeadToShop();  // false: nothing is being told that leads there

 private:
  void LayOut();
  void ShowAnim(Action end) override;
  void HideAnim(Action end) override;
  void Closed() override;

  int step_ = 0;
};
