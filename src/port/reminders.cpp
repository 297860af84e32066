/*
 * Turns the waits for energy and the time of day into a list of reminders, each with its delay in
 * seconds.
 */
#include "port/reminders.h"

#include <cmath>

namespace {

constexpr int hour = 3600, day = 24 * hour;
constexpr int reminder_hour = 19 * hour;  // when people have time to play

int ToReminderHour(int clock) {
  return clock <= reminder_hour ? reminder_hour - clock : reminder_hour - clock + day;
}

}  // namespace

std::vector<Reminder> MakeReminders(const EnergyWait& wait, int clock) {
  std::vector<Reminder> reminders;
  // The unit under way takes `next`, the others a whole `each`: 3 of 5 with each 600 and next 200
  // gives 800.
  const double full = wait.energy < wait.most ? (wait.most - wait.energy - 1) * wait.each + wait.next : 0;
  if (full > 0)
    for (const auto& [type, later] : {std::pair{"energy_restore", 0},
                                      {"energy_restore_4hours", 4 * hour},
                                      {"energy_restore_8hours", 8 * hour}})
      reminders.push_back({type, std::ceil(full) + later});

  // wait.free can be negative and fmod keeps the sign, hence the second round: clock 3600 and free
  // -7200 give -3600, then 82800.
  const int back_at = int(std::fmod(std::fmod(clock + wait.free, day) + day, day));
  const double free = wait.free + ToReminderHour(back_at);
  if (free > 0) reminders.push_back({"free_energy", free});

  for (const int days : {3, 6, 9, 30, 60, 90})
    reminders.push_back({"absence_game_" + std::to_string(days), double(days) * day + ToReminderHour(clock)});
  return reminders;
}
