/*
 * Turns the shop's JSON file into a PhoneShop, and keeps a PhoneMemory in a file of its own. The
 * two are read with opposite strictness. ReadPhoneShop goes through a ShopFile, which notes each
 * place that is asked for: a needed value that is missing, one of a wrong kind or one left over
 * ends in BadFile, so CheckRest has to come last. ReadPhoneMemory begins with the defaults and
 * takes over whatever fits, field by field. WritePhoneMemory writes the same keys back.
 */
#include "platform/phone_files.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "platform/files.h"

using Json = nlohmann::json;

namespace {

// Until the shop has told its own.
const std::vector<Pack> usual_packs = {{"free", 3},
                                       {"free_tutorial", 300},
                                       {"lot_1", 49, "2.99$"},
                                       {"lot_2", 84, "4.99$"},
                                       {"lot_3", 175, "9.99$"},
                                       {"lot_4", 273, "14.99$"},
                                       {"lot_5", 350, "19.99$"}};

// A value is named by its place, such as "/costs/hint". One that nobody asks for is misspelt.
class ShopFile {
 public:
  // Flattening leaves one object whose keys are the places: {"costs": {"hint": 5}} becomes
  // "/costs/hint" with 5, and the first pack's name is at "/packs/0/name".
  explicit ShopFile(const std::string& path) : path_(path), values_(ReadJson(path).flatten()) {}

  bool Has(const std::string& place) const { return values_.contains(place); }

  int Number(const std::string& place, int least) {
    constexpr int most = 1'000'000;
    // A missing value arrives as null and fails like one of a wrong kind, so what may be left out
    // has to be checked with Has first.
    const Json value = Ask(place);
    if (!value.is_number_integer() || value < least || value > most)
      Fail(place, "expected a whole number from " + std::to_string(least) + " to " + std::to_string(most));
    return value;
  }

  std::string Text(const std::string& place) {
    const Json value = Ask(place);
    if (!value.is_string()) Fail(place, "expected a text");
    return value;
  }

  void CheckRest() const {
    // An empty list or object is flattened to null, so "offered": [] is accepted although nobody
    // asks for it.
    for (const auto& [place, value] : values_.items())
      if (!value.is_null() && !asked_.contains(place)) Fail(place, "nothing is called so");
  }

  [[noreturn]] void Fail(const std::string& place, const std::string& fault) const {
    throw BadFile(path_ + ": " + place + ": " + fault);
  }

 private:
  Json Ask(const std::string& place) {
    asked_.insert(place);
    // Has comes first because [] would add a missing place to values_.
    return Has(place) ? values_[place] : Json();
  }

  const std::string path_;
  Json values_;
  std::set<std::string> asked_;
};

// A value that is missing or of another kind leaves the field as it is.
template <class T>
void Take(const Json& record, const char* key, T& field) {
  const auto found = record.is_object() ? record.find(key) : record.end();
  if (found == record.end()) return;
  if constexpr (std::is_integral_v<T> && !std::is_same_v<T, bool>) {
    constexpr double most = sizeof(T) > sizeof(int) ? 1e15 : 1e9;  // there is still room to count on
    // A double holds whole numbers up to 1e15 exactly. An energy of 5000000000 becomes 1000000000,
    // while 2.5 is no integer and changes nothing.
    if (found->is_number_integer()) field = T(std::clamp(found->template get<double>(), -most, most));
  } else if (std::is_same_v<T, bool> ? found->is_boolean() : found->is_string()) {
    field = found->template get<T>();
  }
}

}  // namespace

PhoneShop ReadPhoneShop(const std::string& path) {
  ShopFile file(path);
  PhoneShop shop{.energy_max = file.Number("/energy/most", 1),
                 .energy_time = file.Number("/energy/seconds", 1),
                 .free_time = file.Number("/energy/free_after", 0),
                 .packs = usual_packs};
  for (const std::string action : {"openho", "hint", "skip"})
    shop.costs[action] = file.Number("/costs/" + action, 0);
  // The first pack without a name ends the loop. Whatever else it holds, and the packs behind it,
  // are then refused by CheckRest.
  for (int i = 0; file.Has("/packs/" + std::to_string(i) + "/name"); ++i) {
    const std::string place = "/packs/" + std::to_string(i), name = file.Text(place + "/name");
    auto pack = std::ranges::find(shop.packs, name, &Pack::name);
    const bool is_usual = pack != shop.packs.end();
    // A known name changes the usual pack where it stands: "lot_1" with only a new price keeps its
    // 49. A new name goes to the end and has to tell its energy.
    if (!is_usual) pack = shop.packs.insert(pack, {name});
    if (!is_usual || file.Has(place + "/energy")) pack->energy = file.Number(place + "/energy", 1);
    if (file.Has(place + "/price")) pack->price = file.Text(place + "/price");
  }
  for (int i = 0; file.Has("/offered/" + std::to_string(i)); ++i) {
    const std::string place = "/offered/" + std::to_string(i), name = file.Text(place);
    // The packs have to be complete by now, since the file may offer one that it has added itself.
    if (std::ranges::find(shop.packs, name, &Pack::name) == shop.packs.end())
      file.Fail(place, "there is no pack " + name);
    shop.offered.insert(name);
  }
  file.CheckRest();
  return shop;
}

PhoneMemory ReadPhoneMemory(FileWriter& files, const std::string& path) {
  Json file;
  files.Read(path, file);
  PhoneMemory memory;
  Take(file, "energy", memory.energy);
  Take(file, "since", memory.since);
  Take(file, "free_again", memory.free_again);
  Take(file, "tutorial_stages", memory.tutorial_stages);
  Take(file, "consent", memory.consent);
  Take(file, "user", memory.user);
  Take(file, "reminders", memory.reminders);
  // For anything but an object contains is false, so a file of another shape leaves the defaults.
  if (file.contains("ordered"))
    for (const Json& pack : file["ordered"])
      if (pack.is_string()) memory.ordered.insert(pack);
  return memory;
}

bool WritePhoneMemory(FileWriter& files, const std::string& path, const PhoneMemory& memory) {
  // Without "replace", dump would throw on a text that is no valid UTF-8, and nothing would be
  // written.
  return files.Write(path,
                     Json{{"energy", memory.energy},
                          {"since", memory.since},
                          {"free_again", memory.free_again},
                          {"ordered", memory.ordered},
                          {"tutorial_stages", memory.tutorial_stages},
                          {"consent", memory.consent},
                          {"user", memory.user},
                          {"reminders", memory.reminders}}
                         .dump(2, ' ', false, Json::error_handler_t::replace),
                     FileWriter::Counts::ours);
}
