// The player looks closer at a hidden-object scene: with two fingers, or with the wheel and a drag.
#pragma once

#include <SDL.h>

#include <map>
#include <optional>

#include "platform/platform.h"

namespace player {

class Zoom {
 public:
  explicit Zoom(Platform& platform);

  void Enlarge(double by, Point around);  // places are those of the field
  void Finger(SDL_FingerID finger, std::optional<Point> at);

  // Takes a press back until it is clear whether the picture is dragged by it. False: the game may have it.
  bool Press(Point at, bool is_finger);
  bool Move(Point to);
  bool Release();
  void CutOff();  // the window may never hear how press and fingers end

 private:
  bool IsMeant(Point at) const;
  bool IsLarge() const;
  Rect Frame() const;
  Point InFrame(Point at) const;
  void Place(double scale, Point corner);
  void Drag(Point from, Point to);
  void SetBack() { Place(1, home_); }

  Platform& platform_;
  std::vector<Messages::Subscription> subscriptions_;
  std::string picture_;                    // that can be enlarged; "" none
  Point home_;                             // where it stands otherwise
  std::map<SDL_FingerID, Point> fingers_;  // that lie on it
  std::optional<Point> pressed_;
  Point dragged_from_;
  bool is_dragging_ = false;
};

}  // namespace player
