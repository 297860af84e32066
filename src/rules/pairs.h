// Picking what belongs together: one from each of two sides.
#pragma once

#include <array>
#include <string>

class Pairs {
 public:
  // True when that completes a pair. A second pick on the same side, or one that doesn't fit, lets all go.
  bool Pick(const std::string& name, size_t side) {
    const std::string other = picked_[1 - side], before = std::exchange(picked_[side], name);
    if (!before.empty() || !other.empty()) picked_ = {};
    return before.empty() && other == name;
  }

  const std::string& Picked(size_t side) const { return picked_[side]; }

 private:
  std::array<std::string, 2> picked_;
};
