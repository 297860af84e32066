/*
 * Plays a phone's shop, sign-in, connection and download, with outcomes and delays taken from the
 * configuration. Reply picks the good or the bad answer; a delayed one waits in late_ until Step
 * has counted it down. Results go out as messages. Energy, orders and the user live in memory_,
 * which Remember writes to disk. Step doesn't count energy: Refill works it out from the clock
 * whenever somebody asks.
 */
#include "platform/phone.h"

#include <algorithm>
#include <utility>

namespace {

constexpr char unknown[] = "UNKNOWN";
constexpr double late = 3;         // seconds
constexpr double patience = 15;    // then the phone gives up by itself
constexpr double sale_time = 0.5;  // the shop takes no other order meanwhile
constexpr int all_stages = 2;      // of the lessons on energy

// What only a phone's player does, or only its makers ask for.
const std::set<std::string> told_by_phones = {
    "StartIntro",     "PlayDown",         "ShowWindowName", "EnterName",        "ChangeDifficulty",
    "UnlockLocation", "GetItem",          "StartCutScene",  "EndCutScene",      "finishProgressionEvent",
    "CompleteHO",     "CompleteMiniGame", "ClickTask",      "OpenStrategyGuide"};

std::string LineOf(const std::string& id, const Record& fields) {
  std::string line = "phone: " + id;
  for (const auto& [name, value] : fields) line += " " + name + "=" + value.Text();
  return line;
}

}  // namespace

// memory_ is read from file_, so the class has to declare file_ first: members are built in the
// order of their declaration, whatever the order here.
Phone::Phone(const Config& config, Messages& messages, Log log, FileWriter& files, const std::string& home)
    : config_(config),
      messages_(messages),
      log_(std::move(log)),
      files_(files),
      file_(home + "/phone.json"),
      memory_(ReadPhoneMemory(files, file_)) {}

bool Phone::IsReal() const { return config_["platform"] == "ios" || config_["platform"] == "android"; }

void Phone::PortWindow(const std::string& kind, const std::string& what, const std::string& argument) {
  log_("phone: " + kind + " " + what + " " + argument);
  messages_.Send("Command_Port_Window", {{"kind", kind}, {"what", what}, {"argument", argument}});
}

void Phone::Analytics(const std::string& id, const Record& fields) {
  if (!IsThere() && told_by_phones.contains(id)) return;
  log_(LineOf(id, fields));
}

void Phone::AskPlayer(const std::string& question) {
  late_.push_back({0.3, [this, question] { PortWindow("dialog", question); }});
}

void Phone::WarnIfSlow() {
  const bool is_slow = config_.Flag("phone.slow");
  log_(std::string("phone: is it too slow? ") + (is_slow ? "yes" : "no"));
  if (is_slow && !std::exchange(has_warned_, true)) PortWindow("dialog", "slow");
}

std::shared_ptr<void> Phone::KeepAwake() {
  const auto keep = [this](bool awake) {
    log_(awake ? "phone: stays awake" : "phone: may fall asleep");
    if (keep_awake) keep_awake(awake);
  };
  if (!IsReal()) return nullptr;
  keep(true);
  // The pointer is null, but a shared_ptr with a deleter runs it all the same when the last copy
  // goes. So a test against nullptr can't tell a real phone. The deleter uses this phone, which
  // has to outlive it.
  return {nullptr, [keep](void*) { keep(false); }};
}

// --- How it answers

double Phone::Delay(const std::string& service) const {
  const std::string how = config_["phone." + service];
  return how == "late" ? late : how == "never" ? patience : service == "shop" ? sale_time : 0;
}

// "never" brings the bad answer after 15 seconds, "error" brings it without extra delay, "late"
// the good one after 3. Without a delay the answer runs before Reply returns.
void Phone::Reply(const std::string& service, const Answer& well, const Answer& badly) {
  const std::string how = config_["phone." + service];
  const Answer& answer = how == "never" || how == "error" ? badly : well;
  if (const double delay = Delay(service); delay > 0)
    late_.push_back({delay, answer});
  else
    answer();
}

void Phone::Step(double seconds) {
  // Orders left from an earlier run are asked for again. The shop's answers always have a delay,
  // so Deliver can't erase from the set during this loop.
  if (running_ == 0)
    for (const std::string& pack : memory_.ordered) AskShop(pack);
  running_ += seconds;
  Remind();
  for (LateAnswer& answer : late_) answer.seconds -= seconds;
  const auto due =
      std::ranges::stable_partition(late_, [](const LateAnswer& each) { return each.seconds > 0; });
  // Taken out before they run, since an answer may append to late_, as LoadFiles does. They run in
  // the order they were added, not by which was due first.
  const std::vector<LateAnswer> now(due.begin(), due.end());
  late_.erase(due.begin(), due.end());
  for (const LateAnswer& answer : now) answer.give();
}

// --- How the game begins

// A line that is dead keeps nobody from playing.
void Phone::CheckStart() {
  // Even a delay of 0 goes through late_, so the message comes from a later Step and not from
  // inside this call.
  late_.push_back({Delay("connection"), [this] {
                     has_started_ = true;
                     messages_.Send("Event_Application_LoadingComplete");
                   }});
}

void Phone::LoadFiles() {
  static constexpr int parts = 20, failed = 19;
  constexpr double part_time = 0.4;
  const auto load = [this] {
    // All parts are queued at once: progress 0 is due after 0 seconds, 1 after 0.4, 19 after 7.6,
    // and the completion after 20 * 0.4 = 8.
    for (int part = 0; part < parts; ++part)
      late_.push_back({part * part_time, [this, part] {
                         messages_.Send("Event_ObbDownloadProgress", {{"total", parts}, {"progress", part}});
                       }});
    late_.push_back({parts * part_time, [this] {
                       has_files_ = true;
                       messages_.Send("Event_ObbDownloadCompleted");
                     }});
  };
  Reply("connection", load, [this] {
    messages_.Send("Event_ObbDownloadStateChanged", {{"stateCode", failed}, {"state", "OBB_STATE_FAILED"}});
  });
}

// "https://test.example.com" is "test".
std::string Phone::GetTypeServer() const {
  std::string host = config_["server.host"];
  if (host == "default") return "E_DEV";
  if (const size_t scheme = host.find("://"); scheme != host.npos) host.erase(0, scheme + 3);
  // Without a dot, find gives npos, for which erase would throw; min makes it the end, so
  // "localhost" stays whole.
  host.erase(std::min(host.find('.'), host.size()));
  return host.empty() ? unknown : host;
}

// --- What it remembers

std::string Phone::ShopFile() const {
  const std::string file = config_["phone.file"];
  return file.empty() ? "assets/phone.json" : file;
}

const PhoneShop& Phone::Shop() {
  if (!shop_) shop_ = ReadPhoneShop(ShopFile());
  return *shop_;
}

void Phone::Remember() {
  if (!WritePhoneMemory(files_, file_, memory_)) log_("phone: " + file_ + " can't be written");
}

void Phone::SetConsent(bool given) {
  memory_.consent = given;
  Remember();
}

void Phone::SetTutorialStages(int stages) {
  memory_.tutorial_stages = stages;
  Remember();
}

std::string Phone::GetUserId() const { return memory_.user.empty() ? unknown : memory_.user; }

void Phone::SetReminders(std::vector<Reminder> reminders) {
  // Once reminders are refused, a new list is dropped as well. Their seconds count from this call.
  reminders_ = memory_.reminders ? std::move(reminders) : std::vector<Reminder>();
  reminders_set_ = clock();
}

void Phone::RefuseReminders() {
  memory_.reminders = false;
  reminders_.clear();
  Remember();
}

void Phone::Remind() {
  if (reminders_.empty()) return;
  const double passed = double(clock() - reminders_set_);
  std::erase_if(reminders_, [&](const Reminder& reminder) {
    if (reminder.seconds > passed) return false;
    log_("phone: reminder " + reminder.type);
    return true;
  });
}

void Phone::DeletePersonalData() {
  // With no order and no sign-in awaited any more, answers still waiting in late_ find nothing to
  // do and return.
  memory_ = {};
  is_signing_in_ = false;
  reminders_.clear();
  files_.Remove(file_);
}

// --- Energy

void Phone::Refill() {
  const std::time_t now = clock();
  const int most = GetEnergyMax();
  if (memory_.energy < 0) {  // a new phone
    memory_.energy = int(config_.Number("phone.energy", most));
    memory_.since = now;
  }
  const std::time_t latest = now + Shop().free_time;
  if (memory_.since > now || memory_.free_again > latest) {  // noted by a clock that was ahead
    memory_.since = std::min(memory_.since, now);
    memory_.free_again = std::min(memory_.free_again, latest);
    Remember();  // else the wait would begin anew at each start
  }
  // While the phone is full the wait keeps starting anew, so the first unit grows back a whole
  // period after energy is spent, not sooner.
  if (memory_.energy >= most) memory_.since = now;
  const double time = GetEnergyTime();
  // Say a unit takes 60 seconds and 150 have passed with 3 of 10 left: 2.5 is cut to 2, energy
  // becomes 5, and since moves on by 120, so the other 30 seconds still count. The smaller number
  // is taken before the cast, as a long absence might not fit an int. Energy above the most gives
  // a negative number and stays.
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
  // What has grown so far is counted before the change, and a full phone's wait starts now.
  Refill();
  memory_.energy = std::max(0, memory_.energy + energy);  // less than nothing would be a new phone
  Remember();
  messages_.Send("Event_EnergyUpdate");
}

bool Phone::CheckEnergy(const std::string& kind, const std::string& action, const std::string& place,
                        bool only_ask) {
  const int price = PriceOf(kind);
  const bool may = GetEnergy() >= price;
  log_("phone: energy for " + kind + " " + action + " " + place + (only_ask ? " (asked only)" : "") +
       (may ? ": yes" : ": no"));
  // A kind that the shop file gives no cost has price 0 and takes nothing. With 5 left, a price of
  // 5 is granted and leaves 0.
  if (may && !only_ask && price > 0) AddEnergy(-price);
  return may;
}

int Phone::PriceOf(const std::string& kind) {
  const auto cost = Shop().costs.find(kind);
  return cost == Shop().costs.end() ? 0 : cost->second;
}

std::array<std::string, 5> Phone::Prices() {
  return {std::to_string(PriceOf("openho")), std::to_string(PriceOf("hint")),
          std::to_string(PriceOf("skip"))};
}

// --- The shop

void Phone::AskShopAgain() {
  try {
    // If reading throws, nothing is assigned and the shop read before stays in use.
    shop_ = ReadPhoneShop(ShopFile());
  } catch (const BadFile& fault) {
    log_(fault.what());
  }
}

void Phone::Buy(const std::string& pack) {
  if (!memory_.ordered.insert(pack).second) return;  // nobody pays twice for having pressed twice
  // Written before the shop is asked, so an order survives the end of the game and the first Step
  // of the next run asks again.
  Remember();
  AskShop(pack);
}

void Phone::AskShop(const std::string& pack) {
  Reply("shop", [=, this] { Deliver(pack, true); }, [=, this] { Deliver(pack, false); });
}

// That it has come and that it isn't awaited any more reaches the disk together.
void Phone::Deliver(const std::string& name, bool is_sold) {
  if (!memory_.ordered.erase(name)) return;  // the player has deleted all that the phone knew
  const std::vector<Pack>& packs = Shop().packs;
  const auto pack = std::ranges::find(packs, name, &Pack::name);
  const bool is_present = name == "free_tutorial";
  // The present is gone once both stages of the lessons are done, another free pack while its wait
  // lasts. Settled before the lines below change either, else a pack would count as gone by its
  // own coming.
  const bool is_gone =
      is_present ? memory_.tutorial_stages >= all_stages : IsFree(name) && GetTimeToFreeEnergy() > 0;
  const bool has_come = is_sold && pack != packs.end() && !is_gone;
  if (has_come && is_present) memory_.tutorial_stages = all_stages;  // it ends the lessons, once it has come
  if (has_come && IsFree(name)) memory_.free_again = clock() + Shop().free_time;
  if (has_come)
    AddEnergy(pack->energy);
  else
    Remember();
  log_("phone: " + name + (has_come ? " has come" : " was refused"));
  messages_.Send("Event_Shop_Answer", {{"pack", name}, {"bought", has_come}});
}

void Phone::Reconnect() {
  const auto connect = [this] {
    is_connected_ = true;
    messages_.Send("Event_Application_InternetConnectionRestored");
  };
  // A failure stays silent: is_connected_ is left as it was and no message goes out.
  Reply("connection", connect, [] {});
}

// --- The player

void Phone::SignIn(const std::string& source) {
  is_signing_in_ = true;
  const auto answer = [this, source](const std::string& result) {
    // The first answer clears the flag, so a second one, from SignIn called twice, is dropped, as
    // is one that comes after DeletePersonalData.
    if (!std::exchange(is_signing_in_, false)) return;
    Record fields = {{"source", source}, {"result", result}};
    log_(LineOf("sign-in", fields));  // but not who it is
    if (result == "complete") {
      memory_.user = config_["phone.user"].empty() ? "Player" : config_["phone.user"];
      Remember();
      fields.insert({{"username", memory_.user}, {"id", GetUserId()}, {"email", config_["phone.email"]}});
    }
    messages_.Send("Event_Sign_CallBackInfo", fields);
  };
  const std::string wanted = config_["phone.signin"];
  // Reply reads the same setting but doesn't know these two words and would take them for success.
  // So they are answered here, before SignIn returns.
  if (wanted == "canceled" || wanted == "unknown") return answer(wanted);
  Reply("signin", [answer] { answer("complete"); }, [answer] { answer("error"); });
}

void Phone::ChangeMail() {
  const std::string answer = config_["phone.mail"];
  PortWindow("dialog", answer.empty() ? "no_account" : "mail_" + answer);
}
