// The players' profiles: one file each, so that a damaged one costs no other.
#pragma once

#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string>
#include <vector>

class FileWriter;

class Profiles {
 public:
  explicit Profiles(std::string folder);
  ~Profiles();

  std::string Current() const;            // "zt_noprofiles": none; "zt_error": the folder can't be read
  std::vector<std::string> List() const;  // as created
  bool CanBeKept() const;                 // the folder can be read and written
  bool Add(const std::string& name);      // false: empty or taken, whatever the case
  bool SetCurrent(const std::string& name);
  bool Delete(const std::string& name);

  // The current profile's table; none when it can't be read.
  std::optional<nlohmann::json> Load();
  // False: it is only remembered, and written as soon as that can be done. Refused when the current table was
  // neither loaded nor newly made: it could cost a good one.
  bool Save(const nlohmann::json& table);
  // Who plays in a window doesn't wait for the disk. Then a fault is told later.
  void SaveBesideGame(bool beside);
  bool TakeFault();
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
  std::unique_ptr<FileWriter> writer_;  // of the tables
  bool table_known_ = false;
};
