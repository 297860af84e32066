// The player's own mixture of help. Each change counts at once.
#include "interface/window.h"
#include "shared/game_modes.h"
#include "shared/profile.h"

// Edits zt_global.gamemode_custom in place, so there is nothing to cancel: closing only makes
// GameModes take the changes into account.
class wnd_dialog_gamemode_custom : public Window {
 public:
  using Window::Window;

  void Init() override {
    AddSwitch("hint", &CustomGameMode::hint);
    AddSwitch("skip", &CustomGameMode::skip);
    AddSwitch("cursor", &CustomGameMode::cursor);
    AddSwitch("plus_inv", &CustomGameMode::plus_inv);
    AddSwitch("sparkle_area", &CustomGameMode::sparkle_area);
    AddSwitch("tutorial", &CustomGameMode::tutorial);
    AddSwitch("tasks", &CustomGameMode::tasks);
    AddSwitch("text", &CustomGameMode::text);
    // The switch and the seconds are separate fields, so turning "hint" off and on again keeps its
    // time.
    AddTime("hint", &CustomGameMode::hint_value);
    AddTime("skip", &CustomGameMode::skip_value);
    MakeButton("button_center", [this] { Close(); });
  }

  void Close() override {
    Get<GameModes>().UpdateGameMode();
    Window::Close();
  }

 private:
  // The aid is a pointer to a member, not to a value. It is applied to zt_global at each call, so
  // it still holds after a profile has replaced the whole of zt_global.
  void AddSwitch(const std::string& check, bool CustomGameMode::* aid) {
    MakeCheck({check, [this, aid] { return zt_global.gamemode_custom.*aid; },
               [this, aid] { zt_global.gamemode_custom.*aid ^= true; }});
  }

  void AddTime(const std::string& slider, double CustomGameMode::* seconds) {
    // The slider runs from 15 to 90, and its value is stored unrounded.
    MakeSlider({slider, 15, 90, [this, seconds] { return zt_global.gamemode_custom.*seconds; },
                [this, seconds](double value) { zt_global.gamemode_custom.*seconds = value; }});
  }
};

template struct Registered<wnd_dialog_gamemode_custom, "wnd_dialog_gamemode_custom">;
