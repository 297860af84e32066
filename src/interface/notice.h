// A notice about something that the player has done. It comes in from the edge of the screen, stays a while
// and goes again; a press on it leads to the room that shows all of its kind.
#pragma once

#include "interface/queue_panel.h"

class Notice : public QueuePanel {
 public:
  void Init() override;
  // What was found sparkles, and flies to its picture on the notice.
  void FlyIn(const std::string& found, double seconds, Action end);

  Action pressed;

 protected:
  Notice(Hub& hub, int edge, double stay_time = 3);  // -1: the left edge, 1: the right one
  void Announce(Action fill, Action told = {});

  void Opened() override;
  void Closed() override;
  // A notice that is cut off comes again for its whole time.
  bool HasBeenRead() const override { return has_been_read_; }

 private:
  void ShowAnim(Action end) override;
  void HideAnim(Action end) override;
  void Stay(double seconds);
  std::string Body() const { return "obj_" + name; }
  std::string Particles() const { return "pfx_" + name + "_anim"; }

  const double hidden_x_, shown_x_;  // of the body, from the edge
  const double stay_time_;
  std::string flying_;          // what was found last
  bool has_been_read_ = false;  // the pointer has rested on it
};
