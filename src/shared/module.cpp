/*
 * Gives every module its references to the parts of the hub, and keeps the makers of modules under
 * their names.
 */
#include "shared/module.h"

#include <map>

#include "shared/hub.h"

Module::Module(Hub& hub)
    : hub(hub),
      platform(hub.platform),
      scene(hub.platform.scene()),
      zt_global(hub.zt_global),
      game(hub.game),
      common(hub.common),
      cmn(hub.cmn),
      interface(hub.interface),
      room(hub.room),
      subroom(hub.subroom) {}

MakeModule& MakerOf(const std::string& name) {
  // Built on first use, so Registered objects of other files can enter themselves before main in
  // whatever order they are constructed.
  static std::map<std::string, MakeModule> makers;
  return makers[name];
}
