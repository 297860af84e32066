/*
 * Keeps a stack of open windows, open_, whose last entry takes the input, and animates each as it
 * comes and goes. DialogWindowShow finds or loads a window, lets it fill itself and passes it to
 * WindowShow; WindowHide takes it off and gives layer, light and input to the one below. Messages
 * wait in messages_ and use the same path one at a time, since they share one window. The stack is
 * changed before pause and layer are worked out, because both read it.
 */
#include "interface/windows.h"

#include <algorithm>

#include "interface/int_dialog_video.h"
#include "interface/int_pause.h"
#include "interface/int_popup.h"
#include "interface/window.h"
#include "shared/audio.h"

namespace {

constexpr char message_window[] = "wnd_dialog_common";
constexpr char backdrop[] = "spr_int_window_blackback", message_timer[] = "tmr_int_window_message";
constexpr double window_time = 0.3;
constexpr double above_energy = 410;  // from there up

}  // namespace

void Windows::Init() {
  scene.Attach(backdrop, name);
  scene[backdrop].pos_z = -1;
  // The depth that the scene gave; TakeLayer counts from it each time, so its offsets don't add
  // up.
  layer_ = scene[name].pos_z;
  scene.Create(Kind::timer, message_timer);
  scene.Attach(message_timer, Parent());
  platform.input().event_enter = [this] {
    Window* top = hub.Find<Window>(Top());
    if (top && scene[Top()].input && !platform.input().IsTooSoon(name)) top->Enter();
  };
}

void Windows::DialogWindowShow(const std::string& dialog, const std::string& param, const Action& then,
                               bool is_answer) {
  if (!IsAdded()) return;
  const std::string object = "wnd_dialog_" + dialog;
  Window* window = hub.Find<Window>(object);
  if (!window) {
    // On first use the module is loaded and gets its Init; later calls find it in the hub.
    window = dynamic_cast<Window*>(hub.Load(object, "assets/interface"));
    if (!window) return LogTrace("There is no window " + dialog);
    window->Init();
  }
  if (!is_answer) platform.input().ChangesByItself(name, window_time);
  window->Open(param, then);
  window->Fill();
  // Does nothing for a window that is open already: it keeps its place in the stack.
  WindowShow(object, is_answer ? Get<Interface>().PointerOrMiddle() : middle);
}

void Windows::Say(const Message& message) {
  // The text is what tells messages apart: a second one with a waiting text is dropped, together
  // with its actions.
  if (std::ranges::find(messages_, message.text, &Message::text) != messages_.end()) return;
  messages_.push_back(message);
  SayNext();
}

bool Windows::IsTimeToRead() const {
  return scene["zt_interface_internal"].input && Get<int_dialog_video>().GetDialogVideoActive().empty();
}

void Windows::SayNext() {
  // A question passes the messages that wait for a quiet moment, even those said before it.
  const auto next =
      std::ranges::find_if(messages_, [this](const Message& message) { return message.yes || CanTell(); });
  if (next != messages_.end() && !IsOpen(message_window)) {
    // A copy, because erasing destroys the entry while its actions are still to run.
    const Message message = *next;
    messages_.erase(next);
    DialogWindowShow("common", message.text, message.yes, message.is_answer);
    read_ = message.read;
    if (message.told) message.told();
  }
  // Asked again every 0.3 seconds while something waits; that is how the end of a film or a closed
  // message is noticed.
  if (!messages_.empty()) scene.Arm(message_timer, 0.3, [this] { SayNext(); });
}

bool Windows::IsOpen(const std::string& object) const {
  return std::ranges::find(open_, object, &Open::object) != open_.end();
}

void Windows::WindowShow(const std::string& object, Point from, Point at) {
  if (!IsAdded() || IsOpen(object)) return;
  if (!scene.Exists(object)) return platform.Log("mistake in " + object + ".xml: there is no " + object);
  platform.input().EndDrag();
  Get<int_popup>().MakeRoom(true);
  Get<Interface>().AddIntToList(name);
  Get<Audio>().PlayAudio("sfx", "audio/aud_dialogwindow_open");
  if (open_.empty()) {
    scene[backdrop].SetThere(true);
    scene.Animate(backdrop, &Properties::alp, {{window_time, Ease::linear, 0.6}});
  } else {
    scene[Top()].input = false;
    Shade(Top(), 0.5);
  }
  // The shading above needed the old Top(); its end, 0.3 seconds later, must find the new one.
  open_.push_back({object, from});
  PauseLevel();
  TakeLayer();
  scene.Attach(object, name);
  scene[object].input = false;
  Shade(object, 1);
  scene.Animate(object, pos_xy, {{0, Ease::linear, from.x, from.y}, {window_time, Ease::linear, at.x, at.y}});
  scene.Animate(object, scale_xy, {{0, Ease::linear, 0, 0}, {window_time, Ease::linear, 1, 1}});
  // Unseen for the first half of window_time, so it first shows at about half its size.
  scene.Animate(
      object, &Properties::alp,
      {{0, Ease::linear, 0}, {window_time / 2, Ease::linear, 0}, {window_time, Ease::decelerate, 1}});
}

void Windows::WindowHide(const std::string& object) {
  const auto open = std::ranges::find(open_, object, &Open::object);
  if (open == open_.end()) return;
  // Both are read before the erase, after which the entry is gone and Top() is another.
  const Point back = open->from;
  const bool was_top = object == Top();
  open_.erase(open);
  PauseLevel();
  Get<Interface>().RemoveIntFromList(name);
  Get<Audio>().PlayAudio("sfx", "audio/aud_dialogwindow_close");
  platform.input().EndDrag();
  scene[object].input = false;
  scene.Animate(object, pos_xy, {{window_time, Ease::linear, back.x, back.y}},
                [=, this] { scene.Detach(object); });
  scene.Animate(object, scale_xy, {{window_time, Ease::linear, 0, 0}});
  scene.Animate(object, &Properties::alp, {{window_time / 2, Ease::accelerate, 0}});
  if (open_.empty()) {
    scene.Animate(backdrop, &Properties::alp, {{window_time, Ease::linear, 0}},
                  [this] { scene[backdrop].SetThere(false); });
  } else if (was_top) {
    TakeLayer();
    Shade(Top(), 1);
    if (Window* below = hub.Find<Window>(Top())) below->Fill();
  }
  // Emptied before the call: the action may show the next message, which sets read_ anew.
  const Action read = object == message_window ? std::exchange(read_, nullptr) : nullptr;
  if (read) read();
}

// Nothing comes or goes unseen below them. Only the menu's street goes on raining.
void Windows::PauseLevel() { Get<int_pause>().PauseLevel(name, !open_.empty() && !hub.is_inmenunow); }

void Windows::TakeLayer() {
  const Window* top = hub.Find<Window>(Top());
  // With layer_ at 0 the widget stands at 410, or at 0 under a window with shows_energy.
  scene[name].pos_z = layer_ + (top && top->shows_energy ? 0 : above_energy);
}

// The one on top takes input as soon as it is bright.
void Windows::Shade(const std::string& object, double light) {
  scene.Animate(object, color_rgb, {{window_time, Ease::linear, light, light, light}},
                [=, this] { scene[object].input = object == Top(); });
}

void Windows::SkipClick() {
  if (Window* window = hub.Find<Window>(Top()))
    window->Close();
  else
    WindowHide(Top());
}

template struct Registered<Windows, "int_window">;
