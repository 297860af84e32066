// The game stands still, and whoever tests it pins marks with notes on the screen. The next call saves the
// picture, and the game goes on.
#pragma once

#include <string>

#include "platform/platform.h"

class Review {
 public:
  explicit Review(Platform& platform) : platform_(platform) {}

  void ReviewMode();
  bool IsOn() const;
  void SizeMark(double by);  // the one that is dragged

 private:
  Scene& scene() const { return platform_.scene(); }
  void Mark();
  void Write();  // on its note
  void Grow();
  void Finish();  // the note; an empty one goes, with its mark
  void LayLink(int number);

  Platform& platform_;
  int count_ = 0;  // of marks; the last may still be without its note
  bool is_writing_ = false;
};
