// Lets things happen in a place, one after the other: steps, clips, and then the event that they tell.
#pragma once

#include "content/steps.h"

// A clip appears in so many seconds. Until then what it replaces is still there.
constexpr double appear_time = 0.25;

class Playback {
 public:
  explicit Playback(StoryPlace& place) : place_(place) {}

  void Run(const Steps& steps, Action end);
  void PlayClip(const std::string& clip, const std::string& sound, Action end);
  // The player waits while an event plays; then it has happened.
  void PlayThen(const Steps& plays, const std::string& event, const Steps& then);
  void Happened(const std::string& event, const Steps& then);
  // While the player has to answer, the lock of the event that plays is off. What follows puts it on again.
  Action Unlocked(Action next);
  bool IsUnderWay() const { return under_way_ > 0; }

 private:
  StoryPlace& place_;
  int under_way_ = 0;  // events whose steps still run
};
