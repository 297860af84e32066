// What the phone tells the player while the game is closed.
#pragma once

#include <vector>

#include "platform/phone.h"

struct EnergyWait {
  int energy, most;
  double each;  // seconds until one comes back
  double next;  // seconds until the next one
  double free;  // seconds until the free pack is ready; it can be over
};

// The clock: seconds since midnight.
std::vector<Reminder> MakeReminders(const EnergyWait& wait, int clock);
