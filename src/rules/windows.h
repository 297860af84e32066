// The windows over the game: messages, options, profiles.
#pragma once

#include <string>

#include "shared/hub.h"

class Windows : public Module {
 public:
  using Module::Module;

  void DialogWindowShow(const std::string& /*window*/, const std::string& /*param*/ = "") {}
};
