// The card with the heroine's task. It comes from the left edge and lies there until it is pressed.
#pragma once

#include "interface/queue_panel.h"

class int_dialog_task : public QueuePanel {
 public:
  explicit int_dialog_task(Hub& hub) : QueuePanel(hub) { is_waited_for_ = true, DIRECTION = -1; }

  void Init() override;
  // States: "new_task", "current_task". The card that lies there makes way. When the story waits for `end`,
  // any press puts the card away.
  void ShowCard(const std::string& task, const std::string& state, Action end = {});
  bool IsShown() const { return GetState() != State::closed; }

 private:
  void ShowAnim(Action end) override;
  void HideAnim(Action end) override;
};
