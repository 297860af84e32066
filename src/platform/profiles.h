// The players' profiles: one file each, so that a damaged one costs no other. Who there is, and who plays, is
// read once; from then on it doesn't depend on what happens to the folder, unless that is asked for.
#pragma once

#include <map>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <vector>

#include "platform/file_writer.h"

class Profiles {
 public:
  struct Player {
    int number = 0;  // two can have one name, in folders that were put together
    std::string name;
  };

  Profiles(FileWriter& files, std::string folder);

  std::string Current();                       // "zt_noprofiles": none; "zt_error": the folder can't be read
  int CurrentNumber();                         // 0: none
  std::vector<Player> List();                  // as created
  bool CanBeKept();                            // the folder can be read and written, or made
  int Add(const std::string& name);            // his number. 0: the name is empty or taken, whatever the case
  Player AddAnother(const std::string& name);  // "Ann 2" beside "Ann". Number 0: the folder can't be read
  void SetCurrent(int number);
  void Delete(int number);  // if he is the current one, the first takes his place

  // A new player has no table yet. Of a damaged table a copy is kept. If a backup has put somebody else's
  // there, it comes with his name.
  Found Load(int number, nlohmann::json& table);
  // Another game or a backup may have put another table there. Then everything is read anew.
  bool LookAgain(int number);
  // False: the table is only remembered, and written as soon as that can be done. Where another table stands,
  // or he was deleted, that counts, unless there is something new in this one.
  bool Save(int number, const nlohmann::json& table, bool has_news = true);
  // What couldn't be saved since another table stands there becomes a new player's: his old number -> him.
  std::map<int, Player> KeepBoth();
  // Keeps a copy of a player's file. When that fails, it isn't written over, either.
  bool SetAside(int number) { return files_.SetAside(Path(number)); }

  bool knows_unsaved = false;  // the player has been told that nothing can be saved

 private:
  bool Look();
  const Player* Find(int number) const;
  bool HasName(const std::string& name) const;
  std::string Path(int number) const;      // of the table
  std::string NamePath(int number) const;  // outlives damage to the table
  std::string CurrentPath() const { return folder_ + "/current"; }

  FileWriter& files_;
  std::string folder_;
  bool is_read_ = false;
  std::vector<Player> players_;
  int current_ = 0;
};
