// What was played once can be played again: a scene or a minigame as it began, and the rooms as the story has
// left them. A replay is a start of the chapter in a section of progress of its own, "scr" or "exp", as if
// all had happened. So it never touches the story. There is no bar, and every way out leads back to the menu.
#pragma once

#include <string>

#include "shared/hub.h"

class Replays : public Module {
 public:
  using Module::Module;

  // The section that a place is played again in; "" for what is none.
  static std::string SectionOf(const std::string& place);
  bool IsOn() const { return IsOn("scr") || IsOn("exp"); }
  bool IsOn(const std::string& section) const;

  void Begin(const std::string& place);  // sets up its section
  void Leave();
  // True when the way to a room leads out of the replay instead.
  bool Ends(const std::string& next_room);
  // True when that is what was played for: nothing else comes of it.
  bool Win(const std::string& event);

  // Of the last scene or minigame it is remembered how it was left, or that it was won. Answers whether it
  // was.
  bool Settle();

  std::string Menu() const;                                 // its room that the replay was begun in
  std::function<void(const std::string& room)> go_to_menu;  // told by `Levels`
};
