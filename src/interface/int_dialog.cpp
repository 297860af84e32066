/*
 * Fits a bubble to its text, puts it in place and fades it in. DialogShow may be called again
 * while it is open, which changes text, size and place.
 */
#include "interface/int_dialog.h"

void int_dialog::Init() {
  Get<Interface>().MakeButton({"obj_dialog_transpanent", [this] { DialogHide(); }});
}

void int_dialog::DialogShow(const std::string& text, Point at) {
  constexpr GridRule width{.border = 50, .min = 220, .max = 600},
      height{.border = 50, .min = 200, .max = 500};
  constexpr double corner = 79, middle = 2;
  const char* const written = "txt_int_dialog";
  scene[written].text = text;
  // Measured after the new text is set, since the frame is built from it.
  const Size words = scene.DrawSize(written);
  Get<Interface>().FrameGridSet(
      name, {width.SizeFor(words.w), height.SizeFor(words.h), corner, corner, middle, middle});
  scene[name].pos_x = at.x;
  scene[name].pos_y = at.y;
  if (GetState() == State::open) {  // with another text
    // The new text fades in from nothing, and no end is due, as the panel is open already.
    scene["obj_int_dialog_impl"].alp = 0;
    Fade(1, {});
  }
  Show();
}

void int_dialog::Fade(double to, Action end) {
  scene.Animate("obj_int_dialog_impl", &Properties::alp, {{fade_time, Ease::decelerate, to}}, std::move(end));
}

template struct Registered<int_dialog, "int_dialog">;
