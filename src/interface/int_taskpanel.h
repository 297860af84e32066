// What a hidden-object scene asks for, at the foot of the screen.
#pragma once

#include "interface/task_list.h"

class int_taskpanel : public TaskList {
 public:
  explicit int_taskpanel(Hub& hub) : TaskList(hub, "obj_int_taskpanel", "spr_int_taskpanel") {}

  void SetTitle(const std::string& text);  // "": none
  void SetFreeze(bool is_frozen) { scene["spr_int_taskpanel_freeze"].SetThere(is_frozen); }

 private:
  void ShowAnim(Action end) override { Slide(true, std::move(end)); }
  void HideAnim(Action end) override { Slide(false, std::move(end)); }
};
