// Shows one room at a time and leads from one to the next: through a black screen, or straight over.
#pragma once

#include <set>

#include "shared/hub.h"

class Place;

class Rooms : public Module {
 public:
  using Module::Module;

  void Switch(const std::string& newroom);
  void Define(const std::string& name);                       // parks an object where rooms wait
  const std::string& GetCurrent() const { return current_; }  // the room shown, "" before the first
  Place* GetPlace() const;                                    // the module of the room shown
  void SetCurrentRoomActive(bool flag);
  void SetCurrentRoomInput(bool flag);
  void OfferZoom();  // to look closer, where the room shown allows it

  std::set<std::string> fading_over;  // rooms that come out of the one before them
  Action at_rest;                     // told by `Travel`: what was asked for while a room came follows

 private:
  void Covered(const std::string& newroom);
  void FadeOver(const std::string& newroom);
  void Leave(const std::string& left);
  void Show(const std::string& newroom, double alp);
  void Revealed();
  void PlaceBlackScreen(double alp);

  std::string current_;
};
