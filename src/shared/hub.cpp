/*
 * Builds a level's modules and keeps them for as long as the hub lives, to be found by class or by
 * name.
 */
#include "shared/hub.h"

#include <utility>

#include "platform/files.h"
#include "platform/scene_file.h"
#include "shared/bus.h"

Module::Module(Hub& hub)
    : hub(hub),
      platform(hub.platform),
      scene(hub.platform.scene()),
      zt_global(hub.zt_global),
      game(hub.game) {}

void Module::AddSubscriber(const std::string& event_name, Action func, const std::string& place) {
  Get<Bus>().AddSubscriber(event_name, std::move(func), place, is_in_use_);
}

void Module::LogTrace(const std::string& line, LogLevel level) const {
  platform.Log(platform.LocalTime() + " " + line, level);
}

Module* Hub::Load(const std::string& name, const std::string& folder) {
  const MakeModule make = MakerOf(name);
  if (!make) return nullptr;
  if (FileExists(folder + "/texts.xml")) platform.strings.Load(folder + "/texts");
  // Texts and scene objects are loaded before the module is made, so that its constructor can
  // already use them.
  LoadScene(platform.scene(), folder + "/" + name);
  for (const std::string& mistake : std::exchange(platform.scene().mistakes, {}))
    platform.Log("mistake in " + mistake);

  std::unique_ptr<Module> module = make(*this);
  module->name = name;
  Module*& named = by_name_[name];
  if (named) named->Retire();
  // The object's own class, not Module, so that Get finds the loaded module instead of making
  // another.
  named = by_class_[typeid(*module)] = module.get();
  kept_.push_back(std::move(module));
  return named;
}

void Hub::Measure() {
  if (is_forgotten) return;
  // By index, since a module may ask for a new one meanwhile, and `kept_` then grows.
  for (size_t i = 0; i < kept_.size(); ++i) kept_[i]->Measure();
}

MakeModule& MakerOf(const std::string& name) {
  // Made at the first call, as modules register themselves while statics are still being set up.
  static std::map<std::string, MakeModule> makers;
  return makers[name];
}
