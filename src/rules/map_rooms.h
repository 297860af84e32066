// What the chapter's map tells about each room. Rooms go by their own names, without "rm_".
#pragma once

#include <set>
#include <string>

#include "shared/hub.h"

class MapRooms : public Module {
 public:
  using Module::Module;

  // A way that exists after some events, until another one; "": for good.
  struct Door {
    std::string from, to;
    std::vector<std::string> opened_by;
    std::string closed_by;
  };
  void AddDoor(const Door& door) { doors_.push_back(door); }

  std::string GetPlayerRoom() const;  // also while the player is in one of its scenes
  bool IsVisited(const std::string& room) const;
  bool HasTask(const std::string& room) const;
  bool HasPiece(const std::string& room) const;  // of the puzzle
  // Where the player could walk to now.
  std::set<std::string> GetReachable() const;

 private:
  std::vector<Door> doors_;
};
