// A magnifying glass that the player carries over a room: the room's hidden layer, "<room>_loupe", shows only
// through it. What takes input there is found as soon as the glass comes over it. A room can have a second
// one, "loupeext".
#pragma once

#include <map>

#include "interface/interface.h"

class int_loupe : public Widget {
 public:
  using Widget::Widget;

  void Init() override;
  void Show();
  void Hide();

  // The glass lies in the bar, as this item, until it is taken up.
  void LieInBar(const std::string& item);

  struct Secret {
    std::string cur_event;             // comes when all is found
    std::string spot = "", clip = "";  // the clip plays while the glass lies there, and then all is found
    Action found = {};                 // in place of the event alone
    std::string opens = "";            // an item of the bar: whenever the glass is put away after that
  };
  std::map<std::string, Secret> list;  // by room

 private:
  void LoupeStartDrag();
  void LoupeDrag();
  void LoupeDragDrop();
  void Reveal(const Secret& secret);
  void HideSign();
  void Find(const Action& found);
  std::string Layer() const;  // of the room on the screen; "": it has none, or is covered
  std::string Overlay() const { return "obj_" + name; }
  std::string Glass() const { return "obj_" + name + "_drag"; }

  std::string room_;  // whose layer hangs in the glass; "": none
  std::string item_;
  bool is_revealing_ = false;
};
