// Playing clips, typing texts, and doing things later.
#pragma once

#include "shared/hub.h"

class Timing : public Module {
 public:
  using Module::Module;

  // On a missing object the end comes inside the call.
  void AnimPlay(const std::string& object, Action end = {}, const std::string& sound = "");
  void DelayFunc(double delay, Action callback, const std::string& parent = "", const std::string& name = "");
  void PlayEffectHO(const std::string& object, Action end = {}, double duration = 1,
                    const std::string& resource = "assets/interface/resources/effects_ho");
  void EndEffectHO(const std::string& object);  // its place is left: it goes with that
  void PrintText(const std::string& text_object, const std::string& id, double total_time = 3,
                 Action end = {});
  void ShowText(const std::string& text_object);  // completes it at once
  void PlayTimer(Action callback, double delay = 0.3);
  void StopTimer() { scene.Stop("tmr_common_anm"); }
  void AnimDelay(const std::string& animation, double delay, Action end);
  void CubicInterpolation(const std::string& object, double t, double step, const std::vector<Point>& points,
                          Action end);
  // Turns lights on or off, also those with which ways on answer the pointer. Doors keep theirs.
  void TurnChildGfx(const std::vector<std::string>& parents, bool on);

 private:
  struct Typing {
    std::string id;
    double letter_time;
    Action end;
  };
  void TypeLetters(const std::string& text_object, size_t shown);

  int delay_count_ = 0;
  std::map<std::string, Typing> typing_;
};
