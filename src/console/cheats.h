// Short cuts for whoever works on the game. Some have a key; the console lists them all.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "shared/hub.h"

struct Cheat {
  int key = 0;  // as Windows numbers it; 0: none. A digit goes with Alt
  std::string key_name, text;
  std::function<std::string()> use;  // tells what it did; "": the log has it already
  bool is_kept = false;              // it changes what the player has, so that a look ends first
};

class Cheats : public Module {
 public:
  using Module::Module;

  std::vector<Cheat> All();

 private:
  std::string RestartCurrentLevel();
  std::string GiveHint();
  std::string Skip();
  std::string Win();
  std::string Unlock();
  std::string Finish();
  std::string SetEnergy(int energy);
  std::string TellReminders();
  std::string Balance() const;
  std::string SetSpeed(double factor);  // or the usual one again
  std::string Collect(std::vector<std::string> events, bool but_one);
  std::string EarnAll(bool but_one);

  double last_skip_ = -1;
};
