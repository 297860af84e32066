// Rings of stars that point at what is to be pressed.
#pragma once

#include "shared/hub.h"

class HintMarks : public Module {
 public:
  using Module::Module;

  // The ring stays until the player presses something, unless it is `brief`.
  void HintShowAnim(const std::string& target, bool is_brief = false);
  void DeleteHintFx();
  std::vector<std::string> GetShown() const { return shown_; }  // what is pointed at

  Rect AreaOf(const Object& target) const;  // that is meant when something points at it
  // The room, the zone or the slot of the bar that it lies in.
  std::string SpaceOf(const std::string& target) const;

 private:
  void PlaceMark(const std::string& target);
  void DeleteMark(const std::string& target);

  std::vector<std::string> shown_;
};
