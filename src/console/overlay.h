// What a developer sees on the screen while he plays, with the console closed: how fast it is drawn, what
// takes a press, and the object that he moves with the number pad.
#pragma once

#include <chrono>

#include "rules/application.h"

class Overlay {
 public:
  explicit Overlay(Application& game) : game_(game) {}

  // Each answers whether it is on now.
  bool ToggleRate() { return is_rate_shown_ = !is_rate_shown_, Show(), is_rate_shown_; }
  bool ToggleLights() { return are_lights_shown_ = !are_lights_shown_, Show(), are_lights_shown_; }
  bool ToggleLargeSteps() { return are_steps_large_ = !are_steps_large_; }
  void Show();              // after a level has started, too
  std::string FrameRate();  // for all that show it

  // Chooses what is seen under the pointer; once more, what lies below that. Each answers for the log.
  std::string ChooseObject();
  std::string WhereIsObject() const;
  bool MoveObject(int key);  // of the number pad; false for any other

 private:
  void Tick();
  void LightBelow(const Object& object);
  void FindAt(Point at, const Object& object, std::vector<std::string>& found) const;

  Application& game_;
  Platform& platform_ = game_.platform;
  bool is_rate_shown_ = false, are_lights_shown_ = false, are_steps_large_ = false;
  int lights_ = 0;
  std::string chosen_;
  long frames_ = 0;  // that had been drawn when the rate was last counted
  long rate_ = 0;
  std::chrono::steady_clock::time_point counted_;
};
