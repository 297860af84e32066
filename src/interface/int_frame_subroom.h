// The frame with the close button around an open zoom zone. Each zone gets a copy of its own, inside
// the zone, whose names end in "_" and the zone's name.
#pragma once

#include "interface/interface.h"

class int_frame_subroom : public Widget {
 public:
  using Widget::Widget;

  void Init() override;
  // Kinds: "over_frame", "under_frame", "not_frame", "lock". The button stands where the kind has it, unless
  // its place is given, from the zone's centre.
  void ShowFrame(const std::string& zone, const std::string& kind, std::optional<Point> button, Action close);
  void HideFrame(const std::string& zone);
  void BlockClose(bool is_blocked);  // the button of the zone on top does nothing meanwhile

 private:
  void FollowTop();  // a press around the zones closes the one on top, unless that is locked

  std::vector<std::string> zones_;  // with a frame, the one on top last
  Action close_;
};
