// The bot's hand: it presses and drags as a player does, and only what a player could reach. An object is
// named, or a point of the field, such as "300,200".
#pragma once

#include <optional>
#include <string>

#include "platform/platform.h"

class Hand {
 public:
  explicit Hand(Platform& platform) : platform_(platform) {}

  bool CanReach(const std::string& name) { return PointOn(name).has_value(); }
  bool Show(const std::string& name);  // moves the pointer there, and no more
  bool Press(const std::string& name);
  // Grabs an object and carries it to another one; Drop lets go of it there, a moment later.
  bool Drag(const std::string& name, const std::string& to);
  bool IsDragging() const { return !dropping_on_.empty(); }
  void Drop();

  // Why the last press or drag could not be done, or did not help.
  const std::string& Obstacle() const { return obstacle_; }

 private:
  bool Tell(bool can, const std::string& deed);  // developers, and answers `can`
  std::optional<Point> PointOn(const std::string& name);
  std::optional<Point> DropPointOn(const std::string& name);

  Platform& platform_;
  std::string dropping_on_, obstacle_;
};
