// What a developer sees on the screen while he plays, with the console closed: how fast it is drawn, what
// takes a press, and the object that he moves with the number pad.
#pragma once

#include <chrono>

#include "platform/platform.h"

class Overlay {
 public:
  explicit Overlay(Platform& platform) : platform_(platform) {}

  void ToggleRate() { is_rate_shown_ = !is_rate_shown_, Show(); }
  void ToggleLights() { are_lights_shown_ = !are_lights_shown_, Show(); }
  void Show();              // after a level has started, too
  std::string FrameRate();  // for all that show it

  // Chooses what is seen under the pointer; once more, what lies below that. Each answers for the log.
  std::string ChooseObject();
  std::string WhereIsObject() const;
  bool MoveObject(int key);  // of the number pad; false for any other
  void ToggleLargeSteps() { are_steps_large_ = !are_steps_large_; }

 private:
  void Tick();
  void LightBelow(const Object& object);
  void FindAt(Point at, const Object& object, std::vector<std::string>& found) const;

  Platform& platform_;
  bool is_rate_shown_ = false, are_lights_shown_ = false, are_steps_large_ = false;
  int lights_ = 0;
  std::string chosen_;
  long frames_ = 0;  // that had been drawn when the rate was last counted
  long rate_ = 0;
  std::chrono::steady_clock::time_point counted_;
};
