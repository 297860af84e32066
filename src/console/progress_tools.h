// Lets events of the story happen, or unhappen, without playing them. The chapter then starts again, and the
// player stands where the story goes on: whatever was open or under way has ended.
#pragma once

#include <set>
#include <string>
#include <vector>

#include "shared/hub.h"

class ProgressTools : public Module {
 public:
  using Module::Module;

  std::string ProgressFind() const;
  void ProgressStep() { Happen({ProgressFind()}); }
  // Takes the story to the moment right after an event: what is missing before it happens, or what came after
  // it is undone. A find for the collection stands beside the story, and is found or given back.
  void ProgressExecute(const std::string& event);
  void ProgressExecuteRoom();  // all that comes before the next event of the room shown

  void Happen(const std::vector<std::string>& events);  // those of this chapter, and nothing else
  void HappenWithNeeds(const std::string& event);
  void Undo(std::set<std::string> events);  // with all that depends on them
  void UndoLast();

 private:
  std::vector<std::string> Events() const;  // of the story, in its order
  bool IsInStory() const;
  void GoOnAfter(const std::set<std::string>& changed);
};
