// A magnifying glass that the player carries over a room: the room's hidden layer, "<room>_loupe", shows only
// through it. What takes input there is found as soon as the glass comes over it. A room can have a second
// one, "loupeext".
#pragma once

#include <map>

#include "interface/mod_interface.h"

class int_loupe : public Widget {
 public:
  using Widget::Widget;

  void Init() override;
  void Show();
  void Hide();

  std::map<std::string, std::string> list;  // room -> the event that comes when all is found

 private:
  std::string Overlay() const { return "obj_" + name; }
  std::string Glass() const { return "obj_" + name + "_drag"; }
  void Follow();

  std::string room_;  // whose layer hangs in the glass; "": none
};
