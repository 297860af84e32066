#include "console/review.h"

#include <algorithm>
#include <cmath>

#include "shared/cursors.h"

namespace {

constexpr char review[] = "obj_cheater_review", caption[] = "txt_cheater_review",
               timer[] = "tmr_cheater_review";
constexpr double mark_size = 64, gap = 36;
constexpr Size note_size{300, 40};

std::string NameOf(const char* part, int number) {
  return std::string(part) + "_cheater_review_" + std::to_string(number);
}

}  // namespace

bool Review::IsOn() const { return scene().Exists(review); }

void Review::ReviewMode() {
  if (IsOn()) {
    Finish();
    scene().Delete(caption);
    platform_.messages.Send("Event_Level_CheaterSaveScreenshot");
    platform_.input().EndDrag();  // of a mark, that hides the pointer
    game_.hub->Get<Cursors>().ShowCursor(CURSOR_DEFAULT);
    scene().Delete(review);
    scene()["zt_application"].active = true;  // also when the picture could not be saved
    return;
  }
  scene()["zt_application"].active = false;
  Object& area = scene().Create(Kind::plain, review);
  area.inputrect = Rect{-1000, -1000, 3000, 3000};
  area.pos_z = 2e5;  // above the console's corner
  area.event_mdown = [this] { Mark(); };
  scene().Attach(review, "zt_root");

  Object& text = scene().Create(Kind::text, caption);
  text.disprawtext = true;
  text.text = "Review: press to pin a note, F12 saves the picture";
  text.outline = 2;
  text.pos_x = 512;
  text.pos_y = 744;
  scene().Attach(caption, review);
  scene().Animate(caption, &Properties::alp,
                  {{0, Ease::smooth, 0.5}, {1.5, Ease::smooth, 1}, {3, Ease::smooth, 0.5}}, {},
                  {.loop = true});
}

void Review::Mark() {
  if (is_writing_) return Write();
  is_writing_ = true;
  const int number = ++count_;
  const Point at = platform_.input().Position();
  const auto add = [&](const char* part, const char* look, double x, Size size) -> Object& {
    Object& object = scene().Create(Kind::sprite, NameOf(part, number));
    object.look = look;
    object.pos_x = x;
    object.pos_y = at.y;
    object.draw_width = size.w;
    object.draw_height = size.h;
    object.event_dragstart = [this] { game_.hub->Get<Cursors>().ShowCursor(CURSOR_NULL); };
    object.event_drag = [this, number] { LayLink(number); };
    object.event_drop = [this, number](const Event& event) {
      const Point there = scene().FieldPosition(event.sender);
      scene()[event.sender].pos_x = there.x;
      scene()[event.sender].pos_y = there.y;
      LayLink(number);
      game_.hub->Get<Cursors>().ShowCursor(CURSOR_DEFAULT);
    };
    scene().Attach(object.name, review);
    return object;
  };
  Object& link = add("lnk", "white", at.x, {1, 4});
  link.color_g = link.color_b = 0.1;
  add("spr", "highlight", at.x, {mark_size, mark_size});
  scene().Animate(NameOf("spr", number), color_rgb,
                  {{0, Ease::smooth, 1, 0, 0}, {0.3, Ease::smooth, 1, 1, 1}, {0.6, Ease::smooth, 1, 0, 0}},
                  {}, {.loop = true});
  const double way = (note_size.w / 2 + gap) * (at.x > 512 ? -1 : 1);
  Object& paper = add("bck", "white", at.x + way, note_size);
  paper.input = true;  // or nothing could be written on it
  paper.event_mdown = [this] { Write(); };

  Object& note = scene().Create(Kind::entry, NameOf("ted", number));
  note.disprawtext = true;
  note.font = {0, 0, 0};
  note.fontsize = 18;
  note.maxwidth = note_size.w - 20;
  note.event_enter = [this] { Finish(); };
  scene().Attach(note.name, paper.name);
  scene().Create(Kind::timer, timer);
  scene().Attach(timer, review);
  Write();
  LayLink(number);
  Grow();
}

void Review::Write() {
  if (is_writing_) platform_.input().SetFocus(NameOf("ted", count_));
}

// The paper, with what is written on it.
void Review::Grow() {
  const double text = scene().DrawSize(NameOf("ted", count_)).h;
  scene()[NameOf("bck", count_)].draw_height = std::max(note_size.h, text + 16);
  scene().Arm(timer, 0.1, [this] { Grow(); });
}

void Review::Finish() {
  if (!std::exchange(is_writing_, false)) return;
  scene().Delete(timer);
  platform_.input().SetFocus("");
  if (scene()[NameOf("ted", count_)].text.empty()) {
    for (const char* part : {"lnk", "spr", "bck"}) scene().Delete(NameOf(part, count_));
    return;
  }
  scene().Animate(NameOf("spr", count_), color_rgb, {{0.3, Ease::smooth, 1, 0, 0}});
  scene()[NameOf("ted", count_)].input = false;
  for (const char* part : {"spr", "bck"}) {
    Object& object = scene()[NameOf(part, count_)];
    object.input = object.drag = true;
  }
}

void Review::SizeMark(double by) {
  const std::string mark = platform_.input().Dragged();
  if (!mark.starts_with("spr_cheater_review_")) return;
  Object& object = scene()[mark];
  object.scale_x = object.scale_y = object.scale_x + by;
}

// From the edge of the mark to its note, which lies over the end.
void Review::LayLink(int number) {
  const std::string mark = NameOf("spr", number);
  const Point from = scene().FieldPosition(mark), to = scene().FieldPosition(NameOf("bck", number));
  const double angle = std::atan2(to.y - from.y, to.x - from.x), edge = mark_size / 2 * scene()[mark].scale_x;
  const double length = std::max(0.0, std::hypot(to.x - from.x, to.y - from.y) - edge);
  Object& link = scene()[NameOf("lnk", number)];
  link.ang = -angle;
  link.draw_width = length;
  link.pos_x = to.x - std::cos(angle) * length / 2;
  link.pos_y = to.y - std::sin(angle) * length / 2;
}
