// What a minigame wants, in place of the inventory.
#pragma once

#include "interface/interface.h"

class int_infopanel : public Panel {
 public:
  explicit int_infopanel(Hub& hub) : Panel(hub) { is_modal_ = false; }

  void WideScreenUpdate() override;
  void SetText(const std::string& text);

 private:
  void ShowAnim(Action end) override;
  void HideAnim(Action end) override;
  void Slide(double to, Ease ease, Action end);
};
