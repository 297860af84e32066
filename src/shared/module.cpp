#include "shared/module.h"

#include <map>

#include "platform/scene_file.h"
#include "shared/hub.h"

Module::Module(Hub& hub)
    : hub(hub),
      platform(hub.platform),
      scene(hub.platform.scene()),
      zt_global(hub.zt_global),
      game(hub.game),
      common(hub.common),
      common_impl(hub.cmn),
      cmn(hub.cmn),
      interface(hub.interface),
      room(hub.room),
      subroom(hub.subroom) {}

MakeModule& MakerOf(const std::string& name) {
  static std::map<std::string, MakeModule> makers;
  return makers[name];
}

Hub::Hub(Application& application)
    : application(application),
      platform(application.platform),
      zt_global(application.zt_global),
      game(application.game),
      cmn(*this),
      common(*this),
      room(*this),
      subroom(*this),
      interface(*this) {}

Module* Hub::Load(const std::string& name, const std::string& folder) {
  const MakeModule make = MakerOf(name);
  if (!make) return nullptr;
  LoadScene(platform.scene(), folder + "/" + name);
  std::unique_ptr<Module>& module = modules[name] = make(*this);
  module->name = name;
  return module.get();
}
