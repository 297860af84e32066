// What a minigame wants, in place of the inventory.
#pragma once

#include "interface/mod_interface.h"

class int_infopanel : public Widget {
 public:
  using Widget::Widget;

  void Show() {}
  void Hide() {}
};
