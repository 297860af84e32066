// A message that concerns no place, such as one of a shop or a friend: from the left edge.
#pragma once

#include "interface/notice.h"

class int_panel_notification : public Notice {
 public:
  explicit int_panel_notification(Hub& hub) : Notice(hub, -1) {}

  void PanelNotificationShow(const std::string& text, const std::array<std::string, 5>& param = {});
};
