#include "interface/int_taskheader.h"

#include "shared/cursors.h"

namespace {

constexpr char flaps[] = "int_taskheader_impl";
constexpr const char* tabs[] = {"inventory", "taskpanel"};
constexpr double flaps_time = 0.6, flaps_shown = 676, flaps_hidden = 854;

}  // namespace

void int_taskheader::Init() {
  for (const std::string tab : tabs) {
    Object& flap = scene["obj_int_taskheader_" + tab];
    flap.event_mdown = [this, tab] { BringForward(tab); };
    flap.event_menter = [this, tab] {
      if (tab == front_) return;
      Get<Cursors>().SetCursor(CURSOR_HAND);
      Light(tab, 1);
    };
    flap.event_mleave = [this, tab] {
      if (tab == front_) return;
      Get<Cursors>().SetCursor(CURSOR_DEFAULT);
      Light(tab, 0);
    };
  }
}

void int_taskheader::Light(const std::string& tab, double alp) {
  scene.Animate("spr_int_taskheader_" + tab + "_focus", &Properties::alp, {{fade_time, Ease::smooth, alp}});
}

// The two lie one over the other.
void int_taskheader::BringForward(const std::string& tab) {
  if (GetState() == State::closed || tab == front_) return;
  front_ = tab;
  for (const std::string other : tabs) Light(other, other == tab ? 1 : 0);
  const std::string back = tab == tabs[0] ? tabs[1] : tabs[0];
  double &near = scene["int_" + tab].pos_z, &far = scene["int_" + back].pos_z;
  if (near < far) std::swap(near, far);
  Get<interface>().WidgetSetInput("int_inventory", tab == "inventory");
}

void int_taskheader::ShowAnim(Action end) {
  scene[name].active = scene[name].visible = true;
  BringForward("taskpanel");
  scene.Animate(flaps, &Properties::pos_y,
                {{0, Ease::linear, flaps_hidden},
                 {flaps_time, Ease::linear, flaps_hidden},
                 {2 * flaps_time, Ease::decelerate, flaps_shown}},
                std::move(end));
}

void int_taskheader::HideAnim(Action end) {
  BringForward("inventory");
  scene.Animate(flaps, &Properties::pos_y, {{flaps_time, Ease::accelerate, flaps_hidden}}, std::move(end));
}

void int_taskheader::Closed() {
  front_.clear();
  scene[name].active = scene[name].visible = false;
}

template struct Registered<int_taskheader, "int_taskheader">;
