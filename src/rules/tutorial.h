// What the game explains, each page once. At the first one the player says how much of it is wanted.
#pragma once

#include <string>

#include "shared/hub.h"

struct TutorialArrow {
  std::string target;  // an object, or an item in the bar
  Point from;          // where the arrow stands, from the target's middle
};

struct TutorialPage {
  Point at = {512, 350};
  std::vector<TutorialArrow> arrows = {};
  bool asks = false;     // has to be answered by one of its buttons
  bool matters = false;  // is shown also to who wants only what matters
  std::string next = {};
};

class Tutorial : public Module {
 public:
  using Module::Module;

  // `end` runs when the page is gone, or at once when it isn't wanted.
  void TutorialShow(const std::string& page, Action end = {});

  // --- For the bubble
  const TutorialPage* Wanted(const std::string& page) const;  // none: it must not be shown now
  bool IsSeen(const std::string& target) const;
  bool CanBeDeclined() const;
  void Answer(const std::string& page, const std::string& button);  // "yes", "no", "skipall"
};
