#include "interface/int_panel_notification.h"

void int_panel_notification::PanelNotificationShow(const std::string& text,
                                                   const std::array<std::string, 5>& param) {
  Announce([=, this] {
    scene["txt_int_panel_notification"].text = text;
    scene["txt_int_panel_notification"].param = param;
  });
}

template struct Registered<int_panel_notification, "int_panel_notification">;
