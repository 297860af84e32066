/*
 * Fills the configuration from a JSON file of texts and reads single values as numbers.
 */
#include "platform/config.h"

#include <charconv>
#include <cmath>
#include <nlohmann/json.hpp>

#include "platform/files.h"

using Json = nlohmann::json;

void Config::Load(const std::string& path, const Check& check) {
  const Json file = ReadJson(path, [&](const std::string& key, const Json& value) {
    // The type is tested first, because `check` takes text. Without a `check` any text will do.
    return !value.is_string() ? key + " wants its value in quotes" : check ? check(key, value) : "";
  });
  try {
    // The whole table is converted before the first Set, so a file of another shape changes
    // nothing.
    for (const auto& [key, value] : file.get<std::map<std::string, std::string>>()) Set(key, value);
  } catch (const Json::exception&) {
    throw BadFile(path + ": expected a list of \"key\": \"value\"");
  }
}

double Config::Number(const std::string& key, double otherwise) const {
  const std::string text = (*this)[key];
  if (text == "true" || text == "false") return text == "true";
  double number = otherwise;
  // On failure from_chars leaves `number` alone, so "" and "abc" give `otherwise`. "12px" gives
  // 12, and "inf" is turned away below.
  std::from_chars(text.data(), text.data() + text.size(), number);
  return std::isfinite(number) ? number : otherwise;
}
