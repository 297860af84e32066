// A panel that tells one thing after another: each waits until the one before has been put away, and until
// nobody talks.
#pragma once

#include <deque>

#include "interface/mod_interface.h"

class QueuePanel : public Panel {
 public:
  using Panel::Panel;

 protected:
  // `fill` writes it on the panel, or answers false when it is no longer wanted. In any case, also where the
  // level has no such panel, `end` runs once.
  void Tell(std::function<bool()> fill, Action end = {});
  void Closed() override { GoOn(); }

 private:
  struct Message {
    std::function<bool()> fill;
    Action end;
  };
  void TellFirst();
  void GoOn();

  std::deque<Message> messages_;  // the first is on the panel
};
