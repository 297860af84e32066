// A message that concerns no place, such as one of a shop or a friend: from the left edge.
#pragma once

#include "interface/notice.h"

class int_panel_notification : public Notice {
 public:
  explicit int_panel_notification(Hub& hub) : Notice(hub, -1, 4) {}

  void Init() override;
  // A kind, such as "coin", has its picture in the scene file. A press on it sends
  // "Event_PanelNotification_Click", and the kind with it.
  void PanelNotificationShow(const std::string& kind, const std::string& text,
                             const std::array<std::string, 5>& param = {});

 private:
  std::string kind_;
};
