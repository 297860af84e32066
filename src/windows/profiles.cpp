// Who is playing: up to five players, each with a story of his own.
#include <algorithm>

#include "interface/window.h"
#include "interface/windows.h"
#include "rules/saves.h"

namespace {

constexpr size_t most_profiles = 5;

}  // namespace

class wnd_dialog_profile : public Window {
 public:
  using Window::Window;

  void Init() override {
    for (size_t slot = 0; slot < most_profiles; ++slot)
      MakeButton("names_" + std::to_string(slot + 1), [this, slot] { Choose(slot); });
    MakeButton("button_left", [this] {
      Close();
      if (Chosen() != platform.profiles.Current()) Get<Saves>().ProfileSet(Chosen());
    });
    MakeButton("button_center", [this] { Get<Windows>().DialogWindowShow("addprofile"); });
    MakeButton("button_right", [this] { Get<Windows>().Ask("delprofile", [this] { Delete(); }); });
  }

  void Fill() override {
    names_ = platform.profiles.List();
    names_.resize(most_profiles);
    for (size_t slot = 0; slot < most_profiles; ++slot) {
      scene["txt_dialog_profile_names_" + std::to_string(slot + 1)].text = names_[slot];
      scene["dialog_profile_names_" + std::to_string(slot + 1)].input = !names_[slot].empty();
    }
    const auto current = std::ranges::find(names_, platform.profiles.Current());
    Choose(current == names_.end() ? 0 : size_t(current - names_.begin()));

    Object& add = scene["dialog_profile_button_center"];
    add.input = names_.back().empty();
    add.color_r = add.color_g = add.color_b = add.input ? 1 : 0.5;
  }

 private:
  const std::string& Chosen() const { return names_[chosen_]; }

  void Choose(size_t slot) {
    chosen_ = slot;
    scene["spr_dialog_profile_current_name"].pos_y =
        scene["dialog_profile_names_" + std::to_string(slot + 1)].pos_y;
  }

  void Delete() {
    Get<Saves>().ProfileDelete(Chosen());
    Fill();
    if (names_.front().empty()) Get<Windows>().DialogWindowShow("addprofile");
  }

  std::vector<std::string> names_ = std::vector<std::string>(most_profiles);  // "": a free slot
  size_t chosen_ = 0;
};

template struct Registered<wnd_dialog_profile, "wnd_dialog_profile">;
