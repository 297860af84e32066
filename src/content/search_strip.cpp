/*
 * Keeps the row of silhouettes in a scene. Make must come first, as it notes where the slots lie;
 * MoveUp then fills them from the left with the tasks that remain, and Shows asks that same row,
 * which is empty until then.
 */
#include "content/search_strip.h"

#include <algorithm>

Strip::Strip(StoryPlace& place, const std::string& search, const Names& tasks, int seen)
    : place_(place), search_(search), tasks_(tasks.begin(), tasks.end()), seen_(size_t(seen)) {}

std::string Strip::Silhouette(const std::string& task) const {
  return "spr_" + search_ + "_task" + (task.starts_with("obj") ? task.substr(3) : "_" + task);
}

void Strip::Make() {
  for (const std::string& task : tasks_) {
    place_.props.Need(Kind::sprite, Silhouette(task), "small");
    slots_.push_back(place_.scene[Silhouette(task)].pos_x);
  }
}

void Strip::MoveUp(const std::set<std::string>& gone, double seconds) {
  row_ = tasks_;
  std::erase_if(row_, [&](const std::string& task) { return gone.contains(task); });
  for (size_t slot = 0; slot < row_.size(); ++slot)
    place_.scene.Animate(Silhouette(row_[slot]), &Properties::pos_x, {{seconds, Ease::smooth, slots_[slot]}});
}

bool Strip::Shows(const std::string& task) const {
  // A task that is not in the row gets row_.size() as its index, which is never below the minimum,
  // so it is not shown.
  return size_t(std::ranges::find(row_, task) - row_.begin()) < std::min(seen_, row_.size());
}
