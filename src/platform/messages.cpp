/*
 * Keeps receivers by message id; Send calls them in the order they subscribed, all filling one
 * answer, and a cancelled one is emptied at once but leaves the list only at the next Send of its
 * id.
 */
#include "platform/messages.h"

#include <algorithm>

void Messages::Subscription::Cancel() {
  if (subscriber_) subscriber_->receiver = nullptr;
  subscriber_.reset();
}

Messages::Subscription Messages::Subscribe(const std::string& id, Receiver receiver) {
  Subscription subscription;
  subscription.subscriber_ = std::make_shared<Subscriber>(std::move(receiver));
  subscribers_[id].push_back(subscription.subscriber_);
  return subscription;
}

bool Messages::IsHeard(const std::string& id) const {
  const auto listed = subscribers_.find(id);
  return listed != subscribers_.end() &&
         std::ranges::any_of(listed->second, [](const auto& subscriber) { return !!subscriber->receiver; });
}

Record Messages::Send(const std::string& id, const Record& fields) {
  auto& listed = subscribers_[id];
  std::erase_if(listed, [](const auto& subscriber) { return !subscriber->receiver; });
  // A receiver may subscribe or cancel while it runs, so the loop walks a copy.
  const auto now = listed;
  Record answer;
  for (const auto& subscriber : now)
    if (const Receiver receiver = subscriber->receiver) receiver(fields, answer);
  return answer;
}
