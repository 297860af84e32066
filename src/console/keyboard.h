// Keys on the screen, for who has no others.
#pragma once

#include "console/plate.h"
#include "platform/platform.h"

class Keyboard {
 public:
  explicit Keyboard(Platform& platform) : platform_(platform) {}

  void Toggle();

 private:
  void Draw();
  void Press(const std::string& key, const std::string& plate);

  Platform& platform_;
  bool has_digits_ = false, is_shifted_ = false;
};
