// Makes the changes of a place: at once, or so that the player sees them come about.
#pragma once

#include <map>
#include <set>

#include "content/changes.h"

class StoryPlace;

class Stage {
 public:
  explicit Stage(StoryPlace& place);

  void Apply(const Change& change);
  // For all to see: what is new appears, and only then goes what it replaces.
  void Fade(const Change& change);
  // The whole place comes nearer to what is done there, and goes back.
  void ComeNearer(const std::string& object);
  void GoBack(Action end);

 private:
  void FadePicture(const std::string& object, const std::string& picture);

  StoryPlace& place_;
  Scene& scene_;
  std::map<std::string, double> fading_;  // object -> the opacity that it is on the way to
  std::set<std::string> going_;           // on the way to their end
};
