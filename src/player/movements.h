// How the parts of a picture move by themselves. All of it follows from the time.
#pragma once

#include <string>
#include <vector>

#include "platform/geometry.h"

namespace player {

// One of those that assets/README.md lists, with its numbers.
struct Movement {
  std::string name;
  std::vector<double> numbers;
};

// Where a part is now, and how much of it is seen.
struct Pose {
  Matrix space;  // from where it was drawn
  double alp = 1;
  bool operator==(const Pose&) const = default;
};

// When what a clip shows has been done, and stands.
inline constexpr double when_done = 1e9;

// `phase`, from 0 to 1, lets it be ahead of others that do the same. `acted` are the seconds since its clip
// began.
Pose PoseAt(double seconds, double acted, const std::vector<Movement>& movements, Point around, double phase);

}  // namespace player
