// A forgotten password, and a new one. Only an account's own service could change it: the phone tells how it
// went.
#include "interface/windows.h"
#include "port/port_window.h"

namespace {

// What the three windows share: their fields are emptied at each opening, so nothing typed before
// is seen again.
class PasswordWindow : public PortWindow {
 public:
  using PortWindow::PortWindow;

  void Open(const std::string&, const Action&) override {
    for (const std::string field : {"mail", "old", "code", "new"})
      scene["ted_" + ObjectName(field)].text.clear();
  }

 protected:
  // What was typed is not read: the window closes, and the phone is told to show that there is no
  // account.
  void Send() {
    Close();
    platform.phone.PortWindow("dialog", "no_account");
  }
};

// Its send button doesn't use Send: it closes this window and leads on to the one for the new
// password, where Send ends the matter.
class wnd_dialog_forgot : public PasswordWindow {
 public:
  using PasswordWindow::PasswordWindow;
  void Init() override {
    MakeButton("button_cancel", [this] { Close(); });
    MakeButton("button_send", [this] {
      Close();
      Get<Windows>().DialogWindowShow("resetpassword");
    });
  }
};

class wnd_dialog_resetpassword : public PasswordWindow {
 public:
  using PasswordWindow::PasswordWindow;
  void Init() override {
    MakeButton("button_send", [this] { Send(); });
  }
};

class wnd_dialog_passwordchange : public PasswordWindow {
 public:
  using PasswordWindow::PasswordWindow;
  void Init() override {
    MakeButton("button_cancel", [this] { Close(); });
    MakeButton("button_ok", [this] { Send(); });
  }
};

}  // namespace

// These stand outside the unnamed namespace, because a template can't be explicitly instantiated
// inside a namespace that doesn't enclose it.
template struct Registered<wnd_dialog_forgot, "wnd_dialog_forgot">;
template struct Registered<wnd_dialog_resetpassword, "wnd_dialog_resetpassword">;
template struct Registered<wnd_dialog_passwordchange, "wnd_dialog_passwordchange">;
