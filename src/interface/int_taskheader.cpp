/*
 * Lets the player choose which of two overlapping panels, the inventory or the list of tasks, lies
 * in front. front_ holds the name of the chosen flap, and it is empty while the panel is closed.
 * BringForward changes it, and with it the lights, the depths and the input of the inventory.
 */
#include "interface/int_taskheader.h"

#include "interface/int_inventory.h"
#include "shared/cursors.h"

namespace {

constexpr char both_flaps[] = "int_taskheader_impl";
constexpr const char* flaps[] = {"inventory", "taskpanel"};
constexpr double flaps_time = 0.6, flaps_shown = 676, flaps_hidden = 854;

}  // namespace

void int_taskheader::Init() {
  for (const std::string flap : flaps) {
    Object& object = scene["obj_int_taskheader_" + flap];
    object.event_mdown = [this, flap] { BringForward(flap); };
    object.event_menter = [this, flap] {
      // The flap in front keeps its light, so the pointer changes nothing there.
      if (flap == front_) return;
      Get<Cursors>().SetCursor(CURSOR_HAND);
      Light(flap, 1);
    };
    object.event_mleave = [this, flap] {
      if (flap == front_) return;
      Get<Cursors>().SetCursor(CURSOR_DEFAULT);
      Light(flap, 0);
    };
  }
}

void int_taskheader::Light(const std::string& flap, double alp) {
  scene.Animate("spr_int_taskheader_" + flap + "_focus", &Properties::alp, {{fade_time, Ease::smooth, alp}});
}

// The two lie one over the other.
void int_taskheader::BringForward(const std::string& flap) {
  if (GetState() == State::closed || flap == front_) return;
  front_ = flap;
  for (const std::string other : flaps) Light(other, other == flap ? 1 : 0);
  const std::string back = flap == flaps[0] ? flaps[1] : flaps[0];
  double &near = scene["int_" + flap].pos_z, &far = scene["int_" + back].pos_z;
  // Only swaps the two depths if the chosen one lies behind, so their values stay the same pair
  // however often the player changes.
  if (near < far) std::swap(near, far);
  // Behind the list, the inventory must not take presses.
  Get<Interface>().WidgetSetInput("int_inventory_impl", flap == "inventory");
}

void int_taskheader::ShowAnim(Action end) {
  BringForward("taskpanel");
  Get<int_inventory>().InventoryHold(true);
  // Both flaps wait out of sight at 854 for the first 0.6, then rise to 676 until 1.2.
  scene.Animate(both_flaps, &Properties::pos_y,
                {{0, Ease::linear, flaps_hidden},
                 {flaps_time, Ease::linear, flaps_hidden},
                 {2 * flaps_time, Ease::decelerate, flaps_shown}},
                std::move(end));
}

void int_taskheader::HideAnim(Action end) {
  BringForward("inventory");
  scene.Animate(both_flaps, &Properties::pos_y, {{flaps_time, Ease::accelerate, flaps_hidden}},
                std::move(end));
}

void int_taskheader::Closed() {
  // Forgotten, so that the next BringForward isn't taken for a repetition and sets everything
  // again.
  front_.clear();
  Get<int_inventory>().InventoryHold(false);
}

template struct Registered<int_taskheader, "int_taskheader">;
