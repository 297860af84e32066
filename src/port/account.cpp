// What the game knows of its player, and where to change it.
#include "interface/timing.h"
#include "interface/windows.h"
#include "port/birthday.h"

namespace {

constexpr double pause_before_comfort = 0.3;

}  // namespace

// Shows name, account, sex and birthday. The buttons change a member and call Fill, which writes
// the whole window anew from the members, the profiles, the phone and the birthday window.
class wnd_dialog_myaccount : public PortWindow {
 public:
  using PortWindow::PortWindow;

  void Init() override {
    // The inner function outlives this call, so it copies both pointers; they point to literals,
    // which stay valid.
    const auto window = [this](const char* name, const char* param = "") {
      return [=, this] { Get<Windows>().DialogWindowShow(name, param); };
    };
    MakeButton("button_mail", [this] { platform.phone.ChangeMail(); });
    MakeButton("button_password", window("passwordchange"));
    MakeButton("button_birthday", window("birthdaychange"));
    for (const char* sex : {"male", "female", "other"})
      MakeButton(std::string("button_") + sex, [this, sex] {
        current_sex_ = sex;
        Fill();
      });
    MakeLink("information", [this] {
      platform.input().SwitchesByPress(ObjectName("information"));
      information_opened_ ^= true;
      Fill();
    });
    MakeLink("terms", window("privacy", "terms"));
    MakeLink("privacy", window("privacy", "policy"));
    MakeButton("button_close", [this] { Close(); });
  }

  void Open(const std::string&, const Action&) override {
    information_opened_ = false;
    // The window may be closed again during the pause, so the phone is told only if it is still
    // open.
    const auto comfort = [this] {
      if (Get<Windows>().IsOpen(name)) platform.phone.PortWindow("dialog", "account_info");
    };
    Get<Timing>().DelayFunc(pause_before_comfort, comfort, "port_common");
  }

  void Fill() override {
    const std::string& user = platform.phone.GetMemory().user;
    Object& name = scene["txt_dialog_myaccount_name"];
    // Without a profile there is no name to show; with one, the sex picks the text, such as
    // "str_myaccount_name_other".
    const bool has_name = !platform.profiles.List().empty();
    name.text = has_name ? "str_myaccount_name_" + current_sex_ : "str_myaccount_not_specified";
    name.param[0] = platform.profiles.Current();
    Object& account = scene["txt_dialog_myaccount_signed_in"];
    account.text = user.empty() ? "str_myaccount_not_signed_in" : "str_myaccount_signed_in";
    account.param[0] = user;
    // The account stands 8 behind the end of the name, so the name's text and parameter must be
    // set before it is measured.
    account.pos_x = name.pos_x + scene.DrawSize("txt_dialog_myaccount_name").w + 8;
    ShowBirthday();
    // One mark serves all three buttons: it is hung on the one whose name ends in current_sex_.
    scene.Attach("grd_dialog_myaccount_sex_choice", ObjectName("button_" + current_sex_));
    Object& popup = scene["obj_dialog_myaccount_popup"];
    popup.SetThere(information_opened_);
  }

 private:
  void ShowBirthday() {
    // The birthday stays with the window that asks for it, and is empty until a date has been
    // confirmed there.
    const auto& birthday = Get<wnd_dialog_birthdaychange>().GetBirthday();
    Object& shown = scene["txt_dialog_myaccount_birthday"];
    // The month is part of the text's key, without a leading zero: March gives
    // "str_myaccount_month_3". Day and year go in as parameters.
    shown.text = birthday ? "str_myaccount_month_" + std::to_string(unsigned(birthday->month()))
                          : "str_myaccount_not_specified";
    if (birthday)
      shown.param = {std::to_string(unsigned(birthday->day())), std::to_string(int(birthday->year()))};
  }

  // Stays as chosen when the window is opened again, while the popup starts closed each time.
  std::string current_sex_ = "other";
  bool information_opened_ = false;
};

template struct Registered<wnd_dialog_myaccount, "wnd_dialog_myaccount">;
