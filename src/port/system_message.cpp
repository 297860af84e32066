/*
 * Shows messages in one dialog window, one at a time, and runs what the player answers. A table
 * gives each message id its buttons and the method behind each. Say puts an id in the queue while
 * another message is up or due, and otherwise shows it or tries again shortly after; Open then
 * fills the scene from the table. Dismiss closes the window, schedules the first of the queue and
 * runs the action that was left in then_. is_busy_ ties these together, so it has to be right
 * whenever Say is called.
 */
#include "port/system_message.h"

#include "interface/timing.h"
#include "interface/windows.h"
#include "port/port_loading.h"
#include "rules/levels.h"
#include "rules/saves.h"
#include "rules/travel.h"
#include "shared/audio.h"

namespace {

constexpr double pause_between = 0.35;  // the message before has gone by then
constexpr double patience = 5;          // for the network
constexpr char reconnect_timer[] = "tmr_internet_reconnect";

}  // namespace

// A side that is left out keeps its null text, and SetButton then shows no button there. The
// presses are pointers to methods, so the table can be built without a window.
const std::map<std::string, wnd_dialog_system::Message> wnd_dialog_system::messages = [] {
  using System = wnd_dialog_system;
  const Answer ok{"ok", &System::Dismiss}, back{"back", &System::Dismiss}, cancel{"cancel", &System::Dismiss};
  const Answer reconnect{"retry", &System::ReConnect}, change_mail{"retry", &System::TryChangeMailAgain};
  return std::map<std::string, Message>{
      {"serverversion", {.left = back, .right = {"update", &System::Update}}},
      {"anotheruser", {.center = {"update", &System::AnotherUser_Retry}}},
      {"login_choice", {.left = cancel, .right = {"continue", &System::Dismiss}}},
      {"contentsaveerror", {.left = back, .right = {"retry", &System::ResumeSaveContent}}},
      {"netexit", {.left = back, .right = reconnect}},
      {"serverexit", {.left = back, .right = reconnect}},
      {"connectrestored", {.center = ok}},
      {"mail_notfound", {.center = ok}},
      {"mail_used", {.left = cancel, .right = change_mail}},
      {"mail_wrong", {.left = cancel, .right = change_mail}},
      {"mail_changed", {.center = ok}},
      {"no_account", {.center = ok}},
      {"name_used", {.center = ok}},
      {"personaldata",
       {.left = {"loaddata", &System::LoadData}, .right = {"deletedata", &System::DeleteData}}},
      {"loaddata", {.center = ok}},
      {"try_sign_error", {.center = {"ok", &System::TrySignErrorOk}}},
      {"account_info", {.center = ok}},
      {"slow", {.center = ok}},
      {"reminders",
       {.left = {"noreminders", &System::RefuseReminders}, .right = {"remind", &System::Dismiss}}},
      {"review", {.left = {"later", &System::Dismiss}, .right = {"rate", &System::OpenStore}}}};
}();

void wnd_dialog_system::Init() {
  for (const std::string button : {"left", "center", "right"})
    MakeButton("button_" + button, [this, button] {
      // The buttons are made once, so the answer is looked up at the press. at() throws for an
      // unknown id; Open sets shown_ only to ids from the table.
      const Message& message = messages.at(shown_);
      const Answer& answer = button == "left"     ? message.left
                             : button == "center" ? message.center
                                                  : message.right;
      LogTrace("The answer to " + shown_ + ": " + answer.text, LogLevel::information);
      (this->*answer.press)();
    });
  MakeButton("button_close", [this] { Dismiss(); });
}

// --- One after the other

bool wnd_dialog_system::Say(const std::string& message) {
  if (!messages.contains(message)) return false;
  const bool is_answer = platform.input().IsAnswering();
  // The delayed call goes through Say again, so a message that has opened in the meantime sends
  // this one to the queue. What answers the player's input skips the wait for time to read.
  if (is_busy_)
    waiting_.push_back(message);
  else if (!is_answer && !Get<Windows>().IsTimeToRead())
    Get<Timing>().DelayFunc(pause_between, [this, message] { Say(message); }, "port_common");
  else
    Get<Windows>().DialogWindowShow("system", message, {}, is_answer);
  return true;
}

// Who presses the back key has agreed to nothing.
void wnd_dialog_system::Close() { shown_ == "reminders" ? RefuseReminders() : Dismiss(); }

void wnd_dialog_system::Dismiss() {
  // The base class's Close, because the one of this class calls Dismiss and would never end.
  Window::Close();
  // Stays true through the pause before the next message, so that one said during it joins the
  // queue instead of overtaking.
  is_busy_ = !waiting_.empty();
  if (is_busy_) {
    Get<Timing>().DelayFunc(
        pause_between,
        [this, next = waiting_.front()] { Get<Windows>().DialogWindowShow("system", next, {}, false); },
        "port_common");
    // The closure above holds its own copy of the name, so the entry can go before the timer runs.
    waiting_.erase(waiting_.begin());
  }
  // Emptied before the call: the action runs once, and may leave a new one in then_ by opening
  // this window again.
  if (const Action then = std::exchange(then_, nullptr)) then();
}

// --- How it looks

void wnd_dialog_system::Open(const std::string& id, const Action& then) {
  const auto message = messages.find(id);
  if (message == messages.end()) return;
  shown_ = id;
  // Set here too, since the window can also be opened without Say, as LoadData does.
  is_busy_ = true;
  // An empty action leaves the earlier one in place, so a message that replaces another without a
  // Dismiss still ends with it.
  if (then) then_ = then;
  const std::string text = "str_dialog_system_" + id;
  Object& words = scene["txt_dialog_system"];
  words.text = text;
  words.param = {};
  // Replaces the text and parameters set above, and must do so before DrawSize measures the text
  // for the height of the frame.
  if (id == "loaddata") ShowPersonalData();
  scene["txt_dialog_system_title"].text = text + "_title";
  scene["spr_dialog_system_icon"].res = port_folder + ("wnd_dialog_system/message_" + id);
  const GridRule height{.border = 200, .min = 300, .max = 600};
  Get<Interface>().FrameGridSet("dialog_system",
                                {550, height.SizeFor(scene.DrawSize("txt_dialog_system").h), 49, 49, 2, 2});
  SetButton("left", message->second.left);
  SetButton("center", message->second.center);
  SetButton("right", message->second.right);
  const bool is_only_entered = id == "personaldata";  // none of its answers leads back
  SetButtonColor("button_right", is_only_entered ? "red" : "green");
  scene[ObjectName("button_close")].SetThere(is_only_entered);
}

void wnd_dialog_system::SetButton(const std::string& side, const Answer& answer) {
  Object& button = scene[ObjectName("button_" + side)];
  // The pointer serves as a yes or no. Without a text the method must end here, as a null pointer
  // can't be made into a string.
  button.SetThere(answer.text);
  if (!answer.text) return;
  // For "retry" the text is str_system_retry if the strings have it, otherwise str_common_retry.
  const std::string usual = std::string("str_common_") + answer.text,
                    own = std::string("str_system_") + answer.text;
  scene["txt_" + ObjectName("button_" + side)].text = platform.strings.Has(own) ? own : usual;
  FitButton("button_" + side);
}

// --- The network

// The game waits for one attempt at a time, however that began.
void wnd_dialog_system::ReConnect() {
  // Set up before the phone is asked to reconnect, so that an answer from within that call is
  // heard as well.
  reconnect_ =
      platform.messages.Subscribe("Event_Application_InternetConnectionRestored",
                                  [this](const Record&, Record&) { EndReconnect("connectrestored"); });
  Get<Timing>().DelayFunc(patience, [this] { EndReconnect("serverexit"); }, "port_common", reconnect_timer);
  Get<port_loading>().Show();
  Dismiss();
  platform.phone.Reconnect();
}

// Reached by the event or by the timer, whichever is first, and clears away both, so one attempt
// has one outcome. After "serverexit" the player can press "retry" and start over.
void wnd_dialog_system::EndReconnect(const std::string& outcome) {
  reconnect_ = {};
  scene.Delete(reconnect_timer);
  Get<port_loading>().Hide();
  Say(outcome);
}

// --- The player's data

// The phone knows little more than the game.
void wnd_dialog_system::ShowPersonalData() {
  std::string players;
  for (const Profiles::Player& player : platform.profiles.List())
    players += (players.empty() ? "" : ", ") + player.name;
  const std::string& account = platform.phone.GetMemory().user;
  Object& words = scene["txt_dialog_system"];
  words.text = "str_port_personaldata";
  // The text takes its parameters in this order: players, energy, account. A dash stands for an
  // empty list or account.
  words.param = {players.empty() ? "-" : players, std::to_string(platform.phone.GetEnergy()),
                 account.empty() ? "-" : account};
}

// There is no Dismiss between the two messages, so the queue and then_ wait until the second is
// closed.
void wnd_dialog_system::LoadData() { Get<Windows>().DialogWindowShow("system", "loaddata"); }

// What waits is said after the next message.
void wnd_dialog_system::DeleteData() {
  Get<Windows>().Ask("deletedata", [this] {
    for (const Profiles::Player& player : platform.profiles.List()) Get<Saves>().ProfileDelete(player.number);
    platform.phone.DeletePersonalData();
    platform.ResetSettings();
    // Not Dismiss, which would schedule the next message and run then_ while the level or the room
    // is changing.
    Window::Close();
    is_busy_ = false;
    // From a chapter the menu is started as a new level. In the menu no level changes, so the
    // sounds are stopped here before the intro room is shown.
    if (!hub.is_inmenunow) return Get<Levels>().LevelSwitch("menu");
    Get<Audio>().StopAllEnv();
    Get<Audio>().StopAllMus();
    Get<Travel>().GotoRoom("rm_intro");
  });
}

// --- Other answers

// A phone's store brings the new edition; elsewhere it is there at the next start.
void wnd_dialog_system::Update() {
  if (platform.phone.IsReal()) return OpenStore();
  Dismiss();
  platform.Quit();
}

void wnd_dialog_system::OpenStore() {
  Dismiss();
  if (!platform.OpenLink(platform.config["store_page"])) Get<Windows>().Tell("nostore");
}

void wnd_dialog_system::RefuseReminders() {
  platform.phone.RefuseReminders();
  Dismiss();
}

void wnd_dialog_system::AnotherUser_Retry() {
  platform.messages.Send("Event_Application_AnotherUser_Retry");
  Dismiss();
}

void wnd_dialog_system::ResumeSaveContent() {
  Get<Saves>().ProfileSave();
  Dismiss();
}

void wnd_dialog_system::TryChangeMailAgain() {
  // Closed first, so that with an empty queue a new "mail_used" or "mail_wrong" is not held up
  // behind this message.
  Dismiss();
  platform.phone.ChangeMail();
}

void wnd_dialog_system::TrySignErrorOk() {
  Dismiss();
  // The sign-in window closed itself when the attempt began, so it has to be opened again.
  Get<Windows>().DialogWindowShow("signin");
}

template struct Registered<wnd_dialog_system, "wnd_dialog_system">;
