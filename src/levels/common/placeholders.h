// Objects that a room's records name and no scene file holds: made by what they are, each at a place
// of its own, so that a room can be played as soon as its records exist.
#pragma once

#include <map>
#include <string>

#include "platform/scene.h"

class Placeholders {
 public:
  Placeholders(Scene& scene, std::string room) : scene_(scene), room_(std::move(room)) {}

  // Nothing when the object exists. The name tells where it belongs: "spr_desktop_note" into the zone
  // "desktop", "spr_agency_desktop_note" into that zone's gate in the room "agency". `beside` is an
  // object whose place it shares.
  void Need(Kind kind, const std::string& name, const std::string& look, const std::string& title = "",
            const std::string& beside = "");

 private:
  std::string ParentOf(const std::string& name) const;
  Point NextPlace(const std::string& parent);

  Scene& scene_;
  std::string room_;                   // without its prefix
  std::map<std::string, int> placed_;  // how many stand in each parent
};
