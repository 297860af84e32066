#include "platform/phone.h"

void Phone::Analytics(const std::string& id, const Record& fields) {
  std::string line = "phone: " + id;
  for (const auto& [name, value] : fields) line += " " + name + "=" + value.Text();
  log_(line);
}

bool Phone::CheckEnergy(const std::string& kind, const std::string& action, const std::string& place,
                        bool only_ask) {
  log_("phone: energy for " + kind + " " + action + " " + place + (only_ask ? " (asked only)" : ""));
  return has_energy;
}
