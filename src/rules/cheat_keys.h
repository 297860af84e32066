// Short cuts for whoever works on the game. The window sends them when the configuration says "developer".
#pragma once

#include "shared/hub.h"

class CheatKeys : public Module {
 public:
  using Module::Module;

  // F1 to F4 (112 to 115) begin a chapter anew; H recharges the hint, or asks for one; S recharges the skip.
  void CheaterKeyPress(int key);

 private:
  void BeginChapter(int number);
};
