// Has the pictures drawn that are still to come: an empty file stands for each.
#pragma once

#include <cstdio>
#include <filesystem>
#include <set>
#include <string>

namespace player {

class Drawer {
 public:
  Drawer() = default;
  ~Drawer();
  Drawer(const Drawer&) = delete;

  // Beside a game it draws all pictures, those that are asked for first, in the time that the game leaves.
  // For a shot it draws what is asked for.
  void Start(bool beside_game);
  // Whether a picture's file is still to be drawn. That comes next, then.
  bool IsToCome(const std::string& file);

 private:
  void Stop();

  FILE* tool_ = nullptr;  // what it is told here it draws first
  bool is_beside_game_ = false;
  std::filesystem::file_time_type began_{};
  std::set<std::string> asked_;
};

}  // namespace player
