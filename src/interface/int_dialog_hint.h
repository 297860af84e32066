// The next step lies in another room: its photograph, and the way there.
#pragma once

#include "interface/interface.h"

class int_dialog_hint : public Panel {
 public:
  explicit int_dialog_hint(Hub& hub) : Panel(hub) { switch_ = "obj_int_button_hint_button"; }

  void Init() override;
  void DialogHintShow(const std::string& room, Action go);
  void MakeRoom(bool /*at_once*/) override { Hide(); }

 private:
  void Go();
  void ShowAnim(Action end) override;
  void HideAnim(Action end) override;

  Action go_;
};
