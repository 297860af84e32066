// What the player has set for the whole application, apart from the profiles.
#pragma once

#include <map>
#include <string>

#include "platform/file_writer.h"

class Settings {
 public:
  Settings(FileWriter& files, std::string path);  // a damaged file gives the defaults

  double operator[](const std::string& name) const;      // 0 for an unknown one
  void Set(const std::string& name, double value);       // kept within the setting's range
  void Reset();                                          // as on a new device
  bool IsFirstStart() const { return is_first_start_; }  // nobody has set anything yet
  bool Save();  // what somebody else has set meanwhile counts, unless something was changed here
  void SaveChanges();

 private:
  FileWriter& files_;
  std::string path_;
  std::map<std::string, double> values_, saved_;
  bool is_first_start_ = false;
};
