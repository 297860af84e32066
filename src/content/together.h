#pragma once

#include <deque>

#include "content/steps.h"
#include "rules/progress.h"

// Events that open something together, in whatever order they come.
struct TogetherRecord {
  Names events;
  Name glow = {};        // the clip played when any of their places is pressed without its item
  Name glow_sound = {};  // for those that have none of their own
  Steps open = {};       // after the last of them: then the glow is gone
  Changes zone_after = {}, room_after = {};
  Steps then = {};
};

class Groups {
 public:
  explicit Groups(const Progress& progress) : progress_(progress) {}

  void Add(const TogetherRecord& group) { groups_.push_back(group); }
  std::deque<TogetherRecord>& All() { return groups_; }
  const TogetherRecord* Of(const std::string& event) const;       // none: it stands alone
  std::vector<std::string> With(const std::string& event) const;  // and the event itself
  // The group that is complete with this event, which may be about to happen.
  const TogetherRecord* CompletedBy(const std::string& event, bool happens_now = false) const;

 private:
  const Progress& progress_;
  std::deque<TogetherRecord> groups_;
};
