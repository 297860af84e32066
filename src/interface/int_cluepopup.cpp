/*
 * Shows a clue as a chain of notes cloned from one pattern. CluePopupShow stores what is asked
 * for, ShowAnim lights the clue and lets Grow build and move the notes, and Opened starts to take
 * presses. Press or SkipClick hides them, and Closed deletes the clones, runs the caller's end and
 * then a clue that has waited. The names of the clones come from clue_ and count_, so these must
 * not change while the notes are there.
 */
#include "interface/int_cluepopup.h"

#include <algorithm>
#include <cmath>

#include "interface/timing.h"
#include "shared/audio.h"

namespace {

constexpr char note[] = "obj_int_cluepopup", thread[] = "obj_int_cluepopup_arrow",
               catcher[] = "obj_int_cluepopup_click";
constexpr double light_time = 0.3;
constexpr double step_x = 30, step_y = 65, lowest = 600, thread_length = 32, above_clue = 55;

}  // namespace

void int_cluepopup::Init() {
  scene[catcher].event_mdown = [this] { Press(); };
}

void int_cluepopup::CluePopupShow(const std::string& clue, int count, Action end,
                                  std::optional<Point> start) {
  // The pointer is read now, before the call may be put off, because it can be elsewhere by the
  // time the notes grow.
  if (!start && !scene.Exists("spr_" + clue + "_popup_light")) start = platform.input().Position();
  // One clue can wait while the last one closes, and a later one takes its place. In any other
  // state but closed the call is dropped, and its end never runs.
  if (GetState() == State::closing) next_ = [=, this] { CluePopupShow(clue, count, end, start); };
  if (GetState() != State::closed) return;
  start_ = start;
  clue_ = clue;
  count_ = count;
  end_ = std::move(end);
  Show();
}

// Until they can all be read they can't be put away.
void int_cluepopup::SkipClick() {
  if (GetState() == State::open) Hide();
}

// From its first moment until it is gone nothing below takes a press.
void int_cluepopup::ShowAnim(Action end) {
  scene[name].input = true;
  if (!scene.Exists(Light())) return Grow(end);
  Get<Audio>().PlayAudio("sfx", "audio/aud_popup_clk");
  scene.Animate(Light(), &Properties::alp, {{light_time, Ease::linear, 1}});
  Get<Timing>().DelayFunc(light_time, [this, end = std::move(end)] { Grow(end); });
}

// Answers half the width of the widest.
double int_cluepopup::MakeNotes() {
  constexpr Size border{40, 0}, corner{129, 32}, middle{2, 2};
  double widest = 0;
  for (int i = 1; i <= count_; ++i) {
    // The first note has no thread, as no note comes before it.
    if (i > 1) scene.Clone(thread, Ending(i), name);
    scene.Clone(note, Ending(i), name);
    const std::string words = "txt_int_cluepopup" + Ending(i);
    scene[words].text = "pop_clue" + Ending(i);
    // A frame can't be narrower than its two corners and its middle, 260: a text of 200 gets 260,
    // one of 300 gets 340.
    const double width = std::max(scene.DrawSize(words).w + border.w, 2 * corner.w + middle.w);
    Get<Interface>().FrameGridSet(name + Ending(i), {width, 0, corner.w, corner.h, middle.w, middle.h});
    widest = std::max(widest, width);
  }
  return widest / 2;
}

void int_cluepopup::Grow(Action end) {
  constexpr double grow_time = 0.3, next_time = 0.5;
  // Keeps the whole row 20 inside the window. At a width of 1024, with three notes and a half of
  // 130, from.x stays between 150 and 784. The max below keeps clamp's bounds in order when the
  // notes are too wide to fit.
  const double half = MakeNotes(), edge = platform.ApplicationWidth() / 2 - 20;
  Point from = start_.value_or(scene.FieldPosition(Light()));
  from.x =
      std::clamp(from.x, 512 - edge + half, std::max(512 - edge + half, 512 + edge - half - step_x * count_));
  // Near the lower edge they stand above the clue.
  const double highest = lowest - 35 - step_y * count_;
  // With three notes highest is 370: a clue at 400 sends the start up to 150, one at 700 to 370.
  if (from.y > highest) from.y = std::min(highest, from.y - above_clue - step_y * count_);

  // Each note starts 0.5 s after the one before and grows from where that one ends. There must be
  // at least one note, since the last one carries the end.
  for (int i = 1; i <= count_; ++i) {
    const double begins = next_time * (i - 1), grown = begins + grow_time;
    const Point to{from.x + step_x, from.y + step_y};
    const std::string own = note + Ending(i), joining = thread + Ending(i);
    scene[own].active = scene[own].visible = true;
    // The key at 0 sets the start and the next one holds it until the note's turn.
    scene.Animate(own, pos_xy,
                  {{0, Ease::linear, from.x, from.y},
                   {begins, Ease::linear, from.x, from.y},
                   {grown, Ease::smooth, to.x, to.y}});
    scene.Animate(own, &Properties::alp,
                  {{0, Ease::linear, 0}, {begins, Ease::linear, 0}, {grown, Ease::smooth, 1}});
    // Its last key changes nothing but holds the track for 0.2 s more, so with three notes the end
    // comes at 1.5 s.
    scene.Animate(own, scale_xy,
                  {{0, Ease::linear, 0, 0},
                   {begins, Ease::linear, 0, 0},
                   {grown, Ease::smooth, 1, 1},
                   {begins + next_time, Ease::linear, 1, 1}},
                  i == count_ ? end : Action());
    // The thread from the note before follows it.
    scene[joining].alp = 1;
    scene[joining].pos_x = from.x;
    scene[joining].pos_y = from.y;
    scene[joining].ang = -std::atan2(step_y, step_x);
    // The thread is stretched to reach from one note to the next: about 71.6 over its own 32, or
    // 2.24.
    scene.Animate(joining, &Properties::scale_x,
                  {{0, Ease::linear, 0},
                   {begins, Ease::linear, 0},
                   {grown, Ease::smooth, std::hypot(step_x, step_y) / thread_length}});
    Get<Timing>().DelayFunc(begins, [this] { Get<Audio>().PlayAudio("sfx", "audio/aud_popup"); });
    from = to;
  }
}

// What can be taken looks out from under a note, and nobody presses it to put that away.
bool int_cluepopup::IsOverThing() const {
  const std::string below = platform.input().ReachedBelow(name, platform.input().Position());
  return scene[below].title.starts_with("inv_") || below.find("_collect") != below.npos;
}

void int_cluepopup::Press() {
  // Tested before the notes, because a thing may lie within the frame of one.
  if (IsOverThing()) return PressBeside();
  for (int i = 1; i <= count_; ++i)
    if (scene.IsAt(scene["grd_int_cluepopup" + Ending(i)], platform.input().Position())) return Hide();
  PressBeside();
}

void int_cluepopup::Opened() { scene[catcher].input = true; }

void int_cluepopup::HideAnim(Action end) {
  constexpr double note_time = 0.1;
  // The panel goes on blocking what is below, while the catcher is off, so a second press can't
  // reach Press during the fade.
  scene[name].input = true;
  scene[catcher].input = false;
  scene.Animate(Light(), &Properties::alp, {{note_time, Ease::linear, 0}});
  for (int i = 1; i <= count_; ++i) {
    const double begins = note_time * (i - 1);
    for (const char* part : {note, thread})
      scene.Animate(part + Ending(i), &Properties::alp,
                    {{begins, Ease::linear, 1}, {begins + note_time, Ease::smooth, 0}},
                    part == note && i == count_ ? end : Action());
    Get<Timing>().DelayFunc(begins, [this] { Get<Audio>().PlayAudio("sfx", "audio/aud_popup1"); });
  }
}

void int_cluepopup::Closed() {
  for (int i = 1; i <= count_; ++i)
    for (const char* part : {note, thread}) scene.Delete(part + Ending(i));
  // end_ is emptied before the call, so whatever the end stores there anew is kept.
  if (const Action end = std::exchange(end_, nullptr)) end();
  const Action next = std::exchange(next_, nullptr);
  if (next && scene["zt_level_internal"].input) next();  // or the player is on his way elsewhere
}

template struct Registered<int_cluepopup, "int_cluepopup">;
