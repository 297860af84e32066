/*
 * Messages stand in a deque whose front is the one being told. TellFirst asks again until the
 * screen is free, then shows the panel or passes on. Closing it leads through Closed to GoOn,
 * which drops the front and starts the next; a message that is to come again stays at the front,
 * and its end has not run yet.
 */
#include "interface/queue_panel.h"

#include <algorithm>

#include "interface/timing.h"
#include "interface/widgets.h"

void QueuePanel::Tell(std::function<bool()> fill, Action end) {
  if (!IsAdded()) {
    if (end) end();
    return;
  }
  messages_.push_back({std::move(fill), std::move(end)});
  if (messages_.size() == 1) TellFirst();
}

void QueuePanel::TellFirst() {
  if (MustWait()) return Get<Timing>().DelayFunc(0.3, [this] { TellFirst(); }, name);
  if (messages_.front().fill())
    Show();
  else
    GoOn();
}

void QueuePanel::MakeRoom(bool at_once) {
  if (at_once) HasBeenRead() ? Hide() : ComeAgain();
}

// What took the screen may lead to something else that does, such as a talk to a film: so it must be gone.
bool QueuePanel::MustWait() const {
  return Get<Interface>().IsPlaceHidden() ||
         std::ranges::any_of(ChapterWidgets(), [this](const WidgetRow& widget) {
           const Object* shown = scene.Find(std::string(widget.name) + "_impl");
           return (widget.use & takes_screen) && shown && shown->visible;
         });
}

void QueuePanel::ComeAgain() {
  if (!IsThere()) return;
  comes_again_ = true;
  Hide();
}

void QueuePanel::Closed() { std::exchange(comes_again_, false) ? TellFirst() : GoOn(); }

void QueuePanel::GoOn() {
  // Moved out first, since pop_front destroys the message. It runs last, so that a Tell made from
  // it meets a queue that has already moved on.
  const Action end = std::move(messages_.front().end);
  messages_.pop_front();
  if (!messages_.empty()) TellFirst();
  if (end) end();
}
