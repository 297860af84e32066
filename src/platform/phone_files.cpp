#include "platform/phone_files.h"

#include <algorithm>
#include <nlohmann/json.hpp>

using Json = nlohmann::json;

namespace {

// A value that is missing or of another kind leaves the field as it is.
template <class T>
void Take(const Json& record, const char* key, T& field) {
  const auto found = record.is_object() ? record.find(key) : record.end();
  if (found == record.end()) return;
  if constexpr (std::is_integral_v<T> && !std::is_same_v<T, bool>) {
    constexpr double most = sizeof(T) > sizeof(int) ? 1e15 : 1e9;  // there is still room to count on
    if (found->is_number_integer()) field = T(std::clamp(found->template get<double>(), -most, most));
  } else {
    const bool fits = std::is_same_v<T, bool>   ? found->is_boolean()
                      : std::is_arithmetic_v<T> ? found->is_number()
                                                : found->is_string();
    if (fits) field = found->template get<T>();
  }
}

const Json& Part(const Json& record, const char* key) {
  static const Json nothing;
  const auto found = record.is_object() ? record.find(key) : record.end();
  return found == record.end() ? nothing : *found;
}

}  // namespace

PhoneShop ReadPhoneShop(const std::string& path) {
  const Json file = ParseJson(TextOf(path));
  PhoneShop shop;
  const Json& energy = Part(file, "energy");
  Take(energy, "most", shop.energy_max);
  Take(energy, "seconds", shop.energy_time);
  Take(energy, "free_after", shop.free_time);
  for (const auto& [action, cost] : Part(file, "costs").items())
    if (cost.is_number_integer()) shop.costs[action] = cost;
  for (const Json& record : Part(file, "packs")) {
    Pack pack;
    Take(record, "name", pack.name);
    Take(record, "energy", pack.energy);
    Take(record, "price", pack.price);
    if (pack.energy > 0) shop.packs.push_back(pack);
  }
  for (const Json& name : Part(file, "offered"))
    if (name.is_string()) shop.offered.insert(name);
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
  return memory;
}

bool WritePhoneMemory(FileWriter& files, const std::string& path, const PhoneMemory& memory) {
  return files.Write(path,
                     Json{{"energy", memory.energy},
                          {"since", memory.since},
                          {"free_again", memory.free_again},
                          {"tutorial_stages", memory.tutorial_stages},
                          {"consent", memory.consent},
                          {"user", memory.user},
                          {"reminders", memory.reminders}}
                         .dump(2),
                     FileWriter::Counts::ours);
}
