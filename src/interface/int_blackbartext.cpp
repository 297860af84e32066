#include "interface/int_blackbartext.h"

#include <algorithm>

#include "interface/int_dialog_task.h"
#include "interface/int_lock.h"
#include "interface/timing.h"

void int_blackbartext::Init() {
  Get<Interface>().MakeButton({"obj_int_blackbartext_transpanent", [this] {
                                 if (GetState() == State::open) BBTHide();
                               }});
  // ... or else it would seem to be the answer to that press.
  platform.input().event_unanswered = [this] {
    if (HasBeenRead() && !Get<int_lock>().IsLocked()) BBTHide();
  };
}

void int_blackbartext::BBTShow(const std::string& text) {
  scene.Delete("tmr_int_blackbartext");
  if (IsThere() && !HasBeenRead() && scene["txt_int_blackbartext"].text == text)
    return;  // what it speaks of was pressed twice
  const bool is_free = GetState() == State::closed || (GetState() == State::closing && next_.empty());
  if (is_free) {
    scene["txt_int_blackbartext"].text = text;
    Show();
  } else {
    next_ = text;
    Hide();
  }
}

void int_blackbartext::BBTHide() {
  next_.clear();
  Hide();
}

bool int_blackbartext::HasItsTime() const {
  const std::string& remark = platform.strings[scene["txt_int_blackbartext"].text];
  // A task's card that has come with it is read first.
  const double time = std::min(TimeInState(), Get<int_dialog_task>().TimeInState());
  const bool is_read = HasBeenRead() && time >= letter_time * double(remark.size());
  return GetState() != State::closed && !is_read;
}

void int_blackbartext::PutAside() { IsBeingRead() ? GoAfter(shortest_time) : BBTHide(); }

void int_blackbartext::LetBeRead() {
  if (!HasItsTime()) return PutAside();
  constexpr double noticing = 1.5;  // the eyes were on the place that closes
  const double reading = letter_time * double(platform.strings[scene["txt_int_blackbartext"].text].size());
  GoAfter(std::max(shortest_time, noticing + reading - TimeInState()));
}

void int_blackbartext::GoAfter(double seconds) {
  const double at = platform.GameTime() + seconds;
  if (scene.Exists("tmr_int_blackbartext") && goes_at_ <= at) return;  // it goes already
  goes_at_ = at;
  Get<Timing>().DelayFunc(seconds, [this] { BBTHide(); }, name, "tmr_int_blackbartext");
}

void int_blackbartext::Closed() {
  if (next_.empty()) return;
  const bool is_left = scene.Exists("tmr_int_blackbartext");
  BBTShow(std::exchange(next_, ""));
  if (is_left) PutAside();
}

// What lies below the bar isn't meant while it moves, either.
void int_blackbartext::Slide(double to, Action end) {
  scene[name].input = true;
  scene.Animate("obj_int_blackbartext", &Properties::pos_y, {{0.3, Ease::smooth, to}}, std::move(end));
}

template struct Registered<int_blackbartext, "int_blackbartext">;
