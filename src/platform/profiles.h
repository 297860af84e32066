// The players' profiles: one file each, so that a damaged one costs no other. Who there is, and who plays, is
// read once; from then on it doesn't depend on what happens to the folder.
#pragma once

#include <nlohmann/json_fwd.hpp>
#include <string>
#include <vector>

#include "platform/file_writer.h"

class Profiles {
 public:
  struct Player {
    int number;  // two can have one name, in folders that were put together
    std::string name;
  };

  explicit Profiles(std::string folder);

  std::string Current();             // "zt_noprofiles": none; "zt_error": the folder can't be read
  int CurrentNumber();               // 0: none
  std::vector<Player> List();        // as created
  bool CanBeKept();                  // the folder can be read and written, or made
  int Add(const std::string& name);  // his number. 0: empty or taken, whatever the case
  void SetCurrent(int number);
  void Delete(int number);  // if he is the current one, the first takes his place

  // A new player has no table yet. Of a damaged one a copy is kept.
  Found Load(int number, nlohmann::json& table);
  // False: it is only remembered, and written as soon as that can be done, or something else stands there.
  bool Save(int number, const nlohmann::json& table);
  // Another game or a backup has put a table there that this game doesn't know. It isn't written over.
  bool IsTaken(int number) { return files.IsTaken(Path(number)); }
  // Keeps a copy of the file. When that fails, it isn't written over, either.
  bool SetAside(int number) { return files.SetAside(Path(number)); }

  FileWriter files;
  bool knows_unsaved = false;  // the player has been told that nothing can be saved

 private:
  bool Look();
  const Player* Find(int number) const;
  std::string Path(int number) const;      // of the table
  std::string NamePath(int number) const;  // outlives damage to the table
  std::string CurrentPath() const { return folder_ + "/current"; }

  std::string folder_;
  bool is_read_ = false;
  std::vector<Player> players_;
  int current_ = 0;
};
