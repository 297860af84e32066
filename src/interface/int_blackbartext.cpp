#include "interface/int_blackbartext.h"

#include "interface/int_lock.h"

namespace {

constexpr double unread_time = 1.3;  // from its first moment

}  // namespace

void int_blackbartext::Init() {
  Get<interface>().MakeButton({"obj_int_blackbartext_transpanent", [this] { BBTHide(); }});
  // ... or else it would seem to be the answer to that press.
  platform.input().event_unanswered = [this] {
    if (GetState() == State::open && !IsUnread() && !Get<int_lock>().IsLocked()) BBTHide();
  };
}

// A quick hand presses on while it comes.
bool int_blackbartext::IsUnread() const {
  const bool is_there = GetState() == State::opening || GetState() == State::open;
  return is_there && platform.GameTime() - came_at_ < unread_time;
}

void int_blackbartext::BBTShow(const std::string& text) {
  if (IsUnread() && scene["txt_int_blackbartext"].text == text) return;
  const bool is_free = GetState() == State::closed || (GetState() == State::closing && next_.empty());
  if (is_free) {
    scene["txt_int_blackbartext"].text = text;
    came_at_ = platform.GameTime();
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

void int_blackbartext::Closed() {
  if (!next_.empty()) BBTShow(std::exchange(next_, ""));
}

void int_blackbartext::Slide(double to, Action end) {
  scene.Animate("obj_int_blackbartext", &Properties::pos_y, {{0.3, Ease::smooth, to}}, std::move(end));
}

template struct Registered<int_blackbartext, "int_blackbartext">;
