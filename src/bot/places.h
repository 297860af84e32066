// The way from place to place: through the gates that are open on the screen.
#pragma once

#include <string>
#include <vector>

#include "platform/scene.h"

// The gates of a room or a scene that a player could press.
std::vector<std::string> OpenGates(Scene& scene, const std::string& place);
// Where a gate leads: "gzz_agency_desktop" -> "zz_desktop".
std::string PlaceBehind(const std::string& gate);
// The first gate on the shortest way; "" when there is none.
std::string NextGate(Scene& scene, const std::string& from, const std::string& to);
