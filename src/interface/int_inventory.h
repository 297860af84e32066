// The inventory bar: a window of slots onto the items that the player carries.
#pragma once

#include <set>

#include "interface/int_inventory_impl.h"

class int_inventory : public Widget {
 public:
  using Widget::Widget;

  void Init() override;

  // Adds an item, or one more piece of it. The scene object, when there is one, flies into the bar and
  // turns into the picture `resource`, or else into the item. `leaving` tells of it then; of what comes at
  // the same moment one waits for the other, so that each is heard of.
  void InventoryItemAdd(const std::string& item, const std::string& object = "",
                        const std::string& resource = "", Action ending = {}, Action leaving = {});
  bool IsReceiving() const { return !flying_.empty(); }  // something is still on its way into it
  void InventoryItemRemove(const std::string& item);     // whole, whatever its count
  void InventoryShowObject(const std::string& item);     // scrolls until it is visible
  void ArrowClick(const std::string& arrow);             // "left", "right"

  // The drop that is being handled doesn't end the drag: the item stays at the pointer for the next one.
  void ObjectDoNotDrop(const std::string& item) { kept_ = item; }

  // Where the player wants it to hide, the bar shuts when nothing holds it open: no flight, no drag, no
  // player at it.
  void Press();          // opens a shut bar and shuts an open one
  void InventoryOpen();  // and keeps it open until it is closed or pressed, or an item dragged out of it
  void InventoryClose();
  void GiveBack();                   // what still waits to be used flies back
  void InventoryRelease();           // what was kept open stays as after a press
  void InventoryHold(bool is_held);  // whatever else happens
  bool IsOpen() const { return is_opened_; }
  void InventoryAutoHideLoad();             // stands there at once, unless it hides
  void InventoryReplace(bool is_replaced);  // by what stands in its place, also behind a talk or a film

 private:
  struct Item {
    std::string name;
    int count = 1;  // pieces added since it came in
    int place = 0;  // in the window after the last move
    Handler own_dragstart, own_drop, own_enter, own_leave;
  };

  int IndexOf(const std::string& item) const;  // -1: not carried
  int PlaceOf(int index) const;
  bool HasArrived(const Item& item) const;
  void MakeSlot(Item& item);
  void BindItem(Item& item);
  void LetCling(const std::string& item);
  void FlyIn(const Item& item, const std::string& object, const std::string& res, Action leaving,
             Action add_end);
  void CancelFlight(const std::string& object);
  void BringIntoWindow(int index);
  void MoveObjects();
  void ShowEmptySlots();
  void StartDrag(const std::string& item);
  void StopDrag(const Event& drop);
  void Use(const Event& drop, bool is_kept);
  void FlyBack(const std::string& item);
  void Open();
  void ShutLater();
  void AskToHide();

  int_inventory_impl look_{hub};
  std::vector<Item> items_;
  std::set<std::string> flying_;  // flights that end in the bar
  std::set<std::string> out_;     // in the player's hand, or let go and still to be used
  double came_at_ = -1;           // the last thing that was told of
  int before_it_ = 0;             // so many at the same moment
  std::string kept_;              // stayed at the pointer
  int slots_ = 7;
  int left_ = 0;  // index of the leftmost visible item
  enum class For { nobody, player, content };
  For open_for_ = For::nobody;  // who wants to see into it
  bool is_opened_ = false, is_moving_ = false, is_held_ = false;
};
