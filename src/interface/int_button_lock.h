// Whether the inventory bar stays up. Shut: it does.
#pragma once

#include "interface/interface.h"

class int_button_lock : public Widget {
 public:
  using Widget::Widget;

  void Init() override;
  std::string Parent() const override { return "obj_int_inventory_lock"; }
  void Update();  // another player's, or changed

 private:
  void MouseDown();
};
