// The bus that carries progress: handlers wait in one queue until their place is on screen.
#include "shared/hub.h"

namespace {

constexpr int most_runs = 100;

}  // namespace

void common::AddSubscriber(const std::string& event_name, Action func, const std::string& room_name) {
  subscribers_[event_name].push_back(
      std::make_shared<Subscriber>(Subscriber{room_name, std::move(func), event_name}));
}

void common::AddSubscribersToQueue(const std::string& event_name) {
  const auto listed = subscribers_.find(event_name);
  if (listed == subscribers_.end()) return;
  for (const auto& subscriber : listed->second) {
    if (subscriber->queued) continue;
    subscriber->queued = true;
    event_queue_.push_back(subscriber);
  }
}

void common::CallRoomEventHandlers(const std::string& room_name) {
  ++walks_;
  for (size_t at = 0; at < event_queue_.size();) {
    const std::shared_ptr<Subscriber> subscriber = event_queue_[at];
    // A handler that raises its own event would never come to an end: it is left for the next event.
    const bool is_here = subscriber->room == room_name || subscriber->room == "instant";
    if (!is_here || runs_[subscriber.get()] == most_runs) {
      ++at;
      continue;
    }
    if (++runs_[subscriber.get()] == most_runs)
      cmn.LogTrace("The event " + subscriber->name + " raises itself without end");
    event_queue_.erase(event_queue_.begin() + long(at));
    subscriber->queued = false;
    hub.last_called_event = subscriber->name;
    subscriber->func();
  }
  if (--walks_ == 0) runs_.clear();
}

void common::CallEventHandler(const std::string& event_name, const std::string& current_room) {
  AddSubscribersToQueue(event_name);
  if (!current_room.empty()) return CallRoomEventHandlers(current_room);
  const std::string shown = room.GetCurrent();
  for (const std::string& zone : GetListSubRoom()) CallRoomEventHandlers(zone);
  CallRoomEventHandlers(shown);
}
