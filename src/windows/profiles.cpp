// Who is playing: up to five players, each with a story of his own. Folders that were put together can hold
// more.
#include <algorithm>

#include "interface/window.h"
#include "interface/windows.h"
#include "rules/saves.h"

namespace {

constexpr int most_players = 5;  // also that are seen at once

}  // namespace

// Shows the list of players through a fixed set of slots that can be scrolled, with one player
// marked. Players are remembered by number and turned into places in the list by Place, since
// places shift when somebody is deleted. Fill reads the list anew and settles the mark, while Show
// only redraws what is already read. Choosing a name moves just the mark; the left button makes
// that player the current one.
class wnd_dialog_profile : public Window {
 public:
  using Window::Window;

  void Init() override {
    for (int slot = 0; slot < most_players; ++slot)
      MakeButton("names_" + std::to_string(slot + 1), [this, slot] {
        // No check of the index is needed here, because Show takes input away from the slots past
        // the end of the list. first_ is read at the press, so the same slot serves other players
        // after scrolling.
        marked_ = players_[size_t(first_ + slot)].number;
        Show();
      });
    for (const auto& [arrow, way] : {std::pair{"up", -1}, {"down", 1}})
      MakeButton(arrow, [this, way] {
        // May step over either end for a moment; Show brings it back into range before it is used.
        first_ += way;
        Show();
      });
    MakeButton("button_left", [this] {
      Close();
      if (marked_ != platform.profiles.CurrentNumber()) Get<Saves>().ProfileSet(marked_);
    });
    MakeButton("button_center", [this] { Get<Windows>().DialogWindowShow("addprofile"); });
    MakeButton("button_right", [this] {
      const std::string& name = players_[size_t(Place(marked_))].name;
      // The number is copied when the question is put, so the answer concerns that player even if
      // the mark has moved since.
      Get<Windows>().Ask("delprofile " + name, [this, marked = marked_] { Delete(marked); });
    });
  }

  // Forgets who was playing, so that the next Fill sees a change and marks the current player.
  void Open(const std::string&, const Action&) override { playing_ = 0; }

  void Fill() override {
    players_ = platform.profiles.List();
    const int current = platform.profiles.CurrentNumber();
    // The mark survives a refill unless the current player has changed or the marked one is gone.
    // With 2 playing and 4 marked, 4 stays marked; once 4 is deleted, the mark returns to 2.
    if (std::exchange(playing_, current) != current || Place(marked_) == int(players_.size()))
      marked_ = current;
    // Scrolls no farther than needed to show the mark: at place 6 the first seen must be 2 to 6,
    // so 0 becomes 2. The lower bound can be negative, which Show mends.
    first_ = std::clamp(first_, Place(marked_) - most_players + 1, Place(marked_));
    Show();

    const auto enable = [this](const char* button, bool can_be_used) {
      Object& object = scene[button];
      object.input = can_be_used;
      object.color_r = object.color_g = object.color_b = can_be_used ? 1 : 0.5;
    };
    enable("dialog_profile_button_center", players_.size() < most_players);
    enable("dialog_profile_button_right", !players_.empty());
  }

 private:
  int Place(int player) const {
    // Gives the size of the list if nobody has that number.
    return int(std::ranges::find(players_, player, &Profiles::Player::number) - players_.begin());
  }

  void Show() {
    const int count = int(players_.size()), last_first = std::max(0, count - most_players);
    // Seven players can be scrolled by two; five or fewer cannot be scrolled.
    first_ = std::clamp(first_, 0, last_first);
    Object& mark = scene["spr_dialog_profile_current_name"];
    // Hidden first, because the marked player may be scrolled out of sight and no slot would then
    // switch it off.
    mark.visible = false;
    for (int slot = 0; slot < most_players; ++slot) {
      const std::string name = "dialog_profile_names_" + std::to_string(slot + 1);
      const bool is_used = first_ + slot < count;
      scene["txt_" + name].text = is_used ? players_[size_t(first_ + slot)].name : "";
      scene[name].input = is_used;
      if (first_ + slot != Place(marked_)) continue;
      mark.visible = true;
      mark.pos_y = scene[name].pos_y;
    }
    scene["dialog_profile_up"].SetThere(first_ > 0);
    scene["dialog_profile_down"].SetThere(first_ < last_first);
  }

  void Delete(int player) {
    Get<Saves>().ProfileDelete(player);
    // The list has to be read again before it is asked whether anybody is left.
    Fill();
    if (players_.empty()) Get<Windows>().DialogWindowShow("addprofile");
  }

  std::vector<Profiles::Player> players_;
  int first_ = 0;                 // that is seen
  int playing_ = 0, marked_ = 0;  // their numbers
};

template struct Registered<wnd_dialog_profile, "wnd_dialog_profile">;
