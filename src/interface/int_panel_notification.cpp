/*
 * Fills a notice with a text and the picture of its kind, and reports a press on it as a platform
 * message that carries this kind.
 */
#include "interface/int_panel_notification.h"

namespace {

constexpr char kinds[] = "obj_int_panel_notification_kinds";

}  // namespace

void int_panel_notification::Init() {
  Notice::Init();
  pressed = [this] {
    LogTrace("Notification Panel Clicked. Notification type: " + kind_, LogLevel::information);
    platform.messages.Send("Event_PanelNotification_Click", {{"notification_type", kind_}});
  };
}

void int_panel_notification::PanelNotificationShow(const std::string& kind, const std::string& text,
                                                   const std::array<std::string, 5>& param) {
  // kind_ changes in the same step as picture and text, so that a press reports the kind that
  // these belong to.
  Announce([=, this] {
    kind_ = kind;
    for (const std::string& picture : scene.Children(kinds))
      scene[picture].visible = picture == "spr_int_panel_notification_" + kind;
    scene["txt_int_panel_notification"].text = text;
    scene["txt_int_panel_notification"].param = param;
  });
}

template struct Registered<int_panel_notification, "int_panel_notification">;
