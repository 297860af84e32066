// The note that looks out of the inventory bar: it shows the heroine's present task.
#pragma once

#include "interface/interface.h"

class int_button_task : public Widget {
 public:
  using Widget::Widget;

  void Init() override;
  std::string Parent() const override { return "obj_int_inventory_task"; }
  void Update();  // another task, or none

 private:
  void Press();
};
