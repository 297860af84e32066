// What lies in a place answers the pointer: it lights up, and tells its name.
#pragma once

#include "rules/cursors.h"

class Gates : public Module {
 public:
  using Module::Module;

  // The light is the object's own picture, or, where it has none, "<object>_focus".
  void GateMouseEnter(CursorId cursor, const std::string& name, const std::string& gate);
  void GateMouseLeave(const std::string& gate);

 private:
  void Light(const std::string& gate, double alp);
};
