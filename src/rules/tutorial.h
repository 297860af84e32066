// What the game explains, each page once.
#pragma once

#include <string>

#include "shared/hub.h"

class Tutorial : public Module {
 public:
  using Module::Module;

  void TutorialShow(const std::string& /*page*/) {}
};
