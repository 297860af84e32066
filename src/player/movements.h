// How the parts of a picture move by themselves. All of it follows from the time.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "platform/geometry.h"

namespace player {

// One of those that assets/README.md lists, with its numbers.
struct Movement {
  std::string name;
  std::array<double, 3> numbers{};
};

// Where a part is now, and how much of it is seen.
struct Pose {
  Matrix space;  // from where it was drawn
  double alp = 1;
  bool operator==(const Pose&) const = default;
};

// `phase`, from 0 to 1, lets it be ahead of others that do the same.
Pose PoseAt(double seconds, const std::vector<Movement>& movements, Point around, double phase);

}  // namespace player
