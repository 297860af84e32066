// How the black bar with a remark moves.
#pragma once

#include "shared/interface/mod_interface.h"

class int_blackbartext_impl : public Look {
 public:
  using Look::Look;
  void Init() override;
  void ShowAnim(Action end) { Slide(30, std::move(end)); }
  void HideAnim(Action end) { Slide(-100, std::move(end)); }

 private:
  void Slide(double to, Action end);
};
