// The task that the heroine has before her.
#pragma once

#include <map>
#include <string>

#include "shared/hub.h"

class KeyTasks : public Module {
 public:
  using Module::Module;

  void KeyTaskSet(const std::string& task);  // without a word
  // The card comes up; `end` runs when it is put away.
  void KeyTaskAdd(const std::string& task, Action end = {});
  // The same, to say that it is done. Then she has the next one, or none.
  void KeyTaskDone(const std::string& task, const std::string& next = "", Action end = {});

  void KeyTaskFollows(const std::string& event, const std::string& task) { given_by_[event] = task; }
  // The last one that the story has given, after events have happened that nobody played.
  void KeyTaskRecall();

 private:
  std::map<std::string, std::string> given_by_;  // the event
};
