// How much help the player wants. Opened with what follows it, it stands before a new game.
#include "interface/window.h"
#include "interface/windows.h"
#include "shared/game_modes.h"
#include "shared/profile.h"

class wnd_dialog_gamemode : public Window {
 public:
  using Window::Window;

  void Init() override {
    // Relies on the modes from casual to custom being consecutive and on mode_names having the
    // same order.
    for (int mode = casual; mode <= custom; ++mode)
      MakeCheck({mode_names[mode], [this, mode] { return chosen_ == mode; },
                 [this, mode] {
                   // The choice stays in chosen_ until Close stores it, even while the custom
                   // window is open.
                   chosen_ = mode;
                   if (mode == custom) Get<Windows>().DialogWindowShow("gamemode_custom");
                 }});
    if (platform.config.Flag("edition.collector"))  // where a book tells everything
      scene["txt_dialog_gamemode_hardcore"].text = "str_dialog_gamemode_hardcore_ce";
    MakeButton("button_left", [this] { Close(); });
    MakeButton("button_center", [this] {
      // Close stores the mode first, so that what begin_ starts already finds it in zt_global.
      Close();
      begin_();
    });
    // Goes past the window's own Close, so the choice is dropped and the stored mode stays.
    MakeButton("button_right", [this] { Window::Close(); });
  }

  void Open(const std::string&, const Action& begin) override {
    begin_ = begin;
    // Read anew at each opening, which also forgets a choice that was dropped the last time.
    chosen_ = zt_global.gamemode;
    ShowButtons(bool(begin));
  }

  void Fill() override {
    Window::Fill();
    // One mark per mode; only that of the chosen one is opaque.
    for (int mode = casual; mode <= custom; ++mode)
      scene["anm_" + ObjectName(mode_names[mode]) + "_current"].alp = chosen_ == mode ? 1 : 0;
  }

  void Close() override {
    zt_global.gamemode = chosen_;
    platform.phone.Analytics("ChangeDifficulty", {{"difficulty", mode_names[chosen_]}});
    Get<GameModes>().UpdateGameMode();
    Window::Close();
  }

 private:
  Action begin_;
  int chosen_ = casual;
};

template struct Registered<wnd_dialog_gamemode, "wnd_dialog_gamemode">;
