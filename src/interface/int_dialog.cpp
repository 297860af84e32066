#include "interface/int_dialog.h"

namespace {

constexpr GridRule width{.border = 50, .min = 220, .max = 600}, height{.border = 50, .min = 200, .max = 500};
constexpr double corner_size = 79, middle_size = 2;

}  // namespace

void int_dialog::Init() {
  scene[name].input = false;
  Get<interface>().MakeButton({"obj_dialog_transpanent", [this] { DialogHide(); }});
}

void int_dialog::DialogShow(const std::string& text, Point at) {
  const char* const written = "txt_int_dialog";
  scene[written].text = text;
  const Size words = scene.DrawSize(written);
  Get<interface>().FrameGridSet(name, {width.SizeFor(words.w), height.SizeFor(words.h), corner_size,
                                       corner_size, middle_size, middle_size});
  scene[name].pos_x = at.x;
  scene[name].pos_y = at.y;
  if (GetState() == State::open) Fade(0, 1, {});
  Show();
}

void int_dialog::Fade(double from, double to, Action end) {
  scene.Animate("obj_int_dialog_impl", &Properties::alp,
                {{0, Ease::linear, from}, {0.3, Ease::decelerate, to}}, std::move(end));
}

template struct Registered<int_dialog, "int_dialog">;
