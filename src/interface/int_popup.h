// The name of what the pointer is on, in a small frame beside it.
#pragma once

#include "interface/mod_interface.h"

class int_popup : public Widget {
 public:
  using Widget::Widget;

  void Init() override;
  // A moment later, unless another text or PopupHide comes first.
  void PopupShow(const std::string& text, const std::array<std::string, 5>& param = {});
  void PopupHide();
  // A finger has gone before it would come: at once, and for a while.
  void PopupTell(const std::string& text);

 private:
  void Appear(const std::string& text, const std::array<std::string, 5>& param);
  void Follow();
  std::pair<double, double> Covered(Point pointer) const;
  Point PlaceFor(Point pointer, Size size) const;

  Size size_;
  bool is_shown_ = false;
};
