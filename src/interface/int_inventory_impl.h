// How the inventory bar looks and moves.
#pragma once

#include "interface/interface.h"

class int_inventory_impl : public Module {
 public:
  using Module::Module;

  enum class Move { within, leaves, enters };  // the window of visible slots

  static constexpr int MOST_SLOTS = 7;
  static constexpr double ITEM_SCALE = 0.7;
  static Point SlotPosition(int place);  // -1: before the window, MOST_SLOTS or more: after it

  bool IsUp() const;
  void ForceShow();
  void ShowAnim();
  void HideAnim();
  // The picked-up object, alone under `flight`, turns into the item or into a picture, then flies.
  void ItemFlyAnim(const std::string& flight, const std::string& item, bool first_piece,
                   const std::string& res, Action end);
  void ItemDragAnim(const std::string& item);
  void ItemDropAnim(const std::string& item, Action end);
  void ItemMoveAnim(const std::string& item, Move move, Point to, Action end);
  void ItemZoomAnim(const std::string& item, bool focused);
};
