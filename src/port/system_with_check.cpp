// Before a hint or a skipped puzzle costs energy: may it? With the check, nobody asks again.
#include "port/port_window.h"
#include "shared/profile.h"

class wnd_dialog_system_with_check : public PortWindow {
 public:
  using PortWindow::PortWindow;

  void Init() override {
    MakeCheck({"ask", [this] { return is_last_question_; }, [this] { is_last_question_ ^= true; }});
    MakeButton("button_left", [this] { Close(); });
    MakeButton("button_right", [this] {
      if (is_last_question_) zt_global.agreed.insert(help_);
      Close();
      if (pay_) pay_();
    });
  }

  // "hint" or "skip", and what follows a "yes"; without a word the one that was asked last.
  void Open(const std::string& help, const Action& pay) override {
    if (!help.empty()) help_ = help;
    pay_ = pay;
    is_last_question_ = false;
    const std::string text = "str_" + ObjectName(help_);
    scene["txt_dialog_system_with_check_title"].text = text + "_title";
    scene["txt_dialog_system_with_check"].text = text;
    scene["txt_dialog_system_with_check"].param = {std::to_string(platform.phone.PriceOf(help_)),
                                                   std::to_string(platform.phone.GetEnergy())};
    scene["spr_dialog_system_with_check_icon"].res =
        port_folder + ("wnd_dialog_system_with_check/message_" + help_);
  }

 private:
  std::string help_ = "hint";
  Action pay_;
  bool is_last_question_ = false;
};

template struct Registered<wnd_dialog_system_with_check, "wnd_dialog_system_with_check">;
