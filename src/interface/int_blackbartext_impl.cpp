/*
 * Slides the bar to height 30 or back to -100 in 0.3 seconds, and asks for it to hide when
 * pressed.
 */
#include "interface/int_blackbartext_impl.h"

#include "shared/hub.h"

void int_blackbartext_impl::Init() {
  scene["obj_int_blackbartext_transpanent"].event_mdown = [this] { interface.BBTHide(); };
}

void int_blackbartext_impl::Slide(double to, Action end) {
  scene.Animate("obj_int_blackbartext", &Properties::pos_y, {{0.3, Ease::smooth, to}}, std::move(end));
}

const Registered<int_blackbartext_impl> registered("int_blackbartext_impl");
