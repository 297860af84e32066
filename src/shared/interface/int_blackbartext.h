// The black bar at the top of the screen that shows one remark of the heroine until it is pressed or
// the next one comes.
#pragma once

#include "shared/interface/mod_interface.h"

class int_blackbartext_impl;

class int_blackbartext : public Widget {
 public:
  using Widget::Widget;

  void Init(double layer) override;
  void Show(const std::string& text);
  void Hide() override;

 private:
  void SlideDown(const std::string& text);
  void SlideUp();

  int_blackbartext_impl* look_ = nullptr;
  bool shown_ = false;
  std::string next_;  // comes down when the bar is out of view
};
