// Two flaps at the foot of a scene: they bring the list or the inventory bar to the front. A chapter whose
// scenes want items adds it.
#pragma once

#include "interface/interface.h"

class int_taskheader : public Panel {
 public:
  explicit int_taskheader(Hub& hub) : Panel(hub) { is_modal_ = false; }

  void Init() override;
  void BringForward(const std::string& flap);  // "inventory" or "taskpanel"

 private:
  void ShowAnim(Action end) override;
  void HideAnim(Action end) override;
  void Closed() override;
  void Light(const std::string& flap, double alp);

  std::string front_;
};
