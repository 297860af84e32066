/*
 * Fades a waiting picture in and out over the screen, with a part that keeps turning until the
 * panel has closed.
 */
#include "port/port_loading.h"

#include <numbers>

namespace {

constexpr char spoon[] = "spr_port_loading";

}  // namespace

// Who doesn't want to wait need not; the answer comes all the same.
void port_loading::Init() {
  Get<Interface>().MakeButton({"spr_loading_close", [this] { Hide(); }});
}

void port_loading::ShowAnim(Action end) {
  scene[name].SetThere(true);
  // One full turn in 2 seconds; its end looks like its start, so the loop has no jump.
  scene.Animate(spoon, &Properties::ang, {{0, Ease::linear, 0}, {2, Ease::linear, -2 * std::numbers::pi}}, {},
                {.loop = true});
  scene.Animate(name, &Properties::alp, {{fade_time, Ease::decelerate, 1}}, std::move(end));
}

void port_loading::HideAnim(Action end) {
  scene.Animate(name, &Properties::alp, {{fade_time, Ease::decelerate, 0}}, std::move(end));
}

void port_loading::Closed() {
  scene[name].visible = false;
  // Stopped only after the fade, during which it can still be seen.
  scene.StopAnimation(spoon, &Properties::ang);
}

template struct Registered<port_loading, "port_loading">;
