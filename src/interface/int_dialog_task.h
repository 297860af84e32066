// The card with the heroine's task. It comes from the left edge and lies there until it is pressed; one that
// tells of a new task goes by itself.
#pragma once

#include "interface/queue_panel.h"

class int_dialog_task : public QueuePanel {
 public:
  explicit int_dialog_task(Hub& hub) : QueuePanel(hub) {
    DIRECTION = -1;
    switch_ = "obj_int_button_task";
  }

  void Init() override;
  // States: "new_task", "current_task", "done_task". The card that lies there makes way. `end` runs when this
  // one has been put away.
  void ShowCard(const std::string& task, const std::string& state, Action end = {});
  bool IsShown() const { return GetState() != State::closed; }
  void MakeRoom(bool at_once) override;
  using Panel::TimeInState;

 private:
  void ShowAnim(Action end) override;
  void HideAnim(Action end) override;
  void Opened() override { GoSoon(); }
  bool MustWait() const override;
  bool HasBeenRead() const override;
  void GoSoon();

  double reading_time_ = 0;
};
