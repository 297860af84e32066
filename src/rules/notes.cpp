/*
 * Zooms a small note sprite up into its big picture and back again. NoteSet wires presses on both
 * sprites to NoteScale, which starts the animations; NoteMoved finishes the job when they end, and
 * runs what was left for after the reading. The name in opened_note_ is the shared state: it is
 * set as soon as opening begins and cleared only when closing has ended, or by NoteScaleClose at
 * once, which is how NoteMoved can tell that an opening was cut short.
 */
#include "rules/notes.h"

#include <algorithm>

#include "interface/int_lock.h"
#include "interface/int_popup.h"
#include "rules/hint_marks.h"
#include "rules/remarks.h"
#include "shared/audio.h"
#include "shared/cursors.h"
#include "shared/names.h"

namespace {

constexpr double note_zoom_time = 0.3;

std::string Big(const std::string& note) { return "spr_" + GetObjectName(note) + "_big"; }
std::string Dark(const std::string& note) { return "spr_" + GetObjectName(note) + "_dark"; }

// The look of a note at rest: small sprite and its shadow shown, big picture and dark layer
// transparent. The big picture's input must go off too, since opening gives it a press area far
// beyond itself.
void PutBack(Scene& scene, const std::string& note) {
  scene[note].alp = scene[note + "_shadow"].alp = 1;
  scene[Big(note)].alp = scene[Dark(note)].alp = 0;
  scene[Big(note)].input = false;
}

}  // namespace

void Notes::NoteSet(const std::string& note, Action when_read) {
  when_read_[note] = std::move(when_read);
  for (const std::string& sprite : {note, Big(note)}) {
    scene[sprite].event_menter = [this] { Get<Cursors>().SetCursor(CURSOR_LOUPE); };
    scene[sprite].event_mleave = [this] { Get<Cursors>().SetCursor(CURSOR_DEFAULT); };
  }
  scene[note].event_mdown = [this, note] { NoteScale({.event = "open", .source_name = note}); };
  Object& big = scene[Big(note)];
  big.alp = scene[Dark(note)].alp = 0;
  big.input = false;
  big.event_mdown = [this, note] { NoteScale({.event = "close", .source_name = note}); };
}

// Takes the first child of the big picture that has input and a press handler; "" when no note is
// open.
std::string Notes::WhatToPress() const {
  if (NoteIsClose()) return "";
  for (const std::string& lying : scene.Children(Big(opened_note_)))
    if (scene[lying].input && scene[lying].event_mdown) return lying;
  return Big(opened_note_);
}

void Notes::NoteScale(const NoteEvent& event) {
  platform.messages.Send("Command_Level_ResetZoomHO");
  Get<int_popup>().PopupHide();
  const std::string note = event.source_name, big = Big(note);
  const bool opens = event.event == "open";
  // WhatToPress still speaks of the open note here, as a closing keeps opened_note_ until
  // NoteMoved.
  const std::vector<std::string> shown = Get<HintMarks>().GetShown();
  if (!opens && std::ranges::count(shown, WhatToPress()))
    Get<HintMarks>().DeleteHintFx();  // it asked for that
  const Point open_place{scene[big].pos_x, scene[big].pos_y};
  // The big picture grows from the small one, seen from where the big one hangs.
  const Point small_place = scene.PositionIn(note, scene.Parent(big));
  if (opens) {
    opened_note_ = note;
    // Closing ends at this point, so a caller can send the note somewhere other than its small
    // sprite by giving pos.
    note_return_ = event.pos.value_or(small_place);
    Object& picture = scene[big];
    picture.active = picture.input = true;
    picture.inputrect = Rect{-1000, -1000, 2000, 2000};  // a press anywhere closes it again
  }
  const bool head = note.find("_head") != std::string::npos;
  Get<Audio>().PlayAudio("sfx", opens ? (head ? "audio/aud_zoom_in_zz" : "audio/aud_paperzoom")
                                      : (head ? "audio/aud_zoom_out_zz" : "audio/aud_paperzoom_out"));

  const auto fade = [&](const std::string& object, double from, double to) {
    scene.Animate(object, &Properties::alp, {{0, Ease::linear, from}, {note_zoom_time, Ease::linear, to}});
  };
  fade(note, opens ? 1 : 0, opens ? 0 : 1);
  fade(note + "_shadow", opens ? 1 : 0, opens ? 0 : 1);
  fade(Dark(note), opens ? 0 : 1, opens ? 1 : 0);

  const Point from = opens ? small_place : open_place, to = opens ? open_place : note_return_;
  // These are the start and end values for scale and opacity: 0 to 1 on opening, 1 to 0 on
  // closing.
  const double small = opens ? 0 : 1, large = opens ? 1 : 0;
  scene.Animate(big, pos_xy, {{0, Ease::smooth, from.x, from.y}, {note_zoom_time, Ease::smooth, to.x, to.y}});
  scene.Animate(big, scale_xy,
                {{0, Ease::smooth, small, small}, {note_zoom_time, Ease::smooth, large, large}});
  // Only this one of the animations carries the callback, so NoteMoved runs once. The event is
  // copied, as the caller's may be gone by then.
  scene.Animate(big, &Properties::alp, {{0, Ease::smooth, small}, {note_zoom_time, Ease::smooth, large}},
                [this, event, open_place, lock = Get<int_lock>().Hold()] { NoteMoved(event, open_place); });
}

void Notes::NoteMoved(const NoteEvent& event, Point open_place) {
  const std::string note = event.source_name;
  // A note whose place was left while it opened lies closed.
  if (event.event == "open" && opened_note_ == note) {
    if (event.need_bbt) Get<Remarks>().ShowBbt("bbt_" + GetObjectName(note));
  } else {
    PutBack(scene, note);
    Object& big = scene[Big(note)];
    big.active = false;
    // Closing has moved the big picture to the small one; the next opening reads its target from
    // here, so it must hang in its old place again.
    big.pos_x = open_place.x;
    big.pos_y = open_place.y;
    if (opened_note_ == note) opened_note_.clear();
    if (const Action& read = when_read_[note]) read();
  }
  if (event.func_after) event.func_after();
}

void Notes::Close() {
  if (!NoteIsClose()) NoteScale({.event = "close", .source_name = opened_note_});
}

// Skips the animation, when_read and func_after. The name is cleared first, so that an opening
// still under way ends in the closing branch of NoteMoved.
void Notes::NoteScaleClose(const std::string& note) {
  if (note.empty() || note != opened_note_) return;
  opened_note_.clear();
  scene[note].input = true;
  PutBack(scene, note);
}
