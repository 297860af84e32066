// The players' profiles: one file each, so that a damaged one costs no other.
#pragma once

#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string>
#include <vector>

class Profiles {
 public:
  explicit Profiles(std::string folder);

  std::string Current() const;            // "zt_noprofiles": none; "zt_error": the folder can't be read
  std::vector<std::string> List() const;  // as created
  bool CanBeKept() const;                 // the folder can be read and written
  bool Add(const std::string& name);      // false: empty or taken, whatever the case
  bool SetCurrent(const std::string& name);
  bool Delete(const std::string& name);

  // The current profile's table; none when it can't be read.
  std::optional<nlohmann::json> Load();
  // Refused when the current table was neither loaded nor newly made: it could cost a good one.
  bool Save(const nlohmann::json& table);
  // Keeps the current profile's damaged file under another name, too. Then it can be saved anew.
  bool SetAside();

 private:
  struct Profile {
    int number;
    std::string name;
  };
  std::optional<std::vector<Profile>> Files() const;
  std::optional<Profile> Find(const std::string& name) const;
  std::optional<Profile> CurrentProfile() const;
  std::string Path(int number) const;  // of the table
  std::string NamePath(int number) const;

  std::string folder_;
  bool table_known_ = false;
};
