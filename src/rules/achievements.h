// How well the player plays. Without a name it is the place itself that is meant.
#pragma once

#include <string>

#include "shared/hub.h"

class Achievements : public Module {
 public:
  using Module::Module;

  void PassingMgStart(const std::string& /*puzzle*/ = "") {}
  void PassingMgStop(const std::string& /*puzzle*/ = "") {}
  void PassingMgWin(const std::string& /*puzzle*/ = "") {}
  void PassingHoStart(const std::string& /*place*/ = "") {}
  void PassingHoStop(const std::string& /*place*/ = "") {}
  void PassingHoCheck(const std::string& /*place*/ = "") {}  // something was found
  void PassingHoWin(const std::string& /*place*/ = "") {}
};
