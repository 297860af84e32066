// What a computer that plays the phone reads and writes: the shop, and what the phone remembers.
#pragma once

#include <ctime>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "platform/file_writer.h"

// Energy that the shop gives or sells.
struct Pack {
  std::string name;
  int energy = 0;
  std::string price = {};
};
inline bool IsFree(const std::string& pack) { return pack.starts_with("free"); }

struct PhoneShop {
  int energy_max = 0;
  int energy_time = 0;               // seconds until one comes back by itself
  int free_time = 0;                 // seconds until the free pack can be taken again
  std::map<std::string, int> costs;  // "openho", "hint", "skip"
  std::vector<Pack> packs;           // also those that its file leaves out, as they usually are
  std::set<std::string> offered;     // the packs on the shelves
};

PhoneShop ReadPhoneShop(const std::string& path);  // throws BadFile

struct PhoneMemory {
  int energy = -1;        // -1: not counted yet
  std::time_t since = 0;  // when it came to that much
  std::time_t free_again = 0;
  std::set<std::string> ordered;  // packs that the shop has not answered for yet
  int tutorial_stages = 0;
  bool consent = false;
  std::string user;  // "": not signed in
  bool reminders = true;
};

PhoneMemory ReadPhoneMemory(FileWriter& files, const std::string& path);  // a damaged file gives a new phone
bool WritePhoneMemory(FileWriter& files, const std::string& path, const PhoneMemory& memory);
