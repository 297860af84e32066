// The stars of a hint.
#pragma once

#include "interface/mod_interface.h"

class int_effects : public Widget {
 public:
  using Widget::Widget;

  // Over each of the objects, for a moment.
  void HoHintShow(const std::vector<std::string>& objects);
};
