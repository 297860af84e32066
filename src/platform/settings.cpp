/*
 * Keeps the application's numeric settings by name and in a JSON file. The constructor starts from
 * the usual values and lays the file's numbers over them through Set, which drops unknown names
 * and pulls values into their range. `values_` is what holds now, `saved_` what was last loaded or
 * passed on for writing. Their difference decides whether SaveChanges writes at all and how Save
 * marks what it writes.
 */
#include "platform/settings.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <utility>

using Json = nlohmann::json;

namespace {

struct Range {
  double low, high, usual;
};

const std::map<std::string, Range> settings_known = {{"sfx", {0, 1, 0.7}},
                                                     {"env", {0, 1, 0.7}},
                                                     {"soundtrack", {0, 1, 0.7}},
                                                     {"voice", {0, 1, 0.7}},
                                                     {"gamma", {0.5, 1.5, 1}},
                                                     {"full_screen", {0, 1, 0}},
                                                     {"wide_screen", {0, 1, 1}},
                                                     {"system_cursor", {0, 1, 0}},
                                                     {"performance_mode", {0, 1, 0}},
                                                     {"notification_prompt", {0, 1, 0}}};

}  // namespace

Settings::Settings(FileWriter& files, std::string path) : files_(files), path_(std::move(path)) {
  Reset();
  Json saved;
  is_first_start_ = files_.Read(path_, saved) == Found::none;
  for (const auto& [name, value] : saved.items())
    if (value.is_number()) Set(name, value.get<double>());
  // Taken after Set has clamped the values, so that loading alone doesn't count as a change.
  saved_ = values_;
}

double Settings::operator[](const std::string& name) const { return values_.at(name); }

void Settings::Set(const std::string& name, double value) {
  const auto known = settings_known.find(name);
  if (known != settings_known.end()) values_[name] = std::clamp(value, known->second.low, known->second.high);
}

void Settings::Reset() {
  for (const auto& [name, range] : settings_known) values_[name] = range.usual;
}

void Settings::SaveChanges() {
  if (saved_ != values_) Save();
}

bool Settings::Save() {
  using Counts = FileWriter::Counts;
  // The exchange gives back the former `saved_`, so this compares the last state with the one that
  // is written now.
  const bool has_news = std::exchange(saved_, values_) != values_;
  return files_.Write(path_, Json(values_).dump(2), has_news ? Counts::ours : Counts::theirs);
}
