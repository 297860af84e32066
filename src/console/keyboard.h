// Keys on the screen, for who has no others. They write into the text entry of the console.
#pragma once

#include "console/plate.h"
#include "platform/platform.h"

class Keyboard {
 public:
  Keyboard(Platform& platform, std::string entry) : platform_(platform), entry_(std::move(entry)) {}

  void Toggle();

 private:
  void Draw();
  void Press(const std::string& key, const std::string& plate);

  Platform& platform_;
  const std::string entry_;
  bool has_digits_ = false, is_shifted_ = false;
};
