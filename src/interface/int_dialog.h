// A short word to the player, in a bubble as large as its text. A press anywhere closes it.
#pragma once

#include "interface/interface.h"

class int_dialog : public Panel {
 public:
  using Panel::Panel;

  void Init() override;
  void DialogShow(const std::string& text, Point at = {512, 384});  // its middle stands there
  void DialogHide() { Hide(); }
  void MakeRoom(bool /*at_once*/) override { Hide(); }

 private:
  void ShowAnim(Action end) override { Fade(1, std::move(end)); }
  void HideAnim(Action end) override { Fade(0, std::move(end)); }
  void Fade(double to, Action end);
};
