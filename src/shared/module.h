// The bases of everything that one start loads: the framework itself, rooms, scenes and widgets.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/platform.h"
#include "shared/level_description.h"
#include "shared/profile.h"

struct Hub;
class common;
class cmn;
class interface;
class room;
class subroom;

// A module's class has the module's own name, and every module reaches the others under theirs:
// `cmn.SetEventDone("get_cipher")`, `interface.InventoryItemAdd(...)`.
class Module {
 public:
  explicit Module(Hub& hub);
  virtual ~Module() = default;  // the scene may be gone by then
  Module(const Module&) = delete;

  std::string name;  // that it was loaded by

 protected:
  Hub& hub;
  Platform& platform;
  Scene& scene;
  Profile& zt_global;
  LevelDescription& game;
  ::common& common;
  ::cmn& cmn;
  ::interface& interface;
  ::room& room;
  ::subroom& subroom;
};

// A place that the player can be at: a room, a hidden-object scene or a minigame. Its operations are
// called by name at their moments; each place has those that it needs.
class Place : public Module {
 public:
  using Module::Module;

  virtual void Init() {}
  virtual void Load() {}                                // once, when the profile is loaded
  virtual void PreOpen() {}                             // attached, still covered
  virtual void Open() {}                                // shown, takes input
  virtual void PreClose() {}                            // before it loses input
  virtual void Close() {}                               // covered again
  virtual void UseItem(const std::string& /*item*/) {}  // dropped somewhere while this place is shown
  // The events that must be done before a zone of this room is finished.
  virtual std::vector<std::string> ZoneEvents(const std::string& /*zone*/) const { return {}; }
};

// Starts a level: the menu or a chapter.
class EntryModule : public Module {
 public:
  using Module::Module;
  virtual void Start(const std::string& param) = 0;
};

// Makes the modules that are loaded by name. A module's file ends with
//   const Registered<rm_agency> registered("rm_agency");
using MakeModule = std::unique_ptr<Module> (*)(Hub&);
MakeModule& MakerOf(const std::string& name);

template <class T>
struct Registered {
  explicit Registered(const char* name) {
    MakerOf(name) = [](Hub& hub) -> std::unique_ptr<Module> { return std::make_unique<T>(hub); };
  }
};
