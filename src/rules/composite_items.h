// Items that are opened from the bar, and put together.
#pragma once

#include <string>

#include "shared/hub.h"

class CompositeItems : public Module {
 public:
  using Module::Module;

  void ShowDeployInv(const std::string& /*item*/) {}  // by its object's name, "inv_ipfolder"
  void HideDeployInv() {}
  std::string GetCurrentInv() const { return ""; }  // "deploy_inv_ipfolder" while it is open
};
