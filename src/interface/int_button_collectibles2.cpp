/*
 * Announces a count with the old number on it and, once the notice is open, rolls the digits that
 * differ to the new one. ShowCount keeps the new count in pieces_, from which Opened works out
 * which digits roll.
 */
#include "interface/int_button_collectibles2.h"

#include <array>

#include "shared/audio.h"

namespace {

constexpr char digits[] = "obj_int_button_collectibles2_frame_";
// From the right: its number, and what it counts in.
constexpr std::array digits_and_units = {std::pair{1, 1}, std::pair{2, 10}};

std::string TextOf(int place) { return "txt_int_button_collectibles2_digit_" + std::to_string(place); }

}  // namespace

void int_button_collectibles2::Init() {
  Notice::Init();
  Get<Interface>().MakeButton({"obj_int_button_collectibles2_other", [this] { Hide(); }});
}

void int_button_collectibles2::ShowCount(int pieces, int all) {
  Announce([=, this] {
    pieces_ = pieces;
    scene["txt_int_button_collectibles2_all"].param[0] = std::to_string(all);
    // Writes the number as it was before this find: for 10 pieces, 9 at place 1 and 0 at place 2.
    for (const auto& [place, unit] : digits_and_units)
      scene[TextOf(place)].text = std::to_string((pieces - 1) / unit % 10);
  });
}

// The number goes up when the piece has come in.
void int_button_collectibles2::Opened() {
  Notice::Opened();
  Get<Audio>().PlayAudio("sfx", "audio/aud_change_nomber");
  // From 9 to 10 both digits roll, from 10 to 11 just the right one.
  for (const auto& [place, unit] : digits_and_units)
    if (const int digit = pieces_ / unit % 10; digit != (pieces_ - 1) / unit % 10) Roll(place, digit);
}

void int_button_collectibles2::Roll(int place, int digit) {
  const std::string frame = digits + std::to_string(place);
  scene.Animate("spr_int_button_collectibles2_roll_" + std::to_string(place), &Properties::alp,
                {{0.1, Ease::smooth, 1}, {0.4, Ease::linear, 1}, {0.5, Ease::smooth, 0}});
  // The digit is exchanged while its frame is squeezed flat, so nobody sees it jump.
  scene.Animate(frame, &Properties::scale_y, {{0.25, Ease::smooth, 0}}, [=, this] {
    scene[TextOf(place)].text = std::to_string(digit);
    scene.Animate(frame, &Properties::scale_y, {{0.15, Ease::linear, 1.3}, {0.3, Ease::linear, 1}});
  });
}

template struct Registered<int_button_collectibles2, "int_button_collectibles2">;
