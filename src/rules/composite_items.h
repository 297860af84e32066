// Items that are opened from the bar, and put together.
#pragma once

#include <string>

#include "shared/hub.h"

class Place;

class CompositeItems : public Module {
 public:
  using Module::Module;

  // An item goes by its object's name, "inv_ipfolder". While one is open, this closes that instead.
  void ShowDeployInv(const std::string& item);
  void OpenFor(const std::string& item);  // a part that was dropped on it; what is open closes first
  void HideDeployInv();
  std::string GetCurrentInv() const;  // "deploy_inv_ipfolder" while it is open, also on its way in or out
  Place* GetOpen() const;             // what is dropped now is meant for it

 private:
  void Closed(const std::string& opened);

  std::string next_;
};
