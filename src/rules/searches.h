// Looking for hidden things: in a scene of its own ("ho_..."), or in a zone.
#pragma once

#include <string>

#include "shared/hub.h"

class Searches : public Module {
 public:
  using Module::Module;

  bool HasHint() const { return false; }  // something is searched for here
  void ShowHint() {}
};
