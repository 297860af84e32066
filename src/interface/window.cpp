/*
 * Gives a window its buttons, checks and sliders. MakeCheck and MakeSlider keep a copy of each
 * description and wire its input; Fill draws them all from what is_on and value answer, so no
 * setting is stored here. A drag goes from the handle through Follow, which sets the value, to
 * Show, which reads it back and places the knob.
 */
#include "interface/window.h"

#include <algorithm>
#include <cmath>

#include "interface/windows.h"
#include "shared/audio.h"

namespace {

constexpr double slider_length = 225;

}  // namespace

void Window::Fill() {
  for (const Check& check : checks_)
    scene["spr_" + ObjectName(check.name) + "_check_light"].alp = check.is_on() ? 1 : 0;
  for (const Slider& slider : sliders_) Show(slider);
}

void Window::Close() { Get<Windows>().WindowHide(name); }

void Window::MakeButton(const std::string& button, Action press) {
  Get<Interface>().MakeButton({ObjectName(button), [this, press = std::move(press)] {
                                 Get<Audio>().PlayAudio("sfx", "audio/aud_click_menu");
                                 press();
                               }});
}

void Window::ShowButtons(bool is_one) {
  for (const char* side : {"button_left", "button_right"}) scene[ObjectName(side)].SetThere(!is_one);
  scene[ObjectName("button_center")].SetThere(is_one);
}

void Window::MakeCheck(const Check& check) {
  checks_.push_back(check);
  MakeButton(check.name + "_check", [this, check] {
    platform.input().SwitchesByPress(ObjectName(check.name + "_check"));
    check.press();
    // Draws all checks and sliders anew, so a press that changes more than its own setting shows
    // at once.
    Fill();
  });
}

// The player drags a handle that nobody sees; the knob follows it as far as it can.
void Window::MakeSlider(const Slider& slider) {
  sliders_.push_back(slider);
  const std::string handle = ObjectName(slider.name + "_scroll_slider"), glow = "spr_" + handle + "_focus";
  // A press anywhere on the bar takes hold of the handle, as if the player had met it.
  const auto grab = [this, handle] { platform.input().StartDrag(handle); };
  Get<Interface>().MakeButton({ObjectName(slider.name + "_scroll"), grab, glow});
  Get<Interface>().MakeButton({handle, {}, glow});
  scene[handle].event_dragstart = [this, slider] {
    if (!slider.sample.empty()) Get<Audio>().PlayAudio(slider.channel, slider.sample, true);
  };
  scene[handle].event_drag = [this, slider] { Follow(slider); };
  scene[handle].event_drop = [this, slider] {
    Show(slider);
    if (!slider.sample.empty()) Get<Audio>().StopAudio(slider.channel, slider.sample);
  };
}

void Window::Follow(const Slider& slider) {
  const std::string handle = ObjectName(slider.name + "_scroll_slider");
  const double x = scene.PositionIn(handle, scene.Parent(handle)).x;
  // The handle may be pulled past either end, but the part stays within 0 and 1. At x = 90 it is
  // 90 / 225 = 0.4, which on a range from 0 to 50 sets 20.
  const double part = std::clamp(x / slider_length, 0.0, 1.0);
  slider.set(slider.low + part * (slider.high - slider.low));
  Show(slider);
}

void Window::Show(const Slider& slider) {
  const std::string handle = ObjectName(slider.name + "_scroll_slider");
  // The reverse of Follow; high and low must differ, or this divides by zero.
  const double part = (slider.value() - slider.low) / (slider.high - slider.low);
  scene["spr_" + handle].pos_x = part * slider_length;
  // The text gets the percentage and the rounded value. The small addend helps the cut to int:
  // 0.29 * 100 comes out just below 29 and would show 28.
  scene["txt_" + ObjectName(slider.name + "_value")].param = {std::to_string(int(part * 100 + 1e-6)),
                                                              std::to_string(std::lround(slider.value()))};
  // During a drag the pointer alone moves the handle; at other times it is put back on the knob,
  // so that the next drag starts there.
  if (platform.input().Dragged() != handle) scene[handle].pos_x = part * slider_length;
}
