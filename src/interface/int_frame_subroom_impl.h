// How the frame around a zoom zone measures and answers the pointer.
#pragma once

#include "shared/interface/mod_interface.h"

class int_frame_subroom_impl : public Look {
 public:
  using Look::Look;
  void Init() override;

  static constexpr double GRID_CORNER = 97, GRID_MID = 8, GRID_BORDER = 20;

 private:
  std::vector<std::string> GlowsOf(const std::string& button) const;
};
