// Everything that one start of a level builds. The next start replaces it whole, so nothing needs to
// be reset and nothing stale survives.
#pragma once

#include <map>
#include <memory>
#include <string>

#include "levels/common/mod_common_impl.h"
#include "shared/application.h"
#include "shared/interface/mod_interface.h"
#include "shared/mod_common.h"
#include "shared/mod_room.h"
#include "shared/mod_subroom.h"

struct Hub {
  explicit Hub(Application& application);

  // Loads a module anew, and its scene objects with it, from a folder of assets. None when there is
  // no module of that name.
  Module* Load(const std::string& name, const std::string& folder);

  // A module that was loaded, or none.
  template <class T>
  T* Find(const std::string& name) const {
    const auto found = modules.find(name);
    return found == modules.end() ? nullptr : dynamic_cast<T*>(found->second.get());
  }

  Application& application;
  Platform& platform;
  Profile& zt_global;
  LevelDescription& game;
  ::cmn cmn;
  ::common common;
  ::room room;
  ::subroom subroom;
  ::interface interface;

  std::string prg_current;  // the progress type being played; "" in the menu
  bool is_inmenunow = false;
  std::string last_called_event;
  std::map<std::string, std::unique_ptr<Module>> modules;
};
