// Short cuts for whoever works on the game. Some have a key; the console lists them all.
#pragma once

#include <set>

#include "shared/chapters.h"
#include "shared/hub.h"

struct Cheat {
  int key = 0;  // as Windows numbers it; 0: none. A digit goes with Alt
  std::string key_name, text;
  Action use;
};

class Cheats : public Module {
 public:
  using Module::Module;

  std::vector<Cheat> All();

 private:
  void BeginChapter(const ChapterRecord& chapter);
  void RestartCurrentLevel();
  void GiveHint();
  void Skip();
  void Win();
  void Unlock();
  void Finish();
  void SetEnergy(int energy);
  void TellReminders();
  void ShowBalance() const;
  void SetSpeed(double factor);  // or the usual one again
  void Brake();
  void InterfaceSetVisible();
  void ToggleDecorations();
  void Collect(std::vector<std::string> events, bool but_one);
  void EarnAll(bool but_one);

  bool is_muted_ = false, is_braked_ = false;
  long braked_frame_ = 0;
};
