// In the edition that sells energy some actions cost some; in the others nobody asks.
#pragma once

#include "shared/hub.h"

class EnergyGate : public Module {
 public:
  using Module::Module;

  // Whether an action may go on: "openho", "hint" or "skip". True: it may, and is paid unless it was only
  // asked for.
  std::function<bool(const std::string& action, bool only_ask)> check = [](const std::string&, bool) {
    return true;
  };
};
