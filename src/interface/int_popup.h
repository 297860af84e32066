// The name of what the pointer is on, in a small frame beside it. It goes when the pointer leaves that.
#pragma once

#include "interface/interface.h"

class int_popup : public Widget {
 public:
  using Widget::Widget;

  void Init() override;
  // Shows a name a moment later, unless another text or PopupHide comes first.
  void PopupShow(const std::string& text, const std::array<std::string, 5>& param = {});
  void PopupHide();
  void MakeRoom(bool at_once) override;
  // The name of something else, or of what a finger has left before it would come: at once, and for a while,
  // unless the pointer names what it is on.
  void PopupTell(const std::string& text, const std::array<std::string, 5>& param = {});

 private:
  // A name comes a moment later, and goes with the pointer; what is told stays where it is, for a while.
  enum class State { away, name_coming, name, told };
  bool IsShown() const { return state_ == State::name || state_ == State::told; }
  void Appear(State state, const std::string& text, const std::array<std::string, 5>& param = {});
  void Follow();
  void PutAtPointer();
  std::string PointedAt() const;  // what answers the pointer
  std::pair<double, double> Covered(Point pointer) const;
  Point PlaceFor(Point pointer, Size size) const;

  Size size_;
  std::string thing_;  // that the pointer is on
  State state_ = State::away;
};
