// The things that the player carries.
#pragma once

#include "shared/hub.h"

class Items : public Module {
 public:
  using Module::Module;

  // Makes the object "inv_<item>" that lies in the bar. Where it is dropped, the place that is shown uses it.
  void ItemMake(const std::string& item);
};
