// Keys on the screen, for who has no others.
#pragma once

#include "console/plate.h"
#include "rules/application.h"

class Keyboard {
 public:
  explicit Keyboard(Application& game) : game_(game) {}

  void Toggle();

 private:
  void Draw();
  void Press(const std::string& key, const std::string& plate);

  Application& game_;
  Platform& platform_ = game_.platform;
  bool has_digits_ = false, is_shifted_ = false;
};
