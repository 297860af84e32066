// The things that the player carries.
#pragma once

#include "shared/hub.h"

class Items : public Module {
 public:
  using Module::Module;

  // Makes the object "inv_<item>" that lies in the bar. Where it is dropped, the place that is shown uses it.
  void ItemMake(const std::string& item);
  // Into the bar, where the object that is picked up flies to. Who has not read its name hears it then.
  void ItemAdd(const std::string& item, const std::string& flies = "", const std::string& title = "");

  std::string DroppedOn(const std::string& item) const;  // what lies below it there

  // An item that is found in pieces is named by the last of them: "star44" has four. In the bar a counter
  // tells how many are there, and each shows its picture "spr_inv_star44_<number>".
  void PieceMake(const std::string& item, const std::string& piece, const std::string& event);

 private:
  struct Piece {
    std::string event, picture;
  };

  void ShowPieces(const std::string& item);
  bool IsOverSlot(const std::string& item) const;

  std::map<std::string, std::vector<Piece>> pieces_;  // by item
  std::map<std::string, Point> taken_from_;           // by item: where its slot was then
  bool was_open_ = false;                             // what is dragged now, when the player took it up
};
