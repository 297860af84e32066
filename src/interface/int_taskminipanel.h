// What a search in a zone asks for. It hangs beside its zone, and so opens, closes and waits with it.
#pragma once

#include "interface/task_list.h"

class int_taskminipanel : public TaskList {
 public:
  explicit int_taskminipanel(Hub& hub)
      : TaskList(hub, "obj_int_taskminipanel_tasks", "obj_int_taskminipanel_slide") {}

  void WideScreenUpdate() override;

  // Without a place of its own it hangs to the right; without a height it is as high as its lines.
  void PutBeside(const std::string& zone, Point at, Size size, size_t lines, bool has_words);

 private:
  void ShowAnim(Action end) override;
  void HideAnim(Action end) override;
  void Closed() override;

  double beside_ = 0, width_ = 0;  // where it would stand on a wide screen
};
