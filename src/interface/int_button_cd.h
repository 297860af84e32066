// Makes a minigame easier or harder.
#pragma once

#include "interface/interface.h"

class int_button_cd : public Widget {
 public:
  using Widget::Widget;

  void Init() override;
  std::string Parent() const override { return "obj_int_infopanel_cd"; }
  void SetVisible(bool visible);
  void Update(int difficulty);  // 0: easy, 1: hard

  Action pressed;
};
