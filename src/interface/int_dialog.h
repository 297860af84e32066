// A short word to the player, in a bubble.
#pragma once

#include "interface/mod_interface.h"

class int_dialog : public Widget {
 public:
  using Widget::Widget;

  void DialogShow(const std::string& /*text*/, Point /*at*/ = {512, 384}) {}
  void DialogHide() {}
};
