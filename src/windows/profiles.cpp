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
      MakeButton("names_" + std::to_string(slot + 1), [this, slot] { Mark(names_[slot]); });
    MakeButton("button_left", [this] {
      Close();
      if (marked_ != platform.profiles.Current()) Get<Saves>().ProfileSet(marked_);
    });
    MakeButton("button_center", [this] { Get<Windows>().DialogWindowShow("addprofile"); });
    MakeButton("button_right", [this] {
      Get<Windows>().Ask("delprofile " + marked_, [this, marked = marked_] { Delete(marked); });
    });
  }

  void Open(const std::string&, const Action&) override { playing_.clear(); }

  void Fill() override {
    names_ = platform.profiles.List();
    names_.resize(most_profiles);
    for (size_t slot = 0; slot < most_profiles; ++slot) {
      scene["txt_dialog_profile_names_" + std::to_string(slot + 1)].text = names_[slot];
      scene["dialog_profile_names_" + std::to_string(slot + 1)].input = !names_[slot].empty();
    }
    const std::string current = platform.profiles.Current();
    const bool is_other = std::exchange(playing_, current) != current;
    Mark(is_other || std::ranges::find(names_, marked_) == names_.end() ? current : marked_);

    Object& add = scene["dialog_profile_button_center"];
    add.input = names_.back().empty();
    add.color_r = add.color_g = add.color_b = add.input ? 1 : 0.5;
  }

 private:
  void Mark(const std::string& profile) {
    marked_ = profile;
    const auto listed = std::ranges::find(names_, profile);
    const size_t slot = listed == names_.end() ? 0 : size_t(listed - names_.begin());
    scene["spr_dialog_profile_current_name"].pos_y =
        scene["dialog_profile_names_" + std::to_string(slot + 1)].pos_y;
  }

  void Delete(const std::string& profile) {
    Get<Saves>().ProfileDelete(profile);
    Fill();
    if (names_.front().empty()) Get<Windows>().DialogWindowShow("addprofile");
  }

  std::vector<std::string> names_ = std::vector<std::string>(most_profiles);  // "": a free slot
  std::string playing_, marked_;
};

template struct Registered<wnd_dialog_profile, "wnd_dialog_profile">;
