/*
 * Finds the way by names: a place's gates hang under an object named after it, and a gate's own
 * name tells where it leads. The search goes breadth first, through gates that take input now.
 */
#include "bot/places.h"

#include <map>

#include "shared/names.h"

std::vector<std::string> OpenGates(Scene& scene, const std::string& place) {
  std::vector<std::string> gates;
  for (const std::string& gate : scene.Children("obj_" + GetObjectName(place) + "_gates"))
    if (gate.starts_with('g') && scene[gate].input) gates.push_back(gate);
  return gates;
}

std::string PlaceBehind(const std::string& gate) {
  // "gzz" loses its g, and "agency_desktop" its first part.
  return GetObjectPrefix(gate).substr(1) + "_" + GetObjectName(GetObjectName(gate));
}

std::string NextGate(Scene& scene, const std::string& from, const std::string& to) {
  std::map<std::string, std::string> first_gate;  // on the way to each place
  std::vector<std::string> reached = {from};
  for (size_t i = 0; i < reached.size(); ++i) {
    const std::string place = reached[i];
    for (const std::string& gate : OpenGates(scene, place)) {
      const std::string behind = PlaceBehind(gate);
      // Later places inherit the gate that began their way: if g1 leads to B and g2 from there to
      // C, C has g1.
      const std::string& first = place == from ? gate : first_gate[place];
      if (behind == to) return first;
      // One can't go on from a zone.
      if (behind != from && !behind.starts_with("zz_") && first_gate.try_emplace(behind, first).second)
        reached.push_back(behind);
    }
  }
  return "";
}
