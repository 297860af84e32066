/*
 * Looks up which events belong together and whether such a group is complete, from the groups in
 * memory and the player's progress.
 */
#include "content/together.h"

#include <algorithm>

const TogetherRecord* Groups::Of(const std::string& event) const {
  for (const TogetherRecord& group : groups_)
    if (std::ranges::find(group.events, event, &Name::text) != group.events.end()) return &group;
  return nullptr;
}

std::vector<std::string> Groups::With(const std::string& event) const {
  const TogetherRecord* group = Of(event);
  if (!group) return {event};
  return {group->events.begin(), group->events.end()};
}

const TogetherRecord* Groups::CompletedBy(const std::string& event, bool happens_now) const {
  const TogetherRecord* group = Of(event);
  const bool is_complete = group && std::ranges::all_of(group->events, [&](const Name& each) {
                             // With a group {a, b} and only a done, CompletedBy("b") gives
                             // nullptr, but CompletedBy("b", true) gives the group.
                             return (happens_now && each == event) || progress_.IsEventDone(each);
                           });
  return is_complete ? group : nullptr;
}
