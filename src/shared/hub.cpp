#include "shared/hub.h"

#include "platform/scene_file.h"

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
