#include "interface/int_taskpanel.h"

namespace {

constexpr char task_panel[] = "obj_int_taskpanel_impl";

}  // namespace

void int_taskpanel::SetTitle(const std::string& text) {
  scene["txt_int_taskpanel_title"].text = text;
  scene["spr_int_taskpanel_title"].visible = !text.empty();
}

void int_taskpanel::ShowAnim(Action end) {
  scene[task_panel].SetThere(true);
  Slide(true, std::move(end));
}

void int_taskpanel::Closed() {
  TaskList::Closed();
  scene[task_panel].SetThere(false);
}

template struct Registered<int_taskpanel, "int_taskpanel">;
