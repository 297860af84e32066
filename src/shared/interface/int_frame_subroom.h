// The frame with the close button around an open zoom zone. Each zone gets a copy of its own, inside
// the zone, whose names end in "_" and the zone's name.
#pragma once

#include "shared/interface/mod_interface.h"

class int_frame_subroom : public Widget {
 public:
  using Widget::Widget;

  void Init(double layer) override;
  void Show(const std::string& zone, const ZoneOpening& opening);
  void HideOf(const std::string& zone);
};
