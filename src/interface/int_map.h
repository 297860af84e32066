// The map of the chapter.
#pragma once

#include "interface/mod_interface.h"

class int_map : public Widget {
 public:
  using Widget::Widget;

  void MapShow() {}
};
