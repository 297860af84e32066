// Blockers that cover the screen and take every press while they are on. Each is a plain switch:
// one release ends any number of locks.
#pragma once

#include "interface/mod_interface.h"

class int_lock : public Widget {
 public:
  using Widget::Widget;

  void Lock(bool state) { scene["obj_int_lock"].input = state; }
  bool IsLocked() const;                                 // by any of them
  void CustomLock(bool state, const std::string& name);  // a blocker of its own for each name
};
