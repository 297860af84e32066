// Things that are found one after the other, as the search's own panel asks for them. Every second one lacks
// something. The thing found before it gives that: it lies in the panel as "spr_<search>_obj_2_icon", beside
// the question where it belongs, and is dragged to "obj_<search>_use_obj_2".
#pragma once

#include "content/search.h"
#include "content/story_place.h"

class SearchChain {
 public:
  // `text` asks for the next one.
  SearchChain(StoryPlace& place, const std::string& search, const std::string& text, const Names& tasks,
              const std::vector<LackRecord>& lacks);

  void Make();
  bool CanBePressed(const std::string& task) const;              // the thing itself
  std::vector<std::string> Hint(const std::string& task) const;  // what is pressed, or dragged where
  void GoOn();                                                   // something was found, or the scene is shown
  void Restore();                                                // as it was left

 private:
  const LackRecord* LackOf(const std::string& task) const;
  std::string Next() const;  // none: all are found
  void Ask(const std::string& task);
  void Offer(const std::string& task, const std::string& found);
  void Spark(const std::string& found, const std::string& icon, const Action& end);
  void LieReady(const std::string& task);
  void Drag(const std::string& task);
  void Drop(const LackRecord& lack, Point home, bool is_by_hand);
  void Fly(const std::string& icon, Point home);
  void Zoom(const std::string& icon, double from, double to);

  std::string Thing(const std::string& task) const { return "spr_" + search_ + "_" + task; }
  std::string Icon(const std::string& task) const { return Thing(task) + "_icon"; }
  std::string PlaceOf(const std::string& task) const { return "obj_" + search_ + "_use_" + task; }
  std::string Clip(const std::string& task) const { return "anm_" + search_ + "_use_" + task; }

  StoryPlace& place_;
  Scene& scene_;
  const Names tasks_;
  const std::vector<LackRecord> lacks_;
  const std::string search_, text_;
  std::string asked_;  // the task that the panel shows
  bool is_dragged_ = false;
};
