// What the heroine says about what she sees.
#pragma once

#include "shared/hub.h"

class Remarks : public Module {
 public:
  using Module::Module;

  // One with variants shows them in turn or at random.
  void ShowBbt(const std::string& id, int count = 1, bool random = false);
  // On an item dropped where it is of no use.
  void WrongApply();
};
