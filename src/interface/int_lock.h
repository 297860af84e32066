// Covers the screen and takes every press while somebody holds it.
#pragma once

#include "interface/interface.h"

class int_lock : public Widget {
 public:
  using Widget::Widget;

  void Init() override;

  // What plays carries the hold in its callback. When that has run, is replaced or deleted, the lock goes
  // with it.
  using Held = std::shared_ptr<void>;
  [[nodiscard]] Held Hold();
  bool IsLocked() const { return !held_.expired(); }
  // Hears of the presses that it takes.
  void OnPress(Action press) { press_ = std::move(press); }
  // The item under the pointer can be dragged meanwhile, and is used right after.
  bool TakeUpItem();
  // What the player has done meanwhile happens as soon as nobody holds it, and at once if nobody does. One
  // comes after the other, since each may hold it again. What no longer `counts`, asked in each step, is
  // forgotten.
  void DoAfterwards(Action act, std::function<bool()> counts = {});
  bool IsBehind() const { return !late_.empty(); }  // something that the player has done is still to happen

 private:
  struct Late {
    Action act;
    std::function<bool()> counts;
  };

  void GoOn();

  std::weak_ptr<void> held_;  // one hold, shared by all who have it
  std::shared_ptr<int_lock*> self_ = std::make_shared<int_lock*>(this);  // a hold may outlive the level
  Action press_;
  std::vector<Late> late_;
};
