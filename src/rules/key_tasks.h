// The task that the heroine has before her.
#pragma once

#include <string>

#include "shared/hub.h"

class KeyTasks : public Module {
 public:
  using Module::Module;

  void KeyTaskSet(const std::string& task);  // without a word
  // The card comes up; `end` runs when it is put away.
  void KeyTaskAdd(const std::string& task, Action end = {});
};
