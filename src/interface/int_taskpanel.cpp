#include "interface/int_taskpanel.h"

namespace {

constexpr char slide[] = "int_taskpanel_impl", body[] = "obj_int_taskpanel_impl";
constexpr double slide_time = 0.45, shown = 700, hidden = 878;

}  // namespace

void int_taskpanel::ShowAnim(Action end) {
  scene[body].active = scene[body].visible = scene[body].input = true;
  scene.Animate(slide, &Properties::pos_y, {{slide_time, Ease::decelerate, shown}}, std::move(end));
}

void int_taskpanel::HideAnim(Action end) {
  scene.Animate(slide, &Properties::pos_y, {{slide_time, Ease::accelerate, hidden}}, std::move(end));
}

void int_taskpanel::Closed() {
  TaskList::Closed();
  scene[body].active = scene[body].visible = false;
}

template struct Registered<int_taskpanel, "int_taskpanel">;
