#include "platform/phone.h"

#include <algorithm>
#include <cstdio>

namespace {

constexpr double late = 3;       // seconds
constexpr double patience = 15;  // then the phone gives up by itself
constexpr int all_stages = 2;    // of the lessons on energy

bool IsFree(const std::string& pack) { return pack.starts_with("free"); }

}  // namespace

Phone::Phone(const Config& config, Messages& messages, Log log, const std::string& home)
    : config_(config),
      messages_(messages),
      log_(std::move(log)),
      file_(home + "/phone.json"),
      memory_(ReadPhoneMemory(file_)) {}

void Phone::PortWindow(const std::string& kind, const std::string& what, const std::string& argument) {
  log_("phone: " + kind + " " + what + " " + argument);
  messages_.Send("Command_Port_Window", {{"kind", kind}, {"what", what}, {"argument", argument}});
}

void Phone::Analytics(const std::string& id, const Record& fields) {
  std::string line = "phone: " + id;
  for (const auto& [name, value] : fields) line += " " + name + "=" + value.Text();
  log_(line);
}

// --- How it answers

void Phone::Reply(const std::string& service, const Answer& well, const Answer& badly) {
  const std::string how = config_["phone." + service];
  if (how == "late")
    late_.push_back({late, well});
  else if (how == "never")
    late_.push_back({patience, badly});
  else
    how == "error" ? badly() : well();
}

void Phone::Step(double seconds) {
  for (LateAnswer& answer : late_) answer.seconds -= seconds;
  const auto due =
      std::ranges::stable_partition(late_, [](const LateAnswer& each) { return each.seconds > 0; });
  const std::vector<LateAnswer> now(due.begin(), due.end());
  late_.erase(due.begin(), due.end());
  for (const LateAnswer& answer : now) answer.give();
}

// --- What it remembers

const PhoneShop& Phone::Shop() {
  if (!shop_) {
    const std::string file = config_["phone.file"];
    shop_ = ReadPhoneShop(file.empty() ? "assets/phone.json" : file);
  }
  return *shop_;
}

void Phone::Remember() {
  if (!WritePhoneMemory(file_, memory_)) log_("phone: " + file_ + " can't be written");
}

void Phone::SetConsent(bool given) {
  memory_.consent = given;
  Remember();
}

void Phone::SetTutorialStages(int stages) {
  memory_.tutorial_stages = stages;
  Remember();
}

void Phone::DeletePersonalData() {
  memory_ = {};
  reminders_.clear();
  std::remove(file_.c_str());
}

// --- Energy

void Phone::Refill() {
  const std::time_t now = clock();
  const int most = GetEnergyMax();
  if (memory_.energy < 0) {  // a new phone
    memory_.energy = int(config_.Number("phone.energy", most));
    memory_.since = now;
  }
  const std::time_t latest = now + std::time_t(Shop().free_time);
  if (memory_.since > now || memory_.free_again > latest) {  // noted by a clock that was ahead
    memory_.since = std::min(memory_.since, now);
    memory_.free_again = std::min(memory_.free_again, latest);
    Remember();  // else the wait would begin anew at each start
  }
  if (memory_.energy >= most) memory_.since = now;
  const double time = std::max(1.0, GetEnergyTime());
  const int grown = int(std::min(double(most - memory_.energy), double(now - memory_.since) / time));
  if (grown <= 0) return;
  memory_.energy += grown;
  memory_.since += std::time_t(grown * time);
}

int Phone::GetEnergy() {
  Refill();
  return memory_.energy;
}

double Phone::GetTimeToEnergy() {
  if (GetEnergy() >= GetEnergyMax()) return 0;
  return std::max(0.0, GetEnergyTime() - double(clock() - memory_.since));
}

double Phone::GetTimeToFreeEnergy() {
  Refill();
  return std::max(0.0, double(memory_.free_again - clock()));
}

void Phone::AddEnergy(int energy) {
  Refill();
  memory_.energy += energy;
  Remember();
  messages_.Send("Event_EnergyUpdate");
}

bool Phone::CheckEnergy(const std::string& kind, const std::string& action, const std::string& place,
                        bool only_ask) {
  log_("phone: energy for " + kind + " " + action + " " + place + (only_ask ? " (asked only)" : ""));
  const int price = PriceOf(kind);
  if (GetEnergy() < price) return false;
  if (!only_ask && price > 0) AddEnergy(-price);
  return true;
}

int Phone::PriceOf(const std::string& kind) {
  const auto cost = Shop().costs.find(kind);
  return cost == Shop().costs.end() ? 0 : cost->second;
}

// --- The shop

void Phone::Buy(const std::string& name) {
  if (!ordered_.insert(name).second) return;  // nobody pays twice for having pressed twice
  const auto answer = [this, name](bool is_bought) {
    ordered_.erase(name);
    messages_.Send("Event_Shop_Answer", {{"pack", name}, {"bought", is_bought}});
  };
  const auto deliver = [this, name, answer] {
    const std::vector<Pack>& packs = Shop().packs;
    const auto pack = std::ranges::find(packs, name, &Pack::name);
    const bool is_present = name == "free_tutorial";
    const bool is_gone =
        is_present ? memory_.tutorial_stages >= all_stages : IsFree(name) && GetTimeToFreeEnergy() > 0;
    if (pack == packs.end() || is_gone) return answer(false);
    if (is_present) memory_.tutorial_stages = all_stages;  // it ends the lessons, once it has come
    if (IsFree(name)) memory_.free_again = clock() + std::time_t(Shop().free_time);
    AddEnergy(pack->energy);
    answer(true);
  };
  Reply("shop", deliver, [answer] { answer(false); });
}

void Phone::Reconnect() {
  const auto connect = [this] {
    is_connected_ = true;
    messages_.Send("Event_Application_InternetConnectionRestored");
  };
  Reply("connection", connect, [] {});
}

// --- The player

void Phone::SignIn(const std::string& source) {
  const auto answer = [this, source](const std::string& result) {
    messages_.Send("Event_Sign_CallBackInfo", {{"source", source}, {"result", result}});
  };
  const std::string wanted = config_["phone.signin"];
  if (wanted == "canceled" || wanted == "unknown") return answer(wanted);
  const auto let_in = [this, answer] {
    const std::string user = config_["phone.user"];
    memory_.user = user.empty() ? "Player" : user;
    Remember();
    answer("complete");
  };
  Reply("signin", let_in, [answer] { answer("error"); });
}

void Phone::ChangeMail() {
  const std::string answer = config_["phone.mail"];
  PortWindow("dialog", answer.empty() ? "no_account" : "mail_" + answer);
}
