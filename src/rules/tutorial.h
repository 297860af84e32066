// What the game explains, each page once. At the first one the player says how much of it is wanted.
#pragma once

#include <string>

#include "shared/hub.h"

struct TutorialPage;

class Tutorial : public Module {
 public:
  using Module::Module;

  // `end` runs when the page is gone, or at once when it isn't wanted.
  void TutorialShow(const std::string& page, Action end = {});

 private:
  const TutorialPage* Wanted(const std::string& page) const;  // none: it must not be shown now
  void Answer(const std::string& page, const std::string& button);
};
