/*
 * Keeps a list of players in step with a folder, where player N has his name in N.name and his
 * table in N.json. Look reads the folder once, or again until that succeeds, and the methods that
 * add players or tell the current one go through it, so an unreadable folder isn't taken for an
 * empty one. Find, Delete and Save begin with the list as it stands and find nobody before Look
 * has filled it. The number identifies a player, and 0 means none.
 */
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

Profiles::Profiles(FileWriter& files, std::string folder) : files_(files), folder_(std::move(folder)) {}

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
    // Writing the number out again refuses stems such as "007" or "3a", which atoi reads as 7 and
    // 3. As numbers is a set, 7.name and 7.json make one player.
    const bool is_ours = (kind == ".name" || kind == ".json") && number > 0 && std::to_string(number) == stem;
    if (is_ours && FileExists(entry->path())) numbers.insert(number);
  }
  // A missing folder is one without profiles. After another fault the old list stays, and the next
  // call tries again.
  if (fault && (fault != std::errc::no_such_file_or_directory || !IsGone(folder_))) return false;
  players_.clear();
  // A profile whose name is lost goes by its number.
  for (const int number : numbers) {
    std::string name;
    files_.Read(NamePath(number), name);
    players_.push_back({number, name.empty() ? std::to_string(number) : name});
  }
  std::string current;
  files_.Read(CurrentPath(), current);
  // Look can run after SetCurrent, and then the choice made in this game outranks the file.
  if (!current_) current_ = std::atoi(current.c_str());
  return is_read_ = true;
}

// The pointer leads into players_: it is good until a player is added or erased or the folder is
// read again.
const Profiles::Player* Profiles::Find(int number) const {
  const auto player = std::ranges::find(players_, number, &Player::number);
  return player == players_.end() ? nullptr : &*player;
}

bool Profiles::HasName(const std::string& name) const {
  return std::ranges::any_of(players_,
                             [&](const Player& player) { return UpperCase(player.name) == UpperCase(name); });
}

int Profiles::CurrentNumber() {
  if (!Look() || players_.empty()) return 0;
  // If the chosen player is gone the first one stands in, but current_ stays as it is.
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
  if (!Look() || name.empty() || name == "zt_error" || name == "zt_noprofiles" || HasName(name)) return 0;
  constexpr int most = std::numeric_limits<int>::max();
  int number = players_.empty() ? 0 : players_.back().number;
  // The disk is asked too, since a file may have come there after the folder was read, and a new
  // player would overwrite it.
  const auto is_taken = [this](int taken) {
    std::error_code ignored;
    return Find(taken) || std::filesystem::exists(Path(taken), ignored) ||
           std::filesystem::exists(NamePath(taken), ignored);
  };
  // The search begins behind the last player: after 1, 2 and 5 comes 6. The remainder turns the
  // greatest int into 1 instead of letting it overflow.
  do number = number % most + 1;
  while (is_taken(number));
  players_.push_back({number, name});
  files_.Write(NamePath(number), name, FileWriter::Counts::both);
  return number;
}

Profiles::Player Profiles::AddAnother(const std::string& name) {
  // Add gives 0 as long as the folder can't be read, so without this the loop below would not end.
  if (!Look()) return {};
  const size_t end = name.find_last_not_of("0123456789");
  // With an "Ann" in the list, "Ann 2" is cut to "Ann", and the loop tries "Ann 2", then "Ann 3",
  // rather than "Ann 2 2". Without an "Ann" the name is tried as it is.
  const bool is_another =
      end != name.npos && end + 1 < name.size() && name[end] == ' ' && HasName(name.substr(0, end));
  const std::string first = is_another ? name.substr(0, end) : name;
  int number = Add(first);
  for (int i = 2; !number; ++i) number = Add(first + " " + std::to_string(i));
  return *Find(number);
}

void Profiles::SetCurrent(int number) {
  current_ = number;
  files_.Write(CurrentPath(), std::to_string(number), FileWriter::Counts::ours);
}

void Profiles::Delete(int number) {
  const Player* player = Find(number);
  if (!player) return;
  std::string name;
  files_.Read(NamePath(number), name);
  if (name.empty() || name == player->name) {  // else a backup has put somebody else there
    files_.Remove(NamePath(number));
    files_.Remove(Path(number));
  }
  // This is asked before the player is erased, as CurrentNumber names somebody else afterwards:
  // the first who is left, or 0.
  const bool was_current = number == CurrentNumber();
  players_.erase(players_.begin() + (player - players_.data()));
  if (was_current) SetCurrent(CurrentNumber());
}

Found Profiles::Load(int number, Json& table) {
  const auto player = std::ranges::find(players_, number, &Player::number);
  std::string name;
  files_.Read(NamePath(number), name);
  // The name file may have changed since the folder was read, so the list follows it. An empty
  // name leaves the known one.
  if (player != players_.end() && !name.empty()) player->name = name;
  return files_.Read(Path(number), table);
}

bool Profiles::LookAgain(int number) {
  std::string text;
  if (!files_.ReadTheirs(Path(number), text) || !ParseJson(text).is_object()) return false;
  files_.Wait();  // until it has all that this game knows
  // While the files work, the next Look reads the folder anew. Otherwise the list in memory is
  // kept.
  is_read_ = !files_.Works();
  return true;
}

bool Profiles::Save(int number, const Json& table, bool has_news) {
  const Player* player = Find(number);
  if (!player) return false;
  using Counts = FileWriter::Counts;
  const Counts counts = has_news ? Counts::both : Counts::theirs;
  // The folder may have been deleted, or a backup put in its place.
  if (player->name != std::to_string(number)) files_.Write(NamePath(number), player->name, counts);
  if (number == CurrentNumber())
    files_.Write(CurrentPath(), std::to_string(number), has_news ? Counts::ours : Counts::theirs);
  // Letters that are no UTF-8 are no reason to lose the rest.
  return files_.Write(Path(number), table.dump(1, ' ', false, Json::error_handler_t::replace), counts);
}

std::map<int, Profiles::Player> Profiles::KeepBoth() {
  std::map<int, Player> moved;
  if (!Look()) return moved;  // what is taken back needs a place to go
  for (const auto& [path, text] : files_.TakeBack()) {
    const auto player =
        std::ranges::find(players_, path, [this](const Player& each) { return Path(each.number); });
    if (player == players_.end()) continue;  // a name, and he has got another
    // The number is copied because AddAnother appends to players_, which can leave the iterator
    // dangling.
    const int old = player->number;
    moved[old] = AddAnother(player->name);
    files_.Write(Path(moved[old].number), text, FileWriter::Counts::both);
  }
  return moved;
}
