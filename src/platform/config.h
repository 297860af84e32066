// Configuration values, read as text by key; an absent one is "".
#pragma once

#include <functional>
#include <map>
#include <string>

class Config {
 public:
  // Answers what is wrong with a value, or "".
  using Check = std::function<std::string(const std::string& key, const std::string& value)>;

  void Load(const std::string& path, const Check& check = {});  // throws BadFile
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
