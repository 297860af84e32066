// The phone's services, played by the computer. The configuration tells how they answer: "phone.shop",
// "phone.connection" and "phone.signin" can be "late", "never" or "error", otherwise they answer at once.
// With "phone.start" the game has to wait, "phone.files" can be "download", and "phone.slow" one that has to
// warn its player. "phone.energy" is what a new phone begins with.
#pragma once

#include <array>
#include <functional>
#include <memory>
#include <optional>

#include "platform/config.h"
#include "platform/log.h"
#include "platform/messages.h"
#include "platform/phone_files.h"

// What the phone shows after some time, also when the game is closed.
struct Reminder {
  std::string type;
  double seconds;
};

class Phone {
 public:
  Phone(const Config& config, Messages& messages, Log log, FileWriter& files, const std::string& home);

  bool IsReal() const;  // false: the game runs on a computer, whatever its edition
  // The phone is real, or the computer plays it: then it has a say, and windows of its own.
  bool IsThere() const { return IsReal() || SellsEnergy(); }
  bool SellsEnergy() const { return config_.Flag("edition.free_to_play"); }
  // Asks for a window that only the phone's edition has. "Command_Port_Window" takes it there.
  void PortWindow(const std::string& kind, const std::string& what, const std::string& argument = "");
  void Analytics(const std::string& id, const Record& fields);  // some are told by phones alone
  // Asks for a "review" in a moment, whatever the game has gone on to.
  void AskPlayer(const std::string& question);
  void WarnIfSlow();
  // A real phone doesn't fall asleep as long as somebody holds this.
  [[nodiscard]] std::shared_ptr<void> KeepAwake();
  std::function<void(bool awake)> keep_awake;  // set by the window

  // --- How the game begins
  bool MayStart() const { return running_ >= Delay("start"); }
  void CheckStart();  // "Event_Application_LoadingComplete", when that is done
  bool HasStarted() const { return has_started_; }
  // The large files, which some phones load apart. "Event_Obb..." tell how far that is.
  bool HasFiles() const { return has_files_ || config_["phone.files"] != "download"; }
  void LoadFiles();
  std::string GetTypeServer() const;  // what the game is connected to

  // --- Energy: what is missing comes back with time. "Event_EnergyUpdate" tells of every other change.
  // True: the action may go on, and its energy is spent unless it was only asked for.
  bool CheckEnergy(const std::string& kind, const std::string& action, const std::string& place,
                   bool only_ask);
  int PriceOf(const std::string& kind);  // "openho", "hint" or "skip"
  // The prices as texts name them: {0} of a scene, {1} of a hint, {2} of a skip.
  std::array<std::string, 5> Prices();
  int GetEnergy();
  void AddEnergy(int energy);
  int GetEnergyMax() { return Shop().energy_max; }
  double GetEnergyTime() { return Shop().energy_time; }
  double GetTimeToEnergy();  // until one more is there; 0: none is missing
  double GetTimeToFreeEnergy();

  // --- The shop. "Event_Shop_Answer" tells for which "pack", and whether it is "bought".
  const PhoneShop& Shop();  // throws BadFile, unless it was asked before
  void AskShopAgain();      // it may know its prices by now
  // Each order is answered once, also when the game was closed meanwhile.
  void Buy(const std::string& pack);
  bool IsOrdered(const std::string& pack) const { return memory_.ordered.contains(pack); }
  bool IsConnected() const { return is_connected_.value_or(config_["phone.connection"].empty()); }
  void Reconnect();  // "Event_Application_InternetConnectionRestored", when that is done

  // --- The player
  // The player signs in by a password, or through "fb", "apple" or "google". "Event_Sign_CallBackInfo" tells
  // the result, once, however often that was asked for meanwhile.
  void SignIn(const std::string& source);
  // Answers with a window: "phone.mail" is "changed", "used" or "wrong" for who has an account.
  void ChangeMail();
  const PhoneMemory& GetMemory() const { return memory_; }
  std::string GetUserId() const;
  void SetConsent(bool given);
  void SetTutorialStages(int stages);
  void DeletePersonalData();

  void SetReminders(std::vector<Reminder> reminders);
  const std::vector<Reminder>& GetReminders() const { return reminders_; }
  void RefuseReminders();

  void Step(double seconds);  // gives the answers that are due
  std::function<std::time_t()> clock = [] { return std::time(nullptr); };

 private:
  using Answer = std::function<void()>;
  struct LateAnswer {
    double seconds;
    Answer give;
  };

  void Refill();
  void Remember();
  std::string ShopFile() const;
  void AskShop(const std::string& pack);
  void Deliver(const std::string& pack, bool is_sold);
  void Remind();
  double Delay(const std::string& service) const;
  void Reply(const std::string& service, const Answer& well, const Answer& badly);

  const Config& config_;
  Messages& messages_;
  const Log log_;
  FileWriter& files_;
  const std::string file_;
  PhoneMemory memory_;
  std::optional<PhoneShop> shop_;
  std::optional<bool> is_connected_;  // once that has changed
  std::vector<LateAnswer> late_;
  std::vector<Reminder> reminders_;  // those that haven't been told yet
  std::time_t reminders_set_ = 0;
  double running_ = 0;  // seconds
  bool has_started_ = false, has_files_ = false, has_warned_ = false, is_signing_in_ = false;
};
