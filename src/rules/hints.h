// Where the next steps of the story lie, and how the player is led there.
#pragma once

#include "shared/hub.h"

// For the hint button and for whoever plays by itself.
struct Hint {
  std::string type;  // "get", "use", "click", "win"
  // Where the step lies: in the room's own view, or in `zz`, a zone, a scene, a minigame or an opened item
  // ("deploy_inv_ipfolder"), which `zz_gate` leads into.
  std::string room, zz, zz_gate;
  std::string get_obj;             // get: what to press
  std::string inv_obj, use_place;  // use: what to drop, and where
  std::string clk_place;           // click: what to press
};

class Hints : public Module {
 public:
  using Module::Module;

  // Points at the next step, or at the way there. False when there is nothing to point at.
  bool ShowNextStep();
  bool IsStepHere() const;                    // so that it is shown itself, and not only the way
  std::vector<std::string> GetSteps() const;  // that can be done now, in story order
  std::string GetNextStep() const;            // the nearest step; "" when there is none

  void SetButton();  // lets the hint button ask for the next step

  std::map<std::string, Hint> hint;  // by event

 private:
  int GetDistance(const Hint& step) const;
  void Report(const std::string& chosen) const;
  void ShowStep(const Hint& step);
  void ShowWay(const Hint& step);
  std::string VisibleGate(const Hint& step) const;
};
