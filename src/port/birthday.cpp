/*
 * Lets the player pick a date on three wheels, each a column of five texts that are refilled as it
 * turns. A wheel's position is a fraction while it is pushed and is then rounded to a whole value.
 * Turn draws the rows from that position, and Change makes the date that GetBirthday hands out.
 */
#include "port/birthday.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double wheel_row_height = 44;
constexpr int wheel_rows = 5;  // three are seen, and two come in from above and below

}  // namespace

void wnd_dialog_birthdaychange::Init() {
  for (Wheel* wheel : {&day_, &month_, &year_}) {
    const std::string area = "scc_" + ObjectName(wheel->name);
    for (int row = 0; row < wheel_rows; ++row)
      scene.Clone("txt_dialog_birthdaychange_scc", "_" + wheel->name + std::to_string(row), area);
    // A push of 44 turns the wheel back by one value, so the rows move along with it. The second
    // function goes on to the nearest value: from 5.3 it turns by -0.3.
    MakeDrag(
        area, [this, wheel](double by) { Turn(*wheel, -by / wheel_row_height); },
        [this, wheel] { Turn(*wheel, std::round(wheel->at) - wheel->at); });
  }
  MakeButton("button_cancel", [this] { Close(); });
  MakeButton("button_change", [this] { Change(); });
}

void wnd_dialog_birthdaychange::Open(const std::string&, const Action&) {
  // The year starts at the last one each time; day and month stay where they were left.
  year_.at = year_.last;
  for (Wheel* wheel : {&day_, &month_, &year_}) Turn(*wheel, 0);
}

void wnd_dialog_birthdaychange::Turn(Wheel& wheel, double by) {
  wheel.at = std::clamp<double>(wheel.at + by, wheel.first, wheel.last);
  // At 4.6 the middle is 5 and the rows hold 3 to 7; the 5 stands at 0.4 * 44 = 17.6.
  const int middle = int(std::lround(wheel.at));
  for (int row = 0; row < wheel_rows; ++row) {
    const int value = middle + row - wheel_rows / 2;
    Object& shown = scene["txt_dialog_birthdaychange_scc_" + wheel.name + std::to_string(row)];
    shown.visible = value >= wheel.first && value <= wheel.last;
    shown.text = (&wheel == &month_ && value < 10 ? "0" : "") + std::to_string(value);
    shown.pos_y = (value - wheel.at) * wheel_row_height;
  }
}

// The 31st of a shorter month is its last day.
void wnd_dialog_birthdaychange::Change() {
  const auto whole = [](const Wheel& wheel) { return int(std::lround(wheel.at)); };
  const std::chrono::year_month month{std::chrono::year(whole(year_)), std::chrono::month(whole(month_))};
  birthday_ = month / std::chrono::day(whole(day_));
  // Only the day can be wrong here, as Turn keeps month and year in range: 31 April becomes 30
  // April.
  if (!birthday_->ok()) birthday_ = month / std::chrono::last;
  Close();
}

template struct Registered<wnd_dialog_birthdaychange, "wnd_dialog_birthdaychange">;
