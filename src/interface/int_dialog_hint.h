// The next step lies in another room: its photograph, and the way there.
#pragma once

#include "interface/mod_interface.h"

class int_dialog_hint : public Panel {
 public:
  using Panel::Panel;

  void Init() override;
  void DialogHintShow(const std::string& room, Action go);

 private:
  void Go();
  void ShowAnim(Action end) override;
  void HideAnim(Action end) override;

  Action go_;
};
