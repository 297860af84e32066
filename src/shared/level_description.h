// What a chapter is made of: its places, and the events of its story with those that come before.
#pragma once

#include <set>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

// One progress event.
struct ProgressRow {
  std::string event;
  std::string place;                      // a room, or a composite item by its "inv_" name
  std::vector<std::string> parents = {};  // events that must be done before
};

struct LevelDescription {
  std::vector<std::string> room_names;           // scenes and minigames first, then the rooms
  std::vector<ProgressRow> progress_names_room;  // in story order once they are arranged
  int steps_before = 0, steps_after = 0;         // that the story has in its other chapters
  std::vector<ProgressRow> taken_along;  // events that come with the last of their parents, by the same press

  const ProgressRow* Row(const std::string& event) const;
  // A row that stands already gets more parents.
  void AddRow(const ProgressRow& row);
  std::set<std::string> AllBefore(const std::vector<std::string>& events) const;  // and these themselves
  // An item can be used after all that gives it, or a piece of it; but what gives it back comes later.
  void Gives(const std::string& item, const std::string& event) { gives_[item].push_back(event); }
  void Uses(const std::string& item, const std::string& event) { uses_.emplace_back(item, event); }

  // The rows of a place stand together, as its facts were written. This brings them into the order in which
  // the story can be played: each event after its parents, and on in the same place as long as possible, then
  // with what the player carries. An event that never becomes possible keeps its order, at the end.
  void Arrange();

 private:
  void AddOpenings();

  std::unordered_map<std::string, std::vector<std::string>> gives_;
  std::vector<std::pair<std::string, std::string>> uses_;
  mutable std::unordered_map<std::string, size_t> index_;  // into the rows, as they stood when it was made
};
