// Configuration values, read as text by key; an absent one is "".
#pragma once

#include <map>
#include <string>

class Config {
 public:
  void Load(const std::string& path);  // throws BadFile
  void Set(const std::string& key, const std::string& value) { values_[key] = value; }

  std::string operator[](const std::string& key) const {
    const auto found = values_.find(key);
    return found == values_.end() ? "" : found->second;
  }
  bool Flag(const std::string& key) const { return (*this)[key] == "true"; }
  double Number(const std::string& key, double otherwise) const;  // "true" is 1

 private:
  std::map<std::string, std::string> values_;
};

// What the game is configured with, and where the player's own pictures and music lie. Throws BadFile.
Config GameConfig();
