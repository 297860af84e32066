/*
 * Draws four rows of keys at the foot of the screen as plates and passes what is pressed on to the
 * platform's input. Two flags, one for digits and one for shift, choose among four layouts. Toggle
 * resets both, then closes the keyboard if it is there or opens it; Press sends a key on or flips
 * a flag, and Draw builds all plates anew after a flag has changed.
 */
#include "console/keyboard.h"

#include <sstream>

namespace {

constexpr char keyboard[] = "cheater_keyboard";
constexpr double key_width = 66, key_height = 44, top = 768 - 4 * key_height;

// Keys of more than one letter do something else than write their name.
constexpr const char* letters[] = {"q w e r t y u i o p back", "a s d f g h j k l",
                                   "shift z x c v b n m enter", "123 , space ."};
// Rows are split at blanks, so a blank can't stand for itself and is written as the word space.
// Each layout has 11, 9, 9 and 4 keys in its rows, so the keys keep their places when the layout
// changes.
constexpr const char* capitals[] = {"Q W E R T Y U I O P back", "A S D F G H J K L",
                                    "shift Z X C V B N M enter", "123 , space ."};
constexpr const char* digits[] = {"1 2 3 4 5 6 7 8 9 0 back", "# / { } ( ) * : \"",
                                  "shift [ ] + = - _ ; enter", "abc , space ."};
constexpr const char* more_signs[] = {"1 2 3 4 5 6 7 8 9 0 back", "# \\ { } ( ) * : '",
                                      "shift [ ] + = - _ ; enter", "abc , space ."};

}  // namespace

void Keyboard::Toggle() {
  has_digits_ = is_shifted_ = false;
  if (platform_.scene().Exists(keyboard)) return platform_.scene().Delete(keyboard);
  Draw();
}

void Keyboard::Draw() {
  Scene& scene = platform_.scene();
  scene.Create(Kind::plain, keyboard).pos_z = 10;  // over the list
  scene.Attach(keyboard, "cheater");
  const auto& layout = has_digits_ ? (is_shifted_ ? more_signs : digits) : is_shifted_ ? capitals : letters;
  for (int row = 0; row < 4; ++row) {
    std::istringstream keys(layout[row]);
    // Eleven keys of 66 make 726, which leaves 149 on either side of a width of 1024. Each further
    // row begins a quarter of a key, 16.5, more to the right.
    double x = 149 + row * key_width / 4;
    int column = 0;
    for (std::string key; keys >> key; ++column) {
      const double width = key == "space" ? 5 * key_width : key_width;
      const std::string name = "key_" + std::to_string(row) + "_" + std::to_string(column);
      PutPlate(game_, keyboard,
               {.name = name,
                .area = {x, top + row * key_height, width, key_height},
                .text = key,
                .press = [this, key, plate = "spr_cheater_" + name] { Press(key, plate); },
                .colour = {0.9, 0.9, 1},
                .fontsize = 22});
      x += width;
    }
  }
}

void Keyboard::Press(const std::string& key, const std::string& plate) {
  platform_.sounds.Play("sfx", "assets/audio/aud_click_menu");
  platform_.scene().Animate(
      plate, color_rgb,
      {{0, Ease::linear, 1, 1, 1}, {0.15, Ease::linear, 0.6, 0.6, 0.6}, {0.3, Ease::linear, 1, 1, 1}});
  Input& input = platform_.input();
  if (key == "back") return input.Backspace();
  if (key == "enter") return input.Enter();
  if (key == "shift") {
    is_shifted_ = !is_shifted_;
  } else if (key == "abc" || key == "123") {
    has_digits_ = !has_digits_;
    is_shifted_ = false;
  } else {
    input.Type(key == "space" ? " " : key);
    // Without shift the layout stays as it is, so nothing has to be drawn again.
    if (!is_shifted_) return;
    is_shifted_ = false;  // it holds for one letter
  }
  // Both parameters may refer to strings held by the pressed plate, which is replaced here, so
  // nothing may read them afterwards.
  Draw();
}
