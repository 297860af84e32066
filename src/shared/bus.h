// The bus that carries progress: what an event changes waits in one queue until its place is on screen.
#pragma once

#include <map>
#include <memory>

#include "shared/hub.h"

class Bus : public Module {
 public:
  using Module::Module;

  // `is_in_use` turns false when the one who subscribed is gone.
  void AddSubscriber(const std::string& event_name, Action func, const std::string& place = "instant",
                     std::shared_ptr<const bool> is_in_use = {});
  void AddSubscribersToQueue(const std::string& event_name);
  // Runs what waits for the place, or else for all that is on the screen.
  void CallEventHandler(const std::string& event_name, const std::string& place = "");
  void CallRoomEventHandlers(const std::string& place);

  std::function<std::vector<std::string>()> get_places_shown;  // told by who leads from one to the next
  std::string last_called_event;

 private:
  struct Subscriber {
    std::string event, place;
    Action func;
    std::shared_ptr<const bool> is_in_use;
    bool queued = false;
  };

  std::map<std::string, std::vector<std::shared_ptr<Subscriber>>> subscribers_;
  std::vector<std::shared_ptr<Subscriber>> event_queue_;
  int walks_ = 0;                          // through the queue, one inside the other
  std::map<const Subscriber*, int> runs_;  // of each, since the outermost walk began
};
