#include "platform/config.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <nlohmann/json.hpp>

#include "platform/files.h"

using Json = nlohmann::json;

void Config::Load(const std::string& path) {
  const std::string text = ReadFile(path);
  try {
    for (const auto& [key, value] : Json::parse(text).get<std::map<std::string, std::string>>())
      Set(key, value);
  } catch (const Json::parse_error& error) {
    const auto line = 1 + std::count(text.begin(), text.begin() + std::min(error.byte, text.size()), '\n');
    throw BadFile(path + ":" + std::to_string(line) + ": " + error.what());
  } catch (const Json::exception&) {
    throw BadFile(path + ": expected a list of \"key\": \"value\"");
  }
}

double Config::Number(const std::string& key, double otherwise) const {
  const std::string text = (*this)[key];
  if (text == "true" || text == "false") return text == "true";
  double number = otherwise;
  std::from_chars(text.data(), text.data() + text.size(), number);
  return std::isfinite(number) ? number : otherwise;
}

Config GameConfig() {
  Config config;
  config.Set("pictures", FolderFor("Pictures"));
  config.Set("music", FolderFor("Music"));
  config.Load("assets/config.json");
  return config;
}
