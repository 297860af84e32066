// Objects that a room's records name and no scene file holds: made by what they are, each at a free
// place, so that a room can be played as soon as its records exist.
#pragma once

#include <string>

#include "platform/scene.h"
#include "shared/names.h"

class Placeholders {
 public:
  Placeholders(Scene& scene, const std::string& place)
      : scene_(scene), place_(place), room_(GetObjectName(place)) {}

  // Nothing when the object exists. The name tells where it belongs: "spr_desktop_note" into the zone
  // "desktop", "spr_agency_desktop_note" into that zone's gate in the room "agency". `beside` is an
  // object whose place it shares.
  void Need(Kind kind, const std::string& name, const std::string& look, const std::string& title = "",
            const std::string& beside = "");

 private:
  std::string ParentOf(const std::string& name) const;
  Point FreePlace(const std::string& parent, Size size) const;
  bool IsFree(const std::string& parent, const Rect& area) const;

  Scene& scene_;
  const std::string place_, room_;  // with its prefix, and without
};
