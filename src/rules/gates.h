// Ways on sparkle from time to time, and answer the pointer: they light up, and tell their name.
#pragma once

#include <set>

#include "shared/cursors.h"

class Gates : public Module {
 public:
  using Module::Module;

  // The light is the object's own picture, or, where it has none, "<object>_focus".
  void GateMouseEnter(CursorId cursor, const std::string& name, const std::string& gate);
  void GateMouseLeave(const std::string& gate);

  // What leads out of a replay lights up, too, and says which room of the menu it leads to.
  void PointAtWayBack(CursorId cursor, const std::string& gate);
  void LeadBack(const std::string& scene_name);  // the own ways out of a scene that is played again

  void GrmEventLightOn(const std::string& gate);  // its light comes and goes by itself
  void GrmEventLightOff(const std::string& gate);

  void StartSparkles();

  // What shines in the places of the chapter comes and goes with the player's aid, as the sparkles do.
  void MakeLights();
  void ToggleLights();  // for developers, whatever the player has chosen

 private:
  bool AreLit() const;
  void UpdateLights(const std::string& place);
  void Light(const std::string& gate, double alp);
  bool IsNeeded(const std::string& gate) const;
  void Sparkle(const std::string& gate);

  size_t last_ = 0;  // gate that has sparkled
  std::set<std::string> blinking_;
  bool are_wanted_ = true;
};
