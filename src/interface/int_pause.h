// Covers the game while the player is elsewhere or has to wait, and lets time stand still.
#pragma once

#include <set>

#include "interface/interface.h"

class int_pause : public Widget {
 public:
  using Widget::Widget;

  // The level and the play screen stand still as long as there is a reason for it.
  void PauseLevel(const std::string& reason, bool paused);

  // Covers the game while it needs a moment.
  void WaitingShow() { Cover("str_common_waiting", true); }
  void WaitingHide() { Cover("str_common_waiting", false); }

  std::string Parent() const override { return "zt_interface"; }
  void Init() override;

 private:
  void Cover(const std::string& word, bool covered);

  std::set<std::string> reasons_;
  std::vector<std::string> words_;  // why the game is covered; the last one can be read
  std::vector<Messages::Subscription> subscriptions_;
};
