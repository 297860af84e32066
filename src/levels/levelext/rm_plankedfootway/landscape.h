// What the searchlight shows of the river banks. They have three parts, and one of them is in sight: two
// arrows lead on. What is found there is drawn on the sheet below.
#pragma once

#include "content/story_place.h"

class Landscape {
 public:
  explicit Landscape(StoryPlace& place) : place_(place) {}

  void Need();
  void Show();  // it is on the screen again, or something was found

 private:
  void Move(int by);
  void PointOn();
  bool IsClear(int part) const;

  StoryPlace& place_;
  int shown_ = 1;  // the middle one
};
