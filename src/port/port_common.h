// What a phone adds to a level: the windows that the game or the phone asks for, and the reminders. Where
// energy is sold, also the price of scenes, hints and skips.
#pragma once

#include "interface/interface.h"

class port_common : public Widget {
 public:
  using Widget::Widget;

  std::string Parent() const override { return "zt_interface"; }
  void Init() override;

 private:
  void ShowWindow(const std::string& kind, const std::string& what, const std::string& argument);
  void ShowDialog(const std::string& dialog, const std::string& argument);
  void LayOutSupplies();  // tea, coins or none: the same windows speak of them, and show them
  void UpdateReminders();
  bool CheckEnergy(const std::string& action, bool only_ask);

  std::vector<Messages::Subscription> subscriptions_;
};
