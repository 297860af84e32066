/*
 * Sends a message when the close button is pressed, and lights its glows under the pointer. The
 * pointer handlers work from the event's sender, so a copy of the button lights its own glows.
 */
#include "interface/int_frame_subroom_impl.h"

#include "shared/hub.h"

namespace {

constexpr char button_name[] = "obj_int_frame_subroom_button";

}  // namespace

void int_frame_subroom_impl::Init() {
  Object& button = scene[button_name];
  button.event_mdown = [this] { platform.messages.Send("Event_FrameSubroom_Click"); };
  // Every zone's copy of the button carries these along.
  button.event_menter = [this](const Event& event) {
    for (const std::string& glow : GlowsOf(event.sender)) interface.ButtonMouseEnterAnim(event.sender, glow);
  };
  button.event_mleave = [this](const Event& event) {
    for (const std::string& glow : GlowsOf(event.sender)) interface.ButtonMouseLeaveAnim(event.sender, glow);
  };
}

std::vector<std::string> int_frame_subroom_impl::GlowsOf(const std::string& button) const {
  // sizeof counts the closing zero, hence the - 1. A button's ending "_attic" gives
  // "spr_int_frame_subroom_button_focus_attic".
  const std::string glow = "_int_frame_subroom_button_focus" + button.substr(sizeof button_name - 1);
  if (platform.settings["performance_mode"] != 0) return {"spr" + glow};
  return {"spr" + glow, "anm" + glow};
}

const Registered<int_frame_subroom_impl> registered("int_frame_subroom_impl");
