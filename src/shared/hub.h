// Everything that one start of a level builds. The next start replaces it whole, so nothing needs to be
// reset and nothing stale survives.
#pragma once

#include <algorithm>
#include <map>
#include <memory>
#include <string>
#include <typeindex>
#include <vector>

#include "platform/platform.h"
#include "shared/level_description.h"

struct Hub;
struct Profile;

// The base of all that a level consists of: the framework's services, widgets, rooms and scenes. Each
// reaches the others by their class: `Get<Travel>().GotoRoom("rm_hall")`.
class Module {
 public:
  explicit Module(Hub& hub);
  virtual ~Module() { Retire(); }  // the scene may be gone by then
  Module(const Module&) = delete;

  // The profile is about to be saved: a clock that runs is written into it as it stands.
  virtual void Measure() {}
  // Another module has taken its place. It hears of no event any more; what it had under way comes to its
  // end.
  void Retire() { *is_in_use_ = false; }

  std::string name;  // that it was loaded by

 protected:
  // The one module of that class; made when it is first asked for.
  template <class T>
  T& Get() const;
  // Hears an event of the story as long as the module is in use. The place is the one whose objects `func`
  // changes: it runs when that is on the screen. "instant": at once.
  void AddSubscriber(const std::string& event_name, Action func, const std::string& place = "instant");
  // A line for developers, with date and time.
  void LogTrace(const std::string& line, LogLevel level = LogLevel::warning) const;

  Hub& hub;
  Platform& platform;
  Scene& scene;
  Profile& zt_global;
  LevelDescription& game;

 private:
  std::shared_ptr<bool> is_in_use_ = std::make_shared<bool>(true);
};

struct Hub {
  Hub(Platform& platform, Profile& zt_global, LevelDescription& game)
      : platform(platform), zt_global(zt_global), game(game) {}

  template <class T>
  T& Get() {
    Module*& module = by_class_[typeid(T)];
    if (!module) {
      auto made = std::make_unique<T>(*this);
      module = made.get();
      kept_.push_back(std::move(made));
    }
    return static_cast<T&>(*module);
  }

  // Loads a module anew by its name, with its scene objects and texts from a folder of assets. None when
  // there is no module of that name.
  Module* Load(const std::string& name, const std::string& folder);
  // A module that was loaded by its name, or none.
  template <class T>
  T* Find(const std::string& name) const {
    const auto found = by_name_.find(name);
    return found == by_name_.end() ? nullptr : dynamic_cast<T*>(found->second);
  }

  void Measure();  // tells all modules

  Platform& platform;
  Profile& zt_global;
  LevelDescription& game;
  bool is_inmenunow = false;
  bool is_forgotten = false;  // nothing that runs in it counts any more

 private:
  std::map<std::type_index, Module*> by_class_;
  std::map<std::string, Module*> by_name_;
  // All modules, also those that were replaced: what they had under way still refers to them.
  std::vector<std::unique_ptr<Module>> kept_;
};

template <class T>
T& Module::Get() const {
  return hub.Get<T>();
}

// Makes the modules that are loaded by name.
using MakeModule = std::unique_ptr<Module> (*)(Hub&);
MakeModule& MakerOf(const std::string& name);

// A name that is part of a type.
template <size_t size>
struct ModuleName {
  constexpr ModuleName(const char (&name)[size]) { std::copy_n(name, size, text); }
  char text[size];
};

// A module's file ends with
//   template struct Registered<rm_agency, "rm_agency">;
template <class T, ModuleName name>
struct Registered {
  static inline const MakeModule make =
      MakerOf(name.text) = [](Hub& hub) -> std::unique_ptr<Module> { return std::make_unique<T>(hub); };
};
