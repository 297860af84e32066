// Covers the screen and takes every press while somebody holds it.
#pragma once

#include "interface/mod_interface.h"

class int_lock : public Widget {
 public:
  using Widget::Widget;

  // What plays carries the hold in its callback. When that has run, is replaced or deleted, the lock goes
  // with it.
  using Held = std::shared_ptr<void>;
  [[nodiscard]] Held Hold();
  bool IsLocked() const { return !held_.expired(); }
  // Hears of the presses that it takes.
  void OnPress(Action press) { scene["obj_int_lock"].event_mdown = std::move(press); }

 private:
  std::weak_ptr<void> held_;  // one hold, shared by all who have it
  std::shared_ptr<int_lock*> self_ = std::make_shared<int_lock*>(this);  // a hold may outlive the level
};
