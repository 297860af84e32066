// How an item comes to lie where it is used: her hand brings it in the clip of the use, or it glides there
// from where it was let go, and what that clip shows then is what has become of it.
#pragma once

#include "content/steps.h"

class ItemLanding {
 public:
  struct Spot {
    std::string item, place;  // "inv_hammer", and the object that it is used on
    std::string clip;         // what plays then
    Steps plays;              // in place of that clip
  };
  ItemLanding(StoryPlace& place, Spot spot) : place_(place), spot_(std::move(spot)) {}

  void Make();  // tells of the picture that shows where it comes to lie
  // Out of the bar and onto its place, where `below` shows what lacks it.
  void Land(const std::string& below, Action end);
  // It doesn't hold, and comes back.
  void FallOff(const std::string& sound, Action end);
  // The clip of the use that shows the item itself; "" if there is none.
  std::string ClipOfItem() const;
  bool IsActedOut() const;  // that clip shows what the item is used on, too

 private:
  bool IsHanded() const;  // her hand brings it, and it needn't glide
  Point LetGo();          // shows it where it has left the pointer, and tells where it belongs
  void Glide(Action end);
  void GiveWay(const std::string& below);
  void Fade(double stays, double time);
  std::string Show();
  std::string Landed() const { return "use_" + spot_.item; }
  bool IsHiddenAtOnce(const std::string& below) const;
  std::string PictureOfItem() const;

  StoryPlace& place_;
  const Spot spot_;
};
