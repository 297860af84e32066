// Tells the player of an achievement.
#pragma once

#include "interface/notice.h"

class int_achievements : public Notice {
 public:
  explicit int_achievements(Hub& hub) : Notice(hub, 1) {}

  void ShowAchievement(const std::string& id, Action told = {});
};
