// The button that shows the next step.
#pragma once

#include "interface/mod_interface.h"

class int_button_hint : public Widget {
 public:
  using Widget::Widget;

  void Show() {}
  void Hide() {}
  void Reload(double /*share*/) {}      // waits that share of the full time; 0: ready at once
  double GetTime() const { return 0; }  // the share that is left
};
