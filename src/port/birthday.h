// The player's birthday, on three wheels. It is known until the level is left, and nowhere kept.
#pragma once

#include <chrono>
#include <optional>

#include "port/port_window.h"

class wnd_dialog_birthdaychange : public PortWindow {
 public:
  using PortWindow::PortWindow;

  void Init() override;
  void Open(const std::string& param, const Action& then) override;
  const std::optional<std::chrono::year_month_day>& GetBirthday() const { return birthday_; }

 private:
  struct Wheel {
    std::string name;
    int first, last;
    double at;  // the value in the middle; between two while it is pushed
  };
  void Turn(Wheel& wheel, double by);
  void Change();

  Wheel day_{"day", 1, 31, 1}, month_{"month", 1, 12, 1}, year_{"year", 1890, 2021, 2021};
  std::optional<std::chrono::year_month_day> birthday_;
};
