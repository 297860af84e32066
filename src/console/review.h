// The game stands still, and whoever tests it pins marks with notes on the screen. The next call saves the
// picture, and the game goes on.
#pragma once

#include <string>

#include "rules/application.h"

class Review {
 public:
  explicit Review(Application& game) : game_(game) {}

  void ReviewMode();
  bool IsOn() const;
  void Finish();             // the note that is written; an empty one goes, with its mark
  void SizeMark(double by);  // the one that is dragged

 private:
  Scene& scene() const { return platform_.scene(); }
  void Mark();
  void Write();  // on its note
  void Grow();
  void LayLink(int number);

  Application& game_;
  Platform& platform_ = game_.platform;
  int count_ = 0;  // of marks; the last may still be without its note
  bool is_writing_ = false;
};
