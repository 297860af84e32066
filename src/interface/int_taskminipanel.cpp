/*
 * Places a small list panel at the side of a zone, sized to its lines, and fades it in and out.
 * PutBeside attaches it to the zone and remembers width_ and beside_, from which WideScreenUpdate
 * works out the position again when needed. Closed gives it back to its usual parent.
 */
#include "interface/int_taskminipanel.h"

#include <algorithm>

namespace {

constexpr char mini_panel[] = "int_taskminipanel_impl", slide[] = "obj_int_taskminipanel_slide";

}  // namespace

void int_taskminipanel::PutBeside(const std::string& zone, Point at, Size size, size_t lines,
                                  bool has_words) {
  constexpr Size corner{63, 67}, middle{4, 4};
  constexpr double line_height = 36, border = 60, most_height = 500;
  constexpr double above_frame = 110, over_frame = 20;
  scene.Attach(name, zone);
  scene[name].pos_z = above_frame;
  scene[slide].pos_y = at.y;
  width_ = std::max(size.w, has_words ? 160.0 : 134.0);
  // Without a given point it stands to the right of the zone and overlaps it by 20: a zone of 400
  // and a width of 160 give 260.
  beside_ = at == Point() ? (scene.DrawSize(zone).w + width_) / 2 - over_frame : at.x;
  WideScreenUpdate();
  // Five lines give 5 * 36 + 60 = 240. From 13 lines on, the limit of 500 applies.
  const double height = size.h > 0 ? size.h : line_height * double(lines) + border;
  Get<Interface>().FrameGridSet(
      name, {width_, std::min(height, most_height), corner.w, corner.h, middle.w, middle.h});
}

// On a narrow one it covers the frame of its zone rather than lie partly outside.
void int_taskminipanel::WideScreenUpdate() {
  constexpr double margin = 6;
  // On a screen of 1024, a panel of 160 goes no further right than 426, which leaves a margin of
  // 6.
  scene[slide].pos_x = std::min(beside_, (platform.ApplicationWidth() - width_) / 2 - margin);
}

void int_taskminipanel::ShowAnim(Action end) {
  scene.Animate(mini_panel, &Properties::pos_x, {{0, Ease::linear, -50}, {0.2, Ease::decelerate, 0}});
  scene.Animate(name, &Properties::alp, {{0.2, Ease::linear, 1}}, std::move(end));
}

// The picture of what was found last shrinks before.
void int_taskminipanel::HideAnim(Action end) {
  scene.Animate(name, &Properties::alp,
                {{picture_shrink_time, Ease::linear, 1}, {picture_shrink_time + 0.1, Ease::linear, 0}},
                std::move(end));
}

void int_taskminipanel::Closed() {
  TaskList::Closed();
  scene[name].alp = 0;
  scene.Attach(name, Parent());
}

template struct Registered<int_taskminipanel, "int_taskminipanel">;
