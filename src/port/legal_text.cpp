// The terms of use, or what happens with the player's data: a page that is pushed up and down.
#include <algorithm>

#include "port/port_window.h"

namespace {

// The knob that is seen and the area that is dragged are two objects; Scroll brings them together.
constexpr char page[] = "txt_dialog_privacy", knob[] = "spr_dialog_privacy_scroll_button",
               knob_area[] = "obj_dialog_privacy_scroll_button";
constexpr double shown_height = 530, space_below = 100;
constexpr double knob_top = 22, knob_way = 498;

}  // namespace

class wnd_dialog_privacy : public PortWindow {
 public:
  using PortWindow::PortWindow;

  void Init() override {
    MakeButton("button_close", [this] { Close(); });
    MakeDrag("obj_dialog_privacy_drag", [this](double by) { Scroll(by); });
    // The page runs against the knob: pushing it by 53 moves the page up by a tenth of
    // hidden_height_. The last call changes nothing on the page, but sets the area back on the
    // knob.
    MakeDrag(
        knob_area, [this](double by) { Scroll(-by * hidden_height_ / shown_height); }, [this] { Scroll(0); });
  }

  // "terms" or "policy"; without a word the one that was read last.
  void Open(const std::string& text, const Action&) override {
    platform.phone.PortWindow("drag_mode", "0");
    if (!text.empty()) text_ = text;
    scene["txt_dialog_privacy_title"].text = UpperCase(platform.strings["str_" + text_ + "_title"]);
    scene[page].text = "str_port_" + text_;
    scene[page].param = {platform.strings["str_port_" + text_ + "_supplies"],
                         platform.strings["str_port_" + text_ + "_buying"]};
    scene[page].pos_y = 0;
    // Measured only once text and parameters are in. A page 900 high hides 900 + 100 - 530 = 470;
    // one of 400 hides nothing and can't be pushed.
    hidden_height_ = std::max(0.0, scene.DrawSize(page).h + space_below - shown_height);
    Scroll(0);
  }

  void Close() override {
    // Undoes what Open told the phone, so every way of closing has to come through here.
    platform.phone.PortWindow("drag_mode", "1");
    PortWindow::Close();
  }

 private:
  void Scroll(double by) {
    // pos_y runs from 0 at the top to -hidden_height_ at the end. With 470 hidden and y at -235,
    // the knob stands at 22 + 0.5 * 498 = 271.
    const double y = std::clamp(scene[page].pos_y + by, -hidden_height_, 0.0);
    scene[page].pos_y = y;
    scene[knob].pos_y = knob_top + (hidden_height_ > 0 ? -y / hidden_height_ * knob_way : 0);
    // While the area itself is dragged it is left alone.
    if (platform.input().Dragged() != knob_area) scene[knob_area].pos_y = scene[knob].pos_y;
  }

  std::string text_ = "policy";
  double hidden_height_ = 0;
};

template struct Registered<wnd_dialog_privacy, "wnd_dialog_privacy">;
