#include "interface/int_frame_subroom_impl.h"

#include "shared/hub.h"

void int_frame_subroom_impl::Init() {
  // Every zone's copy of the button carries these along.
  static const std::string button_name = "obj_int_frame_subroom_button";
  const auto focus = [](const char* kind, const Event& event) {
    return kind + std::string("_int_frame_subroom_button_focus") + event.sender.substr(button_name.size());
  };
  Object& button = scene[button_name];
  button.event_mdown = [this] { platform.messages.Send("Event_FrameSubroom_Click"); };
  button.event_menter = [this, focus](const Event& event) {
    interface.ButtonMouseEnterAnim(event.sender, focus("spr", event));
    if (platform.settings["performance_mode"] == 0)
      interface.ButtonMouseEnterAnim(event.sender, focus("anm", event));
  };
  button.event_mleave = [this, focus](const Event& event) {
    interface.ButtonMouseLeaveAnim(event.sender, focus("spr", event));
    if (platform.settings["performance_mode"] == 0)
      interface.ButtonMouseLeaveAnim(event.sender, focus("anm", event));
  };
}

const Registered<int_frame_subroom_impl> registered("int_frame_subroom_impl");
