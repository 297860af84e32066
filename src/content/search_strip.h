// The list of a scene as a strip of silhouettes: "spr_<search>_task_1" stands for "obj_1", and "..._task_hat"
// for "hat". Some are seen at a time, and only what they show can be found. What is found leaves the strip,
// and the rest moves up.
#pragma once

#include "content/story_place.h"

class Strip {
 public:
  Strip(StoryPlace& place, const std::string& search, const Names& tasks, int seen);

  std::string Silhouette(const std::string& task) const;
  void Make();
  void MoveUp(const std::set<std::string>& gone, double seconds = 0.6);  // the tasks that have left it
  bool Shows(const std::string& task) const;

 private:
  StoryPlace& place_;
  const std::string search_;
  const std::vector<std::string> tasks_;
  const size_t seen_;
  std::vector<double> slots_;     // from the left
  std::vector<std::string> row_;  // the tasks that are left
};
