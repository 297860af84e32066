// The bus that carries progress: handlers wait in one queue until their place is on screen.
#include "shared/hub.h"

namespace {

constexpr int deepest_nesting = 100;

}  // namespace

void common::AddSubscriber(const std::string& event_name, Action func, const std::string& room_name) {
  subscribers_[event_name].push_back(std::make_shared<Subscriber>(Subscriber{room_name, std::move(func), event_name}));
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
  // A handler that raises its own event would otherwise never come to an end.
  if (handlers_running_ >= deepest_nesting) {
    platform.Log("Events are nested too deep at " + room_name + "; what waits runs later");
    return;
  }
  ++handlers_running_;
  for (size_t at = 0; at < event_queue_.size();) {
    const std::shared_ptr<Subscriber> subscriber = event_queue_[at];
    if (subscriber->room != room_name && subscriber->room != "instant") {
      ++at;
      continue;
    }
    event_queue_.erase(event_queue_.begin() + long(at));
    subscriber->queued = false;
    hub.last_called_event = subscriber->name;
    subscriber->func();
  }
  --handlers_running_;
}

void common::CallEventHandler(const std::string& event_name, const std::string& current_room) {
  AddSubscribersToQueue(event_name);
  if (!current_room.empty()) return CallRoomEventHandlers(current_room);
  const std::string shown = room.GetCurrent();
  for (const std::string& zone : std::vector(GetListSubRoom())) CallRoomEventHandlers(zone);
  CallRoomEventHandlers(shown);
}
