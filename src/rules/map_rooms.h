// What the chapter's map tells about each room. Rooms go by their own names, without "rm_".
#pragma once

#include <string>

#include "shared/hub.h"

class MapRooms : public Module {
 public:
  using Module::Module;

  void VisitMapRoom(const std::string& /*room*/) {}  // the player is there
  void SetMapRoomVisited(const std::string& /*room*/) {}
  void LockMapRoom(const std::string& /*room*/, bool /*locked*/) {}
};
