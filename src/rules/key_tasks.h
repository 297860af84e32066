// The task that the heroine has before her.
#pragma once

#include <map>
#include <string>

#include "shared/hub.h"

class KeyTasks : public Module {
 public:
  using Module::Module;

  void KeyTaskSet(const std::string& task);  // without a word
  void KeyTaskAdd(const std::string& task);  // a new one, whose card is due from now on
  // The card of a new task comes up, unless it has been put away before.
  void KeyTaskTell();
  // A card says that it is done. Then she has the next one, or none.
  void KeyTaskDone(const std::string& task, const std::string& next = "");

  void KeyTaskFollows(const std::string& event, const std::string& task) { given_by_[event] = task; }
  // She has the last task that the story has given, after events have happened that nobody played.
  void KeyTaskRecall();

 private:
  std::map<std::string, std::string> given_by_;  // the event
  std::string told_;                             // its card is there already, or on its way
};
