// Things that are there twice, and found by pressing both halves. Some have lost their other half: they can
// be picked as well, and fit nothing.
#pragma once

#include "content/search.h"
#include "content/story_place.h"
#include "rules/pairs.h"

class Halves {
 public:
  Halves(StoryPlace& place, const std::string& search, const std::string& view, const SearchRecord& record);

  std::string Half(const std::string& task, size_t side) const;
  void Make();
  void Show();  // lets the lost ones be picked
  void ClearAway();
  void PickTo(const std::string& task);  // the first half, if the second is picked
  void Pick(const std::string& task, size_t side);

 private:
  std::string Lost() const { return "obj_" + search_ + "_not_paired"; }
  void Light(const std::string& half, double stays);
  void PointAtOther();
  std::string RemarkOnWrongPair() const { return "bbt_" + search_ + "_wrong_pair"; }

  StoryPlace& place_;
  const std::string search_, view_;  // the object of the scene or the zone
  const Names ends_;                 // of the names of the two halves
  const Name sound_;
  const int wrong_pairs_;
  Pairs pairs_;
};
