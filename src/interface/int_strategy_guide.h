// The book that tells how everything is solved.
#pragma once

#include "interface/mod_interface.h"

class int_strategy_guide : public Widget {
 public:
  using Widget::Widget;

  void StrategyGuideShow() {}
};
