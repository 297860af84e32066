// What a level is made of: the places that the player can be at, and the module that starts it.
#pragma once

#include "shared/hub.h"

// A room, a hidden-object scene or a minigame. Its operations are called at their moments; each place has
// those that it needs.
class Place : public Module {
 public:
  using Module::Module;

  virtual void Init() {}
  virtual void Load() {}      // once, when the profile is loaded
  virtual void PreOpen() {}   // attached, still covered
  virtual void Open() {}      // shown, takes input
  virtual void PreClose() {}  // before it loses input
  virtual void Close() {}     // covered again
  virtual void ZoneOpened(const std::string& /*zone*/) {}
  virtual void ZoneLeft(const std::string& /*zone*/) {}  // it begins to close
  virtual void ZoneClosed(const std::string& /*zone*/) {}
  virtual void UseItem(const std::string& /*item*/) {}  // dropped somewhere while this place is shown
  // This is an item in the bar, and another one was dropped on it there. False: it lacks no such thing.
  virtual bool TakePart(const std::string& /*item*/) { return false; }
  // Shows a puzzle that lies here as solved, for a picture of it. The event is its win, and nothing is won.
  virtual void ShowSolved(const std::string& /*event*/) {}
  std::string way_back;  // the gate that leads out of a scene or a puzzle
  std::string enlarged;  // the object that the player can look closer at
  bool has_map = true;   // that can be opened here
  // The back key, when nothing lies over the place. False: there is no way back, and it opens the options.
  virtual bool GoBack() {
    const Handler leave = scene[way_back].event_mdown;
    if (leave) leave({way_back});
    return bool(leave);
  }
  // The player asks for a hint. True: the place answers in its own way, and runs `again` when the usual hint
  // may follow.
  virtual bool AnmForHint(const Action& /*again*/) { return false; }
  virtual void PreHint() {}  // before a search shows its own
};

// Starts a level: the menu or a chapter.
class EntryModule : public Module {
 public:
  using Module::Module;
  virtual void Start(const std::string& param) = 0;
};
