/*
 * Builds the phone's panels and windows at the start and afterwards passes the phone's messages on
 * to them. Init adds the panels, loads the windows and subscribes to two messages: one goes
 * through ShowWindow to the window or panel it names, the other makes the reminders anew. Where
 * the phone sells energy, Init also gives EnergyGate a check that ends in CheckEnergy, which asks
 * the phone and then shows either the price paid or a lesson. What needs energy to be sold is
 * neither loaded nor reachable by message elsewhere.
 */
#include "port/port_common.h"

#include <cstdlib>
#include <ctime>

#include "interface/timing.h"
#include "interface/window.h"
#include "interface/windows.h"
#include "port/currency.h"
#include "port/port_energy_panel.h"
#include "port/port_loading.h"
#include "port/port_tutorial.h"
#include "port/reminders.h"
#include "port/system_message.h"
#include "rules/progress.h"
#include "rules/rooms.h"
#include "rules/travel.h"
#include "shared/energy_gate.h"
#include "shared/profile.h"

namespace {

// All above the windows that show energy, and below the others.
constexpr std::pair<const char*, double> energy_panels[] = {{"port_tutorial", 1907},
                                                            {"port_energy_panel", 1908}};
// Loaded only where energy is sold. Init puts "wnd_dialog_" before the names here and below, so
// "port_shop" becomes "wnd_dialog_port_shop".
constexpr const char* energy_dialogs[] = {"port_shop", "system_with_check"};
constexpr const char* dialogs[] = {"system",    "gdpr",          "privacy",       "promovyr",
                                   "signin",    "forgot",        "resetpassword", "passwordchange",
                                   "myaccount", "birthdaychange"};

}  // namespace

// The order matters: panels and windows are loaded first, then LayOutSupplies changes pictures in
// them, and only then does the Init of the windows run, when all of them are there.
void port_common::Init() {
  const bool sells_energy = platform.phone.SellsEnergy();
  const auto add = [this](const char* panel, double layer) {
    // The panel's name is also the name of its folder under port_folder.
    Get<Interface>().WidgetAdd(panel, layer, std::string(port_folder) + panel);
  };
  add("port_loading", 1999);
  std::vector<std::string> windows;
  for (const char* dialog : dialogs) windows.push_back(std::string("wnd_dialog_") + dialog);
  if (sells_energy) {
    for (const auto& [panel, layer] : energy_panels) add(panel, layer);
    for (const char* dialog : energy_dialogs) windows.push_back(std::string("wnd_dialog_") + dialog);
  }
  for (const std::string& window : windows) hub.Load(window, port_folder + window);
  LayOutSupplies();
  for (const std::string& window : windows) hub.Find<Window>(window)->Init();

  // Without energy for sale the gate's check is left as it was.
  if (sells_energy)
    Get<EnergyGate>().check = [this](const std::string& action, bool only_ask) {
      return CheckEnergy(action, only_ask);
    };
  // Drops the answer record, since neither handler replies, and keeps the subscription as a member
  // beyond Init.
  const auto on = [this](const char* message, auto handle) {
    subscriptions_.push_back(platform.messages.Subscribe(
        message, [handle = std::move(handle)](const Record& fields, Record&) { handle(fields); }));
  };
  on("Command_Port_Window", [this](const Record& fields) {
    ShowWindow(fields.at("kind").Text(), fields.at("what").Text(), fields.at("argument").Text());
  });
  on("Event_LocalNotifications_GetInfo", [this](const Record&) { UpdateReminders(); });

  // To look at a window: what the phone says first.
  if (const std::string dialog = platform.config["phone.says"]; !dialog.empty())
    Get<Timing>().DelayFunc(0.5, [this, dialog] { ShowDialog(dialog, ""); }, name);
}

// Loads one of three sets of words, then puts coins in place of two cups. Those two objects belong
// to parts that Init has to load before.
void port_common::LayOutSupplies() {
  const bool has_coins = HasCoins(platform.config);
  const char* supplies = !platform.phone.SellsEnergy() ? "none" : has_coins ? "coins" : "tea";
  platform.strings.Load(std::string(port_folder) + "port_common/" + supplies);
  if (!has_coins) return;
  for (const char* cup : {"spr_port_tutorial_icon_cup", "spr_dialog_system_with_check_price"})
    scene[cup].res = std::string(port_folder) + "shop/coins_icon";
}

void port_common::UpdateReminders() {
  Phone& phone = platform.phone;
  const std::time_t now = phone.clock();
  // Local time, because MakeReminders gets the seconds since midnight: 14:30:15 gives 50400 + 1800
  // + 15 = 52215.
  const std::tm& clock = *std::localtime(&now);
  std::vector<Reminder> reminders =
      MakeReminders({phone.GetEnergy(), phone.GetEnergyMax(), phone.GetEnergyTime(), phone.GetTimeToEnergy(),
                     phone.GetTimeToFreeEnergy()},
                    clock.tm_hour * 3600 + clock.tm_min * 60 + clock.tm_sec);
  // Where no energy is sold, only the reminders about absence make sense.
  if (!phone.SellsEnergy())
    std::erase_if(reminders, [](const Reminder& each) { return !each.type.starts_with("absence_"); });
  constexpr double minutes_in_day = 24 * 60;
  // For tests a day shrinks to a minute: 86400 seconds / 1440 = 60.
  if (zt_global.notification_test)
    for (Reminder& reminder : reminders) reminder.seconds /= minutes_in_day;
  phone.SetReminders(std::move(reminders));
}

// An unknown kind does nothing. For "loading", whatever isn't "show" hides the panel.
void port_common::ShowWindow(const std::string& kind, const std::string& what, const std::string& argument) {
  if (kind == "dialog") ShowDialog(what, argument);
  if (kind == "loading") what == "show" ? Get<port_loading>().Show() : Get<port_loading>().Hide();
  // The widgets below exist only where Init has added them, so this has to come before they are
  // fetched.
  if (!platform.phone.SellsEnergy()) return;
  if (kind == "shop") Get<Windows>().DialogWindowShow("port_shop");
  if (kind == "energy_panel") Get<port_energy_panel>().Want(argument, what == "show");
  // A word that is no number becomes 0, which Teach ignores.
  if (kind == "tutorial") Get<port_tutorial>().Teach(std::atoi(what.c_str()));
}

void port_common::ShowDialog(const std::string& dialog, const std::string& argument) {
  if (dialog == "system") return LogTrace("The phone has to say which message it means");
  // System messages get the first try; a name that Say doesn't take is opened as a window of its
  // own.
  if (Get<wnd_dialog_system>().Say(dialog)) return;
  Get<Windows>().DialogWindowShow(dialog, argument, {}, platform.input().IsAnswering());
}

// --- What costs energy

bool port_common::CheckEnergy(const std::string& action, bool only_ask) {
  // With coins this action costs nothing: the phone isn't asked and no payment is shown.
  if (action == "openho" && HasCoins(platform.config)) return true;
  const std::string shown = Get<Rooms>().GetCurrent(), recorded = Get<Travel>().GetCurrentRoom();
  // The recorded room goes before the one on screen, and "empty" stands in when neither is known.
  const std::string place = !recorded.empty() ? recorded : !shown.empty() ? shown : "empty";
  const std::string next = Get<Progress>().GetNext(), step = next.empty() ? "not_progress" : next;
  Phone& phone = platform.phone;
  const bool may = phone.CheckEnergy(action, place, "location:" + shown + ", step:" + step, only_ask);
  // A mere question must have no visible effect, neither a payment nor a lesson.
  if (only_ask) return may;
  // A refusal leads to lesson 3 at stage 2, and to lesson 2 otherwise; Teach itself drops a lesson
  // that is known already.
  if (may)
    Get<port_energy_panel>().ShowPaid(phone.PriceOf(action));
  else
    Get<port_tutorial>().Teach(phone.GetMemory().tutorial_stages == 2 ? 3 : 2);
  return may;
}

template struct Registered<port_common, "port_common">;
