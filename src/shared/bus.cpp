#include "shared/bus.h"

namespace {

constexpr int most_runs = 100;

}  // namespace

void Bus::AddSubscriber(const std::string& event_name, Action func, const std::string& place,
                        std::shared_ptr<const bool> is_in_use) {
  subscribers_[event_name].push_back(
      std::make_shared<Subscriber>(Subscriber{event_name, place, std::move(func), std::move(is_in_use)}));
}

void Bus::AddSubscribersToQueue(const std::string& event_name) {
  const auto listed = subscribers_.find(event_name);
  if (listed == subscribers_.end()) return;
  for (const auto& subscriber : listed->second) {
    if (subscriber->queued) continue;
    subscriber->queued = true;
    event_queue_.push_back(subscriber);
  }
}

void Bus::CallRoomEventHandlers(const std::string& place) {
  ++walks_;
  for (size_t at = 0; at < event_queue_.size(); ++at) {
    const std::shared_ptr<Subscriber> subscriber = event_queue_[at];
    if (!subscriber || (subscriber->place != place && subscriber->place != "instant")) continue;
    // A handler that raises its own event would never come to an end: it is left for the next event.
    if (runs_[subscriber.get()] == most_runs) continue;
    if (++runs_[subscriber.get()] == most_runs)
      LogTrace("The event " + subscriber->event + " raises itself without end");
    event_queue_[at] = nullptr;  // and not erased: a walk that this one runs in would lose its place
    subscriber->queued = false;
    if (subscriber->is_in_use && !*subscriber->is_in_use) continue;
    last_called_event = subscriber->event;
    subscriber->func();
  }
  if (--walks_ > 0) return;
  runs_.clear();
  std::erase(event_queue_, nullptr);
}

void Bus::CallEventHandler(const std::string& event_name, const std::string& place) {
  AddSubscribersToQueue(event_name);
  if (!place.empty()) return CallRoomEventHandlers(place);
  for (const std::string& shown : get_places_shown()) CallRoomEventHandlers(shown);
}
