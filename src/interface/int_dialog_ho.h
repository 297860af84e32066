// Everything is found: the prize, until the player takes it.
#pragma once

#include "interface/interface.h"

class int_dialog_ho : public Panel {
 public:
  explicit int_dialog_ho(Hub& hub) : Panel(hub) { comes_by_itself_ = true; }

  void Init() override;
  // `taken` runs while the picture is still there, so that the prize can fly on from it.
  void ShowPrize(const std::string& picture, Action taken);

 private:
  void ShowAnim(Action end) override;
  void HideAnim(Action end) override;
  void Opened() override;
  void Closed() override;

  Action taken_;
};
