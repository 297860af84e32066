#include "platform/profiles.h"

#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <limits>
#include <nlohmann/json.hpp>
#include <set>

#include "platform/strings.h"

using Json = nlohmann::json;

Profiles::Profiles(std::string folder) : folder_(std::move(folder)) {}

std::string Profiles::Path(int number) const { return folder_ + "/" + std::to_string(number) + ".json"; }

std::string Profiles::NamePath(int number) const { return folder_ + "/" + std::to_string(number) + ".name"; }

// Until the folder could be read.
bool Profiles::Look() {
  if (is_read_) return true;
  std::error_code fault;
  std::set<int> numbers;
  for (std::filesystem::directory_iterator entry(folder_, fault), end; !fault && entry != end;
       entry.increment(fault)) {
    const std::string kind = entry->path().extension(), stem = entry->path().stem();
    const int number = std::atoi(stem.c_str());
    const bool is_ours = (kind == ".name" || kind == ".json") && number > 0 && std::to_string(number) == stem;
    if (is_ours && FileExists(entry->path())) numbers.insert(number);
  }
  if (fault && fault != std::errc::no_such_file_or_directory) return false;
  // A profile whose name is lost goes by its number.
  for (const int number : numbers) {
    std::string name;
    files.Read(NamePath(number), name);
    players_.push_back({number, name.empty() ? std::to_string(number) : name});
  }
  std::string current;
  files.Read(CurrentPath(), current);
  current_ = std::atoi(current.c_str());
  return is_read_ = true;
}

const Profiles::Player* Profiles::Find(int number) const {
  const auto player = std::ranges::find(players_, number, &Player::number);
  return player == players_.end() ? nullptr : &*player;
}

int Profiles::CurrentNumber() {
  if (!Look() || players_.empty()) return 0;
  return Find(current_) ? current_ : players_.front().number;
}

std::string Profiles::Current() {
  if (!Look()) return "zt_error";
  const Player* current = Find(CurrentNumber());
  return current ? current->name : "zt_noprofiles";
}

std::vector<Profiles::Player> Profiles::List() {
  Look();
  return players_;
}

bool Profiles::CanBeKept() {
  std::error_code ignored;  // then it isn't there, either
  std::filesystem::create_directories(folder_, ignored);
  return Look() && access(folder_.c_str(), R_OK | W_OK | X_OK) == 0;
}

int Profiles::Add(const std::string& name) {
  if (!Look() || name.empty() || name == "zt_error" || name == "zt_noprofiles") return 0;
  for (const Player& player : players_)
    if (UpperCase(player.name) == UpperCase(name)) return 0;
  constexpr int most = std::numeric_limits<int>::max();
  int number = players_.empty() ? 0 : players_.back().number;
  const auto is_taken = [this](int taken) {
    std::error_code ignored;
    return Find(taken) || std::filesystem::exists(Path(taken), ignored) ||
           std::filesystem::exists(NamePath(taken), ignored);
  };
  do number = number % most + 1;
  while (is_taken(number));
  players_.push_back({number, name});
  files.Write(NamePath(number), name);
  return number;
}

void Profiles::SetCurrent(int number) {
  current_ = number;
  files.WriteOver(CurrentPath(), std::to_string(number));
}

void Profiles::Delete(int number) {
  const Player* player = Find(number);
  if (!player) return;
  std::string name;
  files.Read(NamePath(number), name);
  if (name.empty() || name == player->name) {  // else a backup has put somebody else there
    files.Remove(NamePath(number));
    files.Remove(Path(number));
  }
  const bool was_current = number == CurrentNumber();
  players_.erase(players_.begin() + (player - players_.data()));
  if (was_current) SetCurrent(CurrentNumber());
}

Found Profiles::Load(int number, Json& table) { return files.Read(Path(number), table); }

bool Profiles::Save(int number, const Json& table) {
  const Player* player = Find(number);
  if (!player) return false;
  // The folder may have been deleted, or a backup put in its place.
  if (player->name != std::to_string(number)) files.Write(NamePath(number), player->name);
  if (number == CurrentNumber()) files.WriteOver(CurrentPath(), std::to_string(number));
  // Letters that are no UTF-8 are no reason to lose the rest.
  return files.Write(Path(number), table.dump(1, ' ', false, Json::error_handler_t::replace));
}
