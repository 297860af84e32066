// The frame with the close button around an open zoom zone. Each zone gets a copy of its own, inside
// the zone, whose names end in "_" and the zone's name.
#pragma once

#include "interface/mod_interface.h"
#include "rules/mod_subroom.h"

class int_frame_subroom : public Widget {
 public:
  using Widget::Widget;

  void Init() override;
  void ShowFrame(const std::string& zone, const ZoneOpening& opening);
  void HideFrame(const std::string& zone);
};
