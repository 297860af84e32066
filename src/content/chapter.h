// A chapter of the story: the play screen, and the places that it leads through.
#pragma once

#include "shared/place.h"

class Chapter : public EntryModule {
 public:
  using EntryModule::EntryModule;
  void Start(const std::string& param) final;
  std::vector<std::string> Places();  // for the menu, which doesn't start it

 protected:
  // Names the chapter's places in `game.room_names`. The first of its rooms is where it begins.
  virtual void Describe() = 0;

 private:
  void AddWidgets(const std::string& replay);  // the section of a replay, or ""
};
