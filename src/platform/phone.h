// The phone's services. Without a phone every call is answered so that the game goes on.
#pragma once

#include <string>

#include "platform/log.h"
#include "platform/messages.h"

class Phone {
 public:
  explicit Phone(Log log) : log_(std::move(log)) {}

  void PortWindow(const std::string& kind, const std::string& what) { log_("phone: " + kind + " " + what); }
  void Analytics(const std::string& id, const Record& fields);
  // True: the action may go on, and its energy is spent unless it was only asked for.
  bool CheckEnergy(const std::string& kind, const std::string& action, const std::string& place,
                   bool only_ask);
  bool has_energy = true;  // without a phone's account there is always enough
  // Whether the large files, which some phones load apart, are there: "ready", "download", "error".
  std::string expansion_file = "ready";

 private:
  Log log_;
};
