// Before the first game: what is kept, and whether that is all right. Nobody plays without having said so.
#include "interface/windows.h"
#include "port/port_window.h"

class wnd_dialog_gdpr : public PortWindow {
 public:
  using PortWindow::PortWindow;

  void Init() override {
    const auto read = [this](const char* text) {
      return [this, text] { Get<Windows>().DialogWindowShow("privacy", text); };
    };
    MakeButton("button_privacypolicy", read("policy"));
    MakeButton("button_termsofuse", read("terms"));
    MakeButton("button_accept", [this] { Accept(); });
    if (platform.config["platform"] == "ios") scene["txt_dialog_gdpr"].text = "str_gdpr_text_info_ios";
    scene["txt_dialog_gdpr"].param[0] = platform.strings["str_port_policy_supplies"];
    SetObjectsCentered({"spr_dialog_gdpr_bw_icon", "txt_dialog_gdpr_title"});
  }

  void Open(const std::string&, const Action& go_on) override { go_on_ = go_on; }

  // Who doesn't want to can only leave.
  void Close() override {
    Get<Windows>().Ask("quit", [this] { platform.Quit(); });
  }

 private:
  void Accept() {
    platform.phone.SetConsent(true);
    Window::Close();
    if (go_on_) go_on_();
  }

  Action go_on_;
};

template struct Registered<wnd_dialog_gdpr, "wnd_dialog_gdpr">;
