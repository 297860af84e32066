// With a name and a password, or through one of three services. Who signs in, and how, is the phone's own
// matter.
#include <cstdlib>

#include "interface/windows.h"
#include "port/port_window.h"

namespace {

constexpr int first_with_apple = 13;

// "iOS 12.4" -> 12; 0: it has none.
int FirstNumber(const std::string& text) {
  const size_t digit = text.find_first_of("0123456789");
  return digit == text.npos ? 0 : std::atoi(text.c_str() + digit);
}

}  // namespace

class wnd_dialog_signin : public PortWindow {
 public:
  using PortWindow::PortWindow;

  void Init() override {
    MakeButton("button_signin", [this] { TrySignIn(""); });
    for (const std::string service : {"fb", "apple", "google"}) {
      MakeButton("button_" + service, [this, service] { TrySignIn(service); });
      FitButton("button_" + service);
      const std::string button = ObjectName("button_" + service);
      SetObjectsCentered({"spr_" + button + "_icon", "txt_" + button});
    }
    MakeLink("forgot", [this] { Get<Windows>().DialogWindowShow("forgot"); });
    MakeButton("button_close", [this] { Close(); });
    const int system = FirstNumber(platform.config["phone.system"]);
    if (platform.config["platform"] == "ios" && system > 0 && system < first_with_apple)
      scene[ObjectName("button_apple")].SetThere(false);
    answers_ = platform.messages.Subscribe("Event_Sign_CallBackInfo", [this](const Record& fields, Record&) {
      Hear(fields.at("result").Text());
    });
  }

  // A password doesn't stay there.
  void Open(const std::string&, const Action&) override { scene["ted_dialog_signin_password"].text.clear(); }

 private:
  void TrySignIn(const std::string& source) {
    Close();  // it comes back if the phone says so
    platform.phone.SignIn(source);
  }

  void Hear(const std::string& result) {
    if (result == "error") platform.phone.PortWindow("dialog", "try_sign_error");
    if (result == "canceled" || result == "unknown") platform.phone.PortWindow("dialog", "signin");
  }

  Messages::Subscription answers_;
};

template struct Registered<wnd_dialog_signin, "wnd_dialog_signin">;
