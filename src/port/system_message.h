// What the phone has to say, one message after the other, and what the player can do about it.
#pragma once

#include "port/port_window.h"

class wnd_dialog_system : public PortWindow {
 public:
  using PortWindow::PortWindow;

  void Init() override;
  // Shows it now, or when those before it are closed. False: there is no such message.
  bool Say(const std::string& message);
  void Open(const std::string& message, const Action& then) override;  // `then` follows any answer
  void Close() override;

 private:
  using Press = void (wnd_dialog_system::*)();
  struct Answer {
    const char* text = nullptr;  // none: no such button
    Press press = nullptr;
  };
  struct Message {
    Answer left, center, right;
  };
  static const std::map<std::string, Message> messages;

  void SetButton(const std::string& button, const Answer& answer);
  void ShowPersonalData();

  // --- What the buttons do
  void Dismiss();
  void Update();
  void OpenStore();
  void RefuseReminders();
  void AnotherUser_Retry();
  void ResumeSaveContent();
  void ReConnect();
  void EndReconnect(const std::string& outcome);
  void TryChangeMailAgain();
  void LoadData();
  void DeleteData();
  void TrySignErrorOk();

  std::string shown_;
  bool is_busy_ = false;
  std::vector<std::string> waiting_;
  Action then_;
  Messages::Subscription reconnect_;
};
