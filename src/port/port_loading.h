// Over everything while the game waits for the phone.
#pragma once

#include "interface/interface.h"

class port_loading : public Panel {
 public:
  using Panel::Panel;

  std::string Parent() const override { return "zt_interface"; }
  void Init() override;

 private:
  void ShowAnim(Action end) override;
  void HideAnim(Action end) override;
  void Closed() override;
};
