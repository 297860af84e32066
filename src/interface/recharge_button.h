// A strong help, such as a hint: after each use its light is gone, and rises again until it is ready.
#pragma once

#include "interface/interface.h"
#include "shared/profile.h"

struct CustomGameMode;

class RechargeButton : public Panel {
 public:
  void Init() override;
  void Reload(double share);  // waits that share of the full time; 0: ready at once
  double GetTime() const;     // the share that is left
  void MouseDown();

  double times = 1;                                      // as long as usual it takes to be ready
  std::function<bool()> is_free = [] { return false; };  // what it would do now
  std::function<bool()> use = [] { return false; };      // false: nothing could be done

 protected:
  struct Help {
    bool CustomGameMode::* allowed;
    double CustomGameMode::* time;  // of a whole recharge, in the custom mode
    const char* setting;            // of that time in the other modes: "<setting>.casual", "<setting>.adv"
    const char* refusal;            // where the mode has no such help
    double longest_wait;            // in the edition that sells energy
    bool is_heard = false;          // a sound, too, tells that it will be ready soon
  };
  RechargeButton(Hub& hub, const Help& help);

 private:
  void AskToPay();  // until the player wants no more questions
  void GiveHelp();
  double FullTime() const;
  void UpdateGameMode();
  std::string Part(const char* part) const { return "anm_" + name + "_" + part; }
  void ShowAnim(Action end) override { Fade(1, std::move(end)); }
  void HideAnim(Action end) override { Fade(0, std::move(end)); }
  void Closed() override;
  void Fade(double alp, Action end);

  const Help help_;
  double last_press_ = -10;
};
