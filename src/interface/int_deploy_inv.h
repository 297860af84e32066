// Shows an opened item: one from the bar that has to be put together.
#pragma once

#include "interface/interface.h"

class Place;

class int_deploy_inv : public Panel {
 public:
  explicit int_deploy_inv(Hub& hub) : Panel(hub) { is_waited_for_ = true; }

  void Init() override;

  void DeployInvShow(const std::string& opened, Action closed);  // "deploy_inv_ipfolder"
  const std::string& GetCurrentName() const { return shown_; }
  Place* GetPlace() const;  // what can be done there

 private:
  void ShowAnim(Action end) override;
  void HideAnim(Action end) override;
  void Opened() override;
  void Closed() override;

  std::string shown_;
  Action closed_;
};
