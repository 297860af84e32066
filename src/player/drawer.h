// Has the pictures drawn that are still to come: an empty file stands for each.
#pragma once

#include <cstdio>
#include <set>
#include <string>

namespace player {

class Drawer {
 public:
  Drawer() = default;
  ~Drawer();
  Drawer(const Drawer&) = delete;

  // Draws in the background what is asked for, and then all else.
  void Start();
  // Whether a picture, by its path without an ending, is still to be drawn. That comes next, then.
  bool IsToCome(const std::string& path);

 private:
  FILE* tool_ = nullptr;  // what it is told here it draws first
  std::set<std::string> asked_;
};

}  // namespace player
