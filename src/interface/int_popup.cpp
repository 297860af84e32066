/*
 * Shows a text in a small frame near the pointer: a name after wait_time, or something told at
 * once and for told_time. state_ says which of the two is coming or shown, and both use the same
 * timer. Each move of the pointer goes through Follow, which moves a name along or hides what no
 * longer fits.
 */
#include "interface/int_popup.h"

namespace {

constexpr char popup[] = "obj_int_popup_impl", popup_frame[] = "grd_int_popup",
               popup_text[] = "txt_int_popup", popup_timer[] = "tmr_int_popup_show";
constexpr double wait_time = 0.35, unfold_time = 0.2, told_time = 2;
constexpr double popup_gap = 8, pointer_size = 32, largest_thing = 200;

}  // namespace

void int_popup::Init() {
  scene.Attach(popup_timer, InterfaceWidget_Top_Name);
  platform.input().event_move = [this] { Follow(); };
}

// Things without event_menter count as nothing, so moving between two of them changes nothing for
// Follow.
std::string int_popup::PointedAt() const {
  const Object* thing = scene.Find(platform.input().Hovered());
  return thing && thing->event_menter ? thing->name : "";
}

void int_popup::PopupShow(const std::string& text, const std::array<std::string, 5>& param) {
  PopupHide();
  thing_ = PointedAt();
  state_ = State::name_coming;
  scene.Arm(popup_timer, wait_time, [=, this] { Appear(State::name, text, param); });
}

void int_popup::PopupTell(const std::string& text, const std::array<std::string, 5>& param) {
  const bool names_thing = state_ == State::name_coming || state_ == State::name;
  // A name that is coming or shown goes first as long as the pointer isn't lifted.
  if (names_thing && !platform.input().IsLifted()) return;
  // The same text told again doesn't unfold anew; only its time starts from the beginning.
  if (!IsShown() || scene[popup_text].text != text) Appear(State::told, text, param);
  state_ = State::told;
  scene.Arm(popup_timer, told_time, [this] { PopupHide(); });
}

// The upper and the lower edge of what it must not cover: the pointer, and the thing below it if that is
// small.
std::pair<double, double> int_popup::Covered(Point pointer) const {
  const double top = pointer.y - popup_gap, bottom = pointer.y + pointer_size;
  const Object* thing = scene.Find(platform.input().Hovered());
  const std::optional<Rect> area = thing ? scene.PressRect(*thing) : std::nullopt;
  if (!area) return {top, bottom};
  const Matrix space = scene.FieldMatrix(*thing);
  // Both edges are mapped into the space of the screen at the middle of the thing. Taking the
  // least and the greatest below works even if the thing is turned upside down.
  const double upper = space.Map({area->x + area->w / 2, area->y}).y;
  const double lower = space.Map({area->x + area->w / 2, area->y + area->h}).y;
  if (std::abs(lower - upper) > largest_thing) return {top, bottom};
  return {std::min({top, upper, lower}), std::max({bottom, upper, lower})};
}

// Above it, or below it where the upper edge of the screen is near.
Point int_popup::PlaceFor(Point pointer, Size size) const {
  // Keeps a gap of 8 at both sides, around the middle at 512. With a width of 1024 and a text
  // frame of 200, half is 404, and the centre stays between 108 and 916.
  const double half = platform.ApplicationWidth() / 2 - size.w / 2 - popup_gap;
  const auto [top, bottom] = Covered(pointer);
  // With the pointer at 100, nothing below it and a height of 60, top is 92 and 24 is left above,
  // so the centre lies at 54. With the pointer at 70 it would be -6, and the centre goes below, to
  // 140.
  const bool fits_above = top - popup_gap - size.h > 0;
  return {std::clamp(pointer.x, 512 - half, 512 + half),
          fits_above ? top - popup_gap - size.h / 2 : bottom + popup_gap + size.h / 2};
}

void int_popup::Appear(State state, const std::string& text, const std::array<std::string, 5>& param) {
  state_ = state;
  scene[popup_text].text = text;
  scene[popup_text].param = param;
  scene[popup].active = scene[popup].visible = true;
  constexpr Size border{46, 20}, corner{62, 31}, middle{8, 2};
  // Measured only now, because the size depends on the text and the parameters set above.
  const Size words = scene.DrawSize(popup_text);
  size_ = {words.w + border.w, words.h + border.h};
  Get<Interface>().FrameGridSet("int_popup", {size_.w, size_.h, corner.w, corner.h, middle.w, middle.h});
  scene.Animate(popup, &Properties::alp, {{0, Ease::linear, 0}, {unfold_time, Ease::accelerate, 1}});
  scene.Animate(popup, scale_xy, {{0, Ease::linear, 0, 0}, {unfold_time, Ease::accelerate, 1, 1}});
  PutAtPointer();
}

void int_popup::Follow() {
  const Point pointer = platform.input().Position();
  const std::string pointed = PointedAt();
  const bool is_other = std::exchange(thing_, pointed) != pointed;
  // What was told stays until the pointer itself comes to something else.
  const bool has_come_there = !pointed.empty() && pointer != Point{scene[popup].pos_x, scene[popup].pos_y};
  // The popup still stands where the pointer was when it was placed. A thing that slides under a
  // resting pointer therefore doesn't end what is told.
  if (is_other && (state_ != State::told || has_come_there)) return PopupHide();
  if (state_ == State::name) PutAtPointer();
}

// It grows out of it.
void int_popup::PutAtPointer() {
  const Point pointer = platform.input().Position();
  const Point place = PlaceFor(pointer, size_);
  scene[popup].pos_x = pointer.x;
  scene[popup].pos_y = pointer.y;
  // The popup itself stands at the pointer, and only its parts are moved away from it. So scaling
  // starts from the pointer.
  for (const char* part : {popup_frame, popup_text}) {
    scene[part].pos_x = place.x - pointer.x;
    scene[part].pos_y = place.y - pointer.y;
  }
}

void int_popup::PopupHide() {
  scene.Stop(popup_timer);
  // Has to be asked before state_ changes. A name that was only coming has nothing to fold up.
  const bool was_shown = IsShown();
  state_ = State::away;
  if (!was_shown) return;
  scene.Animate(popup, scale_xy, {{unfold_time, Ease::decelerate, 0, 0}});
  scene.Animate(popup, &Properties::alp, {{unfold_time, Ease::decelerate, 0}},
                [this] { scene[popup].active = scene[popup].visible = false; });
}

// It may stand still from now on.
void int_popup::MakeRoom(bool at_once) {
  PopupHide();
  if (at_once) scene[popup].visible = false;
}

template struct Registered<int_popup, "int_popup">;
