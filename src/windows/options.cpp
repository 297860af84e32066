// Volumes, brightness, screen and game mode; in a game also the way to the main menu.
#include "interface/int_dialog_video.h"
#include "interface/window.h"
#include "interface/windows.h"
#include "rules/levels.h"
#include "rules/travel.h"
#include "shared/game_modes.h"
#include "shared/place.h"
#include "shared/profile.h"

class wnd_dialog_options : public Window {
 public:
  using Window::Window;

  void Init() override {
    shows_energy = true;
    // The sliders for effects and voice also name a channel and a sample sound; the other two
    // leave both empty.
    AddVolume("sfx", "sfx", "sfx", "audio/aud_get_inv");
    AddVolume("env", "env");
    AddVolume("mus", "soundtrack");
    AddVolume("voc", "voice", "voc", "audio/aud_voice_sample");
    MakeSlider({"gamma", 0.5, 1.5, [this] { return platform.settings["gamma"]; },
                [this](double gamma) { platform.settings.Set("gamma", gamma); }});

    // Builds the reading function of a check box. The inner function keeps its own copy of the
    // name pointer, which stays valid after Init because string literals last as long as the
    // program.
    const auto is_on = [this](const char* setting) {
      return [this, setting] { return platform.settings[setting] != 0; };
    };
    const auto is_off = [this](const char* setting) {
      return [this, setting] { return platform.settings[setting] == 0; };
    };
    MakeCheck({"fullscreen", is_on("full_screen"), [this] { ToggleScreen("full_screen"); }});
    MakeCheck({"widescreen", is_on("wide_screen"), [this] { ToggleScreen("wide_screen"); }});
    // Ticked means that the setting is 0, so this box and the next one show the reverse of what is
    // stored.
    MakeCheck({"cursor", is_off("system_cursor"), [this] { Toggle("system_cursor"); }});
    MakeCheck({"perfmode", is_off("performance_mode"), [this] {
                 // The setting has to change before GameModes is told to update.
                 Toggle("performance_mode");
                 Get<GameModes>().UpdatePerformanceMode();
               }});
    // A phone has neither windows nor a pointer.
    for (const char* check : {"fullscreen_check", "cursor_check"})
      scene[ObjectName(check)].SetThere(!platform.phone.IsThere());

    MakeButton("button_gamemode", [this] { Get<Windows>().DialogWindowShow("gamemode", "options"); });
    MakeButton("button_credits", [this] {
      // Closing first also hides the energy panel before the journey starts.
      Close();
      Get<Travel>().GotoRoom("rm_credits", false);
    });
    MakeButton("button_left", [this] {
      Close();
      Get<Levels>().LevelSwitch("menu", "game");
    });
    MakeButton("button_center", [this] { Close(); });
    MakeButton("button_right", [this] { Close(); });
  }

  // Shows the phone's energy panel under this window's name; Close hides it with the same name, so
  // the two calls must stay paired.
  void Open(const std::string&, const Action&) override {
    platform.phone.PortWindow("energy_panel", "show", name);
  }

  // Whatever depends on the state of the game is set here and not in Init: the mode's name, the
  // version line and which buttons are there.
  void Fill() override {
    Window::Fill();
    Object& mode = scene["txt_dialog_options_button_gamemode_mode"];
    mode.text = std::string("str_dialog_") + mode_names[zt_global.gamemode];
    mode.visible = Get<GameModes>().CanBeChosen();
    scene["dialog_options_button_gamemode"].SetThere(mode.visible);
    const std::string engine = platform.version, &game = zt_global.project.version;
    // With game 1.2 and engine 9.0, a phone shows "1.2 9.0" and a computer "9.0/1.2".
    scene["txt_dialog_options_info"].param[0] =
        platform.phone.IsThere() ? game + " " + engine : engine + "/" + game;
    // Without the game mode button beside it, the credits button moves to position 0.
    if (!mode.visible) scene["dialog_options_button_credits"].pos_x = 0;
    // The credits need their room in this game, and they aren't offered while a video dialog is
    // active.
    scene["dialog_options_button_credits"].SetThere(hub.Find<Place>("rm_credits") &&
                                                    Get<int_dialog_video>().GetDialogVideoActive().empty());
    ShowButtons(hub.is_inmenunow);
  }

  void Close() override {
    platform.phone.PortWindow("energy_panel", "hide", name);
    Window::Close();
  }

 private:
  // The slider reads the volume from the settings but changes it through the sounds, both under
  // the mixer's name, which can differ from the slider's: "mus" moves "soundtrack".
  void AddVolume(const std::string& slider, const std::string& mixer, const std::string& channel = "",
                 const std::string& sample = "") {
    MakeSlider({slider, 0, 1, [this, mixer] { return platform.settings[mixer]; },
                [this, mixer](double volume) { platform.sounds.SetVolume(mixer, volume); }, channel, sample});
  }

  // Turns 0 into 1 and any other value into 0.
  void Toggle(const std::string& setting) { platform.settings.Set(setting, platform.settings[setting] == 0); }

  void ToggleScreen(const std::string& setting) {
    // Flips the named setting and keeps the other, as both modes are set together. With full
    // screen on and wide screen off, toggling "wide_screen" asks for true and true.
    const auto wanted = [&](const char* name) { return (platform.settings[name] != 0) != (name == setting); };
    platform.SetScreenMode(wanted("full_screen"), wanted("wide_screen"));
  }
};

template struct Registered<wnd_dialog_options, "wnd_dialog_options">;
