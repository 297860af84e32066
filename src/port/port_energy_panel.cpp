/*
 * Shows the energy bar for as long as at least one name stands in wanted_by_ and nothing has asked
 * it to step aside. Want and StepAside change that state and leave it to Update to choose parent,
 * layer and visibility. While the bar is there, Refresh renews count and timer once a second, and
 * also when the phone reports a change. A payment counts as one more name that wants the bar,
 * until its text has been shown.
 */
#include "port/port_energy_panel.h"

#include <algorithm>

#include "port/port_tutorial.h"

namespace {

// Both the object that shows the price and the name under which it wants the bar.
constexpr char payment[] = "spr_energy_panel_paid";
constexpr double panel_time = 0.3;
constexpr double shown_y = -344, hidden_y = -434;
constexpr double timer_shown_x = -38, timer_hidden_x = -200;
constexpr double paid_time = 3;
constexpr double full_width = 120, bright_end = 13;
constexpr double below_remarks = 1479, above_the_shop = 1908;

// The offset follows half the width, 30 for a width of 60, so that the bar grows from one end.
void Stretch(Object& bar, double width) {
  bar.visible = width > 0;
  bar.draw_width = width;
  bar.drawoff_x = width / 2;
}

}  // namespace

void port_energy_panel::Init() {
  // Hung on the bar in use, coins or energy, so that it slides along with it.
  scene.Attach(payment, Bar());
  Get<Interface>().MakeButton({Bar(), [this] {
                                 if (!Get<port_tutorial>().LeadToShop())
                                   platform.phone.PortWindow("shop", "show");
                               }});
  energy_changes_ = platform.messages.Subscribe("Event_EnergyUpdate", [this](const Record&, Record&) {
    // Refresh arms the timer again, so a closed bar must not be refreshed.
    if (GetState() != State::closed) Refresh();
  });
}

// A set, not a count: wanting twice under one name is undone by a single withdrawal.
void port_energy_panel::Want(const std::string& by, bool wanted) {
  if (wanted)
    wanted_by_.insert(by);
  else
    wanted_by_.erase(by);
  Update();
}

// The names stay in wanted_by_, so the bar comes back by itself afterwards if it is still wanted.
void port_energy_panel::StepAside(bool aside) {
  is_aside_ = aside;
  Update();
}

void port_energy_panel::Update() {
  // What the heroine says can be read at any time. Only windows want it over themselves, or away.
  const bool is_in_place = !is_aside_ && std::ranges::all_of(wanted_by_, [](const std::string& who) {
    return who.starts_with("rm_") || who == payment;
  });
  // A single name outside "rm_" and the payment is enough to lift the bar to the interface, above
  // the shop.
  scene.Attach(name, is_in_place ? Panel::Parent() : Parent());
  scene[name].pos_z = is_in_place ? below_remarks : above_the_shop;
  if (wanted_by_.empty() || is_aside_)
    Hide();
  else
    Show();
}

void port_energy_panel::ShowPaid(int price) {
  // What is free shows no payment.
  if (price == 0) return;
  scene["txt_energy_panel_paid"].text = "\u2212" + std::to_string(price);
  scene.Animate(payment, &Properties::alp,
                {{0, Ease::linear, 0}, {panel_time, Ease::linear, 1}, {paid_time, Ease::linear, 1}}, [this] {
                  scene[payment].alp = 0;
                  Want(payment, false);
                });
  Want(payment, true);
}

// Windows lie over what takes the screen, and keep it.
void port_energy_panel::MakeRoom(bool at_once) {
  if (at_once) Want(payment, false);
}

// Once a second, since some energy comes back by itself.
void port_energy_panel::Refresh() {
  // Closed has to stop the timer armed here, or it would go on by itself.
  ShowCount(platform.phone.GetEnergy());
  ShowTimer(platform.phone.GetTimeToEnergy() > 0);
  scene.Arm("tmr_timer_autoincriment", 1, [this] { Refresh(); });
}

void port_energy_panel::ShowCount(int energy) {
  scene[HasCoins(platform.config) ? "txt_coins_panel" : "txt_energy_panel"].text = std::to_string(energy);
  // The number is shown as it is, but the bar ends at full: 130 of 100 gives a share of 1.
  const double share = std::clamp(double(energy) / platform.phone.GetEnergyMax(), 0.0, 1.0);
  Stretch(scene["grd_energy_panel_3_fill"], share * full_width);
  // Half full gives a fill of 60 and a shine of 73. At 0 the extra 13 must go too, or a bright end
  // would remain.
  Stretch(scene["grd_energy_panel_3_shine"], share > 0 ? share * full_width + bright_end : 0);
  scene["anm_energy_panel_tea"].frame = int(share * frames_per_second);
}

void port_energy_panel::ShowTimer(bool is_filling) {
  const int seconds = int(platform.phone.GetTimeToEnergy());
  char text[16];
  // 125 seconds read "02:05".
  std::snprintf(text, sizeof text, "%02d:%02d", seconds / 60, seconds % 60);
  scene["txt_timer_autoincriment"].text = text;
  const double x = is_filling ? timer_shown_x : timer_hidden_x;
  // Called every second, so it starts no slide towards a place where the timer already is.
  if (scene["obj_timer_autoincriment"].pos_x != x)
    scene.Animate("obj_timer_autoincriment", &Properties::pos_x, {{panel_time, Ease::smooth, x}});
}

void port_energy_panel::ShowAnim(Action end) {
  scene[Bar()].visible = true;
  // Brings the numbers up to date before the bar slides in, and starts the timer.
  Refresh();
  scene.Animate(Bar(), &Properties::pos_y, {{panel_time, Ease::smooth, shown_y}}, std::move(end));
}

void port_energy_panel::HideAnim(Action end) {
  scene.Animate(Bar(), &Properties::pos_y, {{panel_time, Ease::smooth, hidden_y}}, std::move(end));
}

void port_energy_panel::Closed() {
  scene[Bar()].visible = false;
  scene.Stop("tmr_timer_autoincriment");
}

template struct Registered<port_energy_panel, "port_energy_panel">;
