// A new player's name, typed on the keyboard or pressed on the screen. The first player can't do without one.
#include "interface/window.h"
#include "interface/windows.h"
#include "platform/strings.h"
#include "rules/saves.h"
#include "shared/audio.h"

namespace {

constexpr char field[] = "ted_dialog_addprofile", keyboard[] = "wnd_dialog_addprofile_keyboard";

}  // namespace

// Serves both the first player, who must give a name, and later ones, who may turn back. IsFirst
// tells the two apart by whether the list of players is empty.
class wnd_dialog_addprofile : public Window {
 public:
  using Window::Window;

  void Init() override {
    for (const std::string& key : scene.Children(keyboard))
      Get<Interface>().MakeButton({key, [this, key] { Tap(key); }});
    scene[field].event_enter = [this] { Add(); };
    MakeButton("button_left", [this] { Add(); });
    MakeButton("button_center", [this] { Add(); });
    MakeButton("button_right", [this] { Close(); });
  }

  void Open(const std::string&, const Action&) override {
    platform.phone.Analytics("ShowWindowName", {});
    scene[field].text = platform.strings["str_profile_first"];
    // The suggested name starts out marked, which Tap treats like an empty field: the first letter
    // becomes a capital.
    scene[field].marked = true;
    platform.input().SetFocus(field);
    ShowButtons(IsFirst());
  }

  // Does nothing while there is no player, so button_right can't dismiss the window then.
  void Close() override {
    if (!IsFirst()) Window::Close();
  }

 private:
  bool IsFirst() const { return platform.profiles.List().empty(); }

  void Tap(const std::string& key) {
    Get<Audio>().PlayAudio("sfx", "audio/aud_enter_name");
    scene.Animate(
        key, color_rgb,
        {{0, Ease::linear, 1, 1, 1}, {0.15, Ease::linear, 0.6, 0.6, 0.6}, {0.3, Ease::linear, 1, 1, 1}});
    Input& input = platform.input();
    // The letter is what follows the last underscore: a key ending in "_q" types "q", and one
    // ending in "_backspace" deletes.
    const std::string letter = key.substr(key.rfind('_') + 1);
    if (letter == "backspace") return input.Backspace();
    const Object& name = scene[field];
    input.Type(name.marked || name.text.empty() ? UpperCase(letter) : letter);
  }

  void Add() {
    // Spaces round the name don't count, so a field of spaces is refused as empty. Both checks
    // return before anything is added, and the window stays open.
    const std::string name = Saves::ProfileNameTrim(scene[field].text);
    if (name.empty()) return Get<Windows>().Tell("emptyfield");
    for (const Profiles::Player& other : platform.profiles.List())
      if (UpperCase(other.name) == UpperCase(name)) return Get<Windows>().Tell("existprofile");
    const int player = platform.profiles.Add(name);
    if (player) Get<Saves>().ProfileSet(player);
    platform.phone.Analytics("EnterName", {});
    // The base method is called directly, because the window's own Close would keep it open if
    // adding failed and the list were still empty.
    Window::Close();
    if (!player) Get<Windows>().Tell("nosave");
  }
};

template struct Registered<wnd_dialog_addprofile, "wnd_dialog_addprofile">;
