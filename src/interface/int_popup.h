// The name of what the pointer is on, in a small frame beside it. It goes when the pointer leaves that.
#pragma once

#include "interface/mod_interface.h"

class int_popup : public Widget {
 public:
  using Widget::Widget;

  void Init() override;
  // A moment later, unless another text or PopupHide comes first.
  void PopupShow(const std::string& text, const std::array<std::string, 5>& param = {});
  void PopupHide();
  // The name of something else, or of what a finger has left before it would come: at once, and for a while,
  // unless the pointer names what it is on.
  void PopupTell(const std::string& text);

 private:
  void Appear(const std::string& text, const std::array<std::string, 5>& param);
  void Follow();
  std::string PointedAt() const;  // what answers the pointer
  std::pair<double, double> Covered(Point pointer) const;
  Point PlaceFor(Point pointer, Size size) const;

  Size size_;
  std::string thing_;  // that the pointer is on
  bool is_shown_ = false, is_told_ = false;
};
