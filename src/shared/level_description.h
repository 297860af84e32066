// What a chapter is made of, as its entry module states it.
#pragma once

#include <string>
#include <vector>

// One progress event in story order.
struct ProgressRow {
  std::string event;
  std::string place;                      // a room, or a composite item by its "inv_" name
  std::vector<std::string> parents = {};  // events that must be done before
};

struct LevelDescription {
  std::vector<std::string> room_names;  // scenes and minigames first, then the rooms
  std::vector<ProgressRow> progress_names_room;

  const ProgressRow* Row(const std::string& event) const {
    for (const ProgressRow& row : progress_names_room)
      if (row.event == event) return &row;
    return nullptr;
  }
};
