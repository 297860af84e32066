#include "platform/profiles.h"

#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <nlohmann/json.hpp>
#include <set>

#include "platform/file_writer.h"
#include "platform/files.h"
#include "platform/strings.h"

using Json = nlohmann::json;

constexpr char new_table[] = "{}";

Profiles::Profiles(std::string folder) : folder_(std::move(folder)), writer_(std::make_unique<FileWriter>()) {
  std::error_code ignored;
  std::filesystem::create_directories(folder_, ignored);
}

Profiles::~Profiles() = default;

std::string Profiles::Path(int number) const { return folder_ + "/" + std::to_string(number) + ".json"; }

std::string Profiles::NamePath(int number) const { return folder_ + "/" + std::to_string(number) + ".name"; }

// A name lies in a file of its own, so that it outlives damage to the table. A profile whose name is
// lost goes by its number. None when the folder can't be read.
std::optional<std::vector<Profiles::Profile>> Profiles::Files() const {
  std::error_code fault;
  std::set<int> numbers;
  for (std::filesystem::directory_iterator entry(folder_, fault), end; !fault && entry != end;
       entry.increment(fault)) {
    const std::string kind = entry->path().extension(), stem = entry->path().stem();
    const int number = std::atoi(stem.c_str());
    const bool is_ours = (kind == ".name" || kind == ".json") && number > 0 && std::to_string(number) == stem;
    if (is_ours && FileExists(entry->path())) numbers.insert(number);
  }
  if (fault) return {};
  std::vector<Profile> profiles;
  for (const int number : numbers) {
    const std::string name = TextOf(NamePath(number));
    profiles.push_back({number, name.empty() ? std::to_string(number) : name});
  }
  return profiles;
}

std::optional<Profiles::Profile> Profiles::Find(const std::string& name) const {
  for (const Profile& profile : Files().value_or(std::vector<Profile>()))
    if (profile.name == name) return profile;
  return {};
}

std::optional<Profiles::Profile> Profiles::CurrentProfile() const {
  const auto profiles = Files();
  if (!profiles || profiles->empty()) return {};
  const int number = std::atoi(TextOf(folder_ + "/current").c_str());
  for (const Profile& profile : *profiles)
    if (profile.number == number) return profile;
  return profiles->front();
}

std::string Profiles::Current() const {
  if (!Files()) return "zt_error";
  const std::optional<Profile> current = CurrentProfile();
  return current ? current->name : "zt_noprofiles";
}

std::vector<std::string> Profiles::List() const {
  std::vector<std::string> names;
  for (const Profile& profile : Files().value_or(std::vector<Profile>())) names.push_back(profile.name);
  return names;
}

bool Profiles::CanBeKept() const { return Files() && access(folder_.c_str(), R_OK | W_OK | X_OK) == 0; }

bool Profiles::Add(const std::string& name) {
  const auto profiles = Files();
  if (!profiles || name.empty() || name == "zt_error" || name == "zt_noprofiles") return false;
  for (const Profile& profile : *profiles)
    if (UpperCase(profile.name) == UpperCase(name)) return false;
  const int number = profiles->empty() ? 1 : profiles->back().number + 1;
  if (WriteFileSafely(Path(number), new_table) && WriteFileSafely(NamePath(number), name)) return true;
  std::error_code ignored;
  std::filesystem::remove(Path(number), ignored);  // else it would stand there without a name
  return false;
}

bool Profiles::SetCurrent(const std::string& name) {
  const std::optional<Profile> profile = Find(name);
  if (!profile || !WriteFileSafely(folder_ + "/current", std::to_string(profile->number))) return false;
  table_known_ = false;
  return true;
}

bool Profiles::Delete(const std::string& name) {
  const std::optional<Profile> profile = Find(name);
  if (!profile) return false;
  const bool was_current = name == Current();
  writer_->Forget(Path(profile->number));
  std::error_code fault;
  std::filesystem::remove(Path(profile->number), fault);
  if (!fault) std::filesystem::remove(NamePath(profile->number), fault);
  if (fault) return false;
  if (was_current) {
    table_known_ = false;
    std::filesystem::remove(folder_ + "/current", fault);  // a new profile may get the number
  }
  return true;
}

std::optional<Json> Profiles::Load() {
  table_known_ = false;
  const std::optional<Profile> current = CurrentProfile();
  if (!current) return {};
  Json table = ParseJson(writer_->Text(Path(current->number)));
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
  return table_known_ && writer_->Write(path, table.dump(1, ' ', false, Json::error_handler_t::replace));
}

void Profiles::SaveBesideGame(bool beside) { writer_->WriteBeside(beside); }

bool Profiles::TakeFault() { return writer_->TakeFault(); }

bool Profiles::SetAside() {
  const std::optional<Profile> current = CurrentProfile();
  if (!current) return false;
  writer_->Wait();
  const std::string path = Path(current->number);
  std::string kept = path + ".damaged";
  while (FileExists(kept)) kept += "+";
  std::error_code failed;
  std::filesystem::create_hard_link(path, kept, failed);  // needs no room on the disk
  if (failed) std::filesystem::copy_file(path, kept, failed);
  table_known_ = !failed || !FileExists(path);
  return table_known_;
}
