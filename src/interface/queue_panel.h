// A panel that tells one thing after another: each waits until the one before has been put away, and for what
// the player can't turn from. What hasn't been read by the time that it has to make room comes again.
#pragma once

#include <deque>

#include "interface/interface.h"

class QueuePanel : public Panel {
 public:
  explicit QueuePanel(Hub& hub) : Panel(hub) { comes_by_itself_ = true; }

  bool HasNews() const { return !messages_.empty(); }

 protected:
  // `fill` writes it on the panel, or answers false when it is no longer wanted. In any case, also where the
  // level has no such panel, `end` runs once.
  void Tell(std::function<bool()> fill, Action end = {});
  void ComeAgain();  // makes room now, and tells it once more as soon as it can
  void Closed() override;
  void MakeRoom(bool at_once) override;
  virtual bool MustWait() const;

 private:
  struct Message {
    std::function<bool()> fill;
    Action end;
  };
  void TellFirst();
  void GoOn();

  std::deque<Message> messages_;  // the first is on the panel
  bool comes_again_ = false;
};
