// What a developer has switched off, or over to something else: it stays so until he switches it back, also
// in the next level.
#pragma once

#include <map>
#include <set>

#include "console/cheats.h"
#include "rules/application.h"

class Switches {
 public:
  explicit Switches(Application& game) : game_(game) {}

  std::vector<Cheat> All();
  void Apply();  // to a level that has just started

 private:
  Scene& scene() const { return game_.platform.scene(); }
  std::vector<std::string> AllObjects() const;  // but for the console's own
  void ShowInterface();
  void HideEffects();
  void ShowFonts();
  void Brake();

  Application& game_;
  bool is_interface_hidden_ = false, are_lights_off_ = false, are_effects_hidden_ = false,
       are_fonts_shown_ = false, is_braked_ = false;
  std::set<std::string> effects_;  // that are hidden
  struct Words {
    std::string text;
    bool is_raw;
  };
  std::map<std::string, Words> words_;  // text -> what stood there before its font
  long braked_frame_ = 0;
};
