// Blockers that cover the screen and take every press while they are on. Each is a plain switch:
// one release ends any number of locks.
#pragma once

#include "shared/interface/mod_interface.h"

class int_lock : public Widget {
 public:
  using Widget::Widget;

  void Init(double layer) override;
  void Block(bool flag) { scene["obj_int_lock"].input = flag; }
  void Block(const std::string& name, bool flag);  // a blocker of its own for each name
};
