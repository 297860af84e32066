/*
 * Slides a card with a task in from the left edge and back out. ShowCard hands the texts to Tell;
 * once the card lies open, GoSoon arms a timer that hides one that came by itself, while one that
 * was called for gets no timer. HideAnim stops the timer, whichever way the card leaves.
 */
#include "interface/int_dialog_task.h"

#include "shared/audio.h"

namespace {

constexpr double reading_time = 6;
constexpr char card[] = "obj_int_dialog_task";
constexpr double card_hidden_x = -200, card_shown_x = 183, card_time = 0.6;

}  // namespace

void int_dialog_task::Init() {
  scene.Create(Kind::timer, "tmr_int_dialog_task");
  scene.Attach("tmr_int_dialog_task", name);
  scene[card].pos_x = card_hidden_x;
  scene[card].event_mdown = [this] { Hide(); };
}

void int_dialog_task::ShowCard(const std::string& task, const std::string& state, Action end) {
  // Asked before Tell, which may already show the new card: afterwards IsShown could mean that
  // one, and Hide would send it away.
  const bool is_in_the_way = IsShown(), is_called_for = state == "current_task";
  Tell(
      [=, this] {
        scene["txt_int_dialog_task_header"].text = "str_dialog_task_header_" + state;
        scene["txt_int_dialog_task_description"].text = "str_dialog_task_" + task;
        comes_by_itself_ = !is_called_for;
        reading_time_ = reading_time;
        return true;
      },
      std::move(end));
  if (is_in_the_way) Hide();
}

// One that came by itself may not have been read yet.
void int_dialog_task::MakeRoom(bool at_once) {
  if (at_once || !comes_by_itself_) return QueuePanel::MakeRoom(true);
  // A card still sliding in gets the short time when Opened calls GoSoon; one already open has its
  // timer armed again here.
  reading_time_ = shortest_time;
  if (GetState() == State::open) GoSoon();
}

bool int_dialog_task::HasBeenRead() const { return !comes_by_itself_ || QueuePanel::HasBeenRead(); }

// A window may open at the same event.
bool int_dialog_task::MustWait() const {
  return QueuePanel::MustWait() || Get<Interface>().GetIntShown() == "int_window";
}

void int_dialog_task::ShowAnim(Action end) {
  Get<Audio>().PlayAudio("sfx", "audio/aud_current_task");
  Get<Audio>().PlayAudio("sfx", "audio/aud_achievement_show");
  scene.Animate(card, &Properties::pos_x, {{card_time, Ease::decelerate, card_shown_x}}, std::move(end));
}

void int_dialog_task::GoSoon() {
  if (comes_by_itself_) scene.Arm("tmr_int_dialog_task", reading_time_, [this] { Hide(); });
}

void int_dialog_task::HideAnim(Action end) {
  // A timer left running could hide the next card too early.
  scene.Stop("tmr_int_dialog_task");
  Get<Audio>().PlayAudio("sfx", "audio/aud_achievement_hide");
  scene.Animate(card, &Properties::pos_x, {{card_time, Ease::accelerate, card_hidden_x}}, std::move(end));
}

template struct Registered<int_dialog_task, "int_dialog_task">;
