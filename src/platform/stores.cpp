// Configuration, settings and profiles: what is kept as JSON.
#include <algorithm>
#include <charconv>
#include <cmath>
#include <filesystem>
#include <nlohmann/json.hpp>

#include "platform/config.h"
#include "platform/files.h"
#include "platform/profiles.h"
#include "platform/settings.h"
#include "platform/strings.h"

using Json = nlohmann::json;

void Config::Load(const std::string& path) {
  const std::string text = ReadFile(path);
  try {
    // The whole text is parsed and converted before the first Set, so a file with an error changes
    // nothing.
    for (const auto& [key, value] : Json::parse(text).get<std::map<std::string, std::string>>())
      Set(key, value);
  } catch (const Json::parse_error& error) {
    const auto line = 1 + std::count(text.begin(), text.begin() + std::min(error.byte, text.size()), '\n');
    throw BadFile(path + ":" + std::to_string(line) + ": " + error.what());
  } catch (const Json::exception&) {
    throw BadFile(path + ": expected a list of \"key\": \"value\"");
  }
}

// What doesn't begin with a number, or has one too large, leaves `otherwise` in place; "12px"
// gives 12. The check at the end is for "inf" and "nan", which from_chars accepts.
double Config::Number(const std::string& key, double otherwise) const {
  const std::string text = (*this)[key];
  double number = otherwise;
  std::from_chars(text.data(), text.data() + text.size(), number);
  return std::isfinite(number) ? number : otherwise;
}

namespace {

// "" when it can't be read.
std::string TextOf(const std::string& path) {
  try {
    return ReadFile(path);
  } catch (const BadFile&) {
    return "";
  }
}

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

Settings::Settings(std::string path) : path_(std::move(path)) {
  // The usual values come first, so that a setting which the file lacks, or gives as something
  // other than a number, still has one.
  for (const auto& [name, range] : settings_known) values_[name] = range.usual;
  // Parsed without exceptions: a missing or damaged file gives a value with no numbers in it, and
  // the usual ones stay.
  const Json saved = Json::parse(TextOf(path_), nullptr, false);
  for (const auto& [name, value] : saved.items())
    if (value.is_number()) Set(name, value.get<double>());
}

double Settings::operator[](const std::string& name) const {
  const auto found = values_.find(name);
  return found == values_.end() ? 0 : found->second;
}

void Settings::Set(const std::string& name, double value) {
  const auto known = settings_known.find(name);
  if (known != settings_known.end()) values_[name] = std::clamp(value, known->second.low, known->second.high);
}

bool Settings::Save() const { return WriteFileSafely(path_, Json(values_).dump(2)); }

constexpr char new_table[] = "{}";

Profiles::Profiles(std::string folder) : folder_(std::move(folder)) {
  std::error_code ignored;
  // A failure isn't reported here. It shows when Current finds no folder and answers "zt_error".
  std::filesystem::create_directories(folder_, ignored);
}

std::string Profiles::Path(int number) const { return folder_ + "/" + std::to_string(number) + ".json"; }

std::string Profiles::NamePath(int number) const { return folder_ + "/" + std::to_string(number) + ".name"; }

// A name lies in a file of its own, so that it outlives damage to the table. A profile whose name is
// lost goes by its number.
std::vector<Profiles::Profile> Profiles::Files() const {
  std::vector<Profile> profiles;
  std::error_code ignored;
  for (const auto& entry : std::filesystem::directory_iterator(folder_, ignored))
    if (entry.path().extension() == ".name") {
      const std::string number = entry.path().stem(), name = TextOf(entry.path());
      profiles.push_back({std::atoi(number.c_str()), name.empty() ? number : name});
    }
  std::ranges::sort(profiles, {}, &Profile::number);
  return profiles;
}

std::optional<Profiles::Profile> Profiles::CurrentProfile() const {
  const std::vector<Profile> profiles = Files();
  // A missing or unreadable note gives 0. Add counts from 1, so 0 matches none of its profiles and
  // the one with the lowest number is taken.
  const int number = std::atoi(TextOf(folder_ + "/current").c_str());
  for (const Profile& profile : profiles)
    if (profile.number == number) return profile;
  if (profiles.empty()) return {};
  return profiles.front();
}

std::string Profiles::Current() const {
  std::error_code ignored;
  // Add refuses both of these special answers as names, so they can't be mistaken for a profile it
  // made.
  if (!std::filesystem::is_directory(folder_, ignored)) return "zt_error";
  const std::optional<Profile> current = CurrentProfile();
  return current ? current->name : "zt_noprofiles";
}

std::vector<std::string> Profiles::List() const {
  std::vector<std::string> names;
  for (const Profile& profile : Files()) names.push_back(profile.name);
  return names;
}

bool Profiles::Add(const std::string& name) {
  if (name.empty() || name == "zt_error" || name == "zt_noprofiles") return false;
  const std::vector<Profile> profiles = Files();
  // Names that differ only in capitals count as the same here, while SetCurrent and Delete want
  // the exact spelling.
  for (const Profile& profile : profiles)
    if (UpperCase(profile.name) == UpperCase(name)) return false;
  // Gaps are not filled: after 1 and 3 comes 4.
  const int number = profiles.empty() ? 1 : profiles.back().number + 1;
  // The name is written last because it is what gets a profile listed. If that fails, the table
  // alone stays unseen, and the next Add can write over it.
  return WriteFileSafely(Path(number), new_table) && WriteFileSafely(NamePath(number), name);
}

bool Profiles::SetCurrent(const std::string& name) {
  for (const Profile& profile : Files()) {
    if (profile.name != name) continue;
    if (!WriteFileSafely(folder_ + "/current", std::to_string(profile.number))) return false;
    // What was known belonged to the former profile's table. Until Load has read the new one, Save
    // refuses to replace it, unless it is still an empty new table.
    table_known_ = false;
    return true;
  }
  return false;
}

bool Profiles::Delete(const std::string& name) {
  for (const Profile& profile : Files()) {
    if (profile.name != name) continue;
    // Asked before anything is removed, since Current would answer with another profile
    // afterwards.
    const bool was_current = name == Current();
    std::error_code ignored;
    // The name goes first, so that no profile is ever listed whose table is gone.
    if (!std::filesystem::remove(NamePath(profile.number), ignored)) return false;
    std::filesystem::remove(Path(profile.number), ignored);
    if (was_current) {
      table_known_ = false;
      std::filesystem::remove(folder_ + "/current", ignored);  // a new profile may get the number
    }
    return true;
  }
  return false;
}

// The result is empty both without a profile and with a table that can't be read. In either case
// `table_known_` stays false, which keeps Save from writing over a table that might still be
// rescued.
std::optional<Json> Profiles::Load() {
  table_known_ = false;
  const std::optional<Profile> current = CurrentProfile();
  if (!current) return {};
  Json table = Json::parse(TextOf(Path(current->number)), nullptr, false);
  if (!table.is_object()) return {};
  table_known_ = true;
  return table;
}

bool Profiles::Save(const Json& table) {
  const std::optional<Profile> current = CurrentProfile();
  if (!current) return false;
  const std::string path = Path(current->number);
  table_known_ = table_known_ || TextOf(path) == new_table;  // there is nothing to lose yet
  // Letters that are no UTF-8 are no reason to lose the rest.
  return table_known_ && WriteFileSafely(path, table.dump(1, ' ', false, Json::error_handler_t::replace));
}

// Moves a damaged table out of the way so that Save may write again. For profile 2 it goes to
// "2.json.damaged", with a "+" added for each one kept before, so that none is overwritten.
bool Profiles::SetAside() {
  const std::optional<Profile> current = CurrentProfile();
  if (!current) return false;
  const std::string path = Path(current->number);
  std::string kept = path + ".damaged";
  while (FileExists(kept)) kept += "+";
  std::error_code failed;
  std::filesystem::rename(path, kept, failed);
  // If the move failed because there is no table at all, nothing can be lost and saving is allowed
  // as well.
  table_known_ = !failed || !FileExists(path);
  return table_known_;
}
