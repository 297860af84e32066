/*
 * Holds the events of a chapter as a graph of rows and parents, and sorts them into a playable
 * order. Arrange first turns item uses and room openings into additional parents, then places rows
 * one by one as their parents are done. Gives and Uses must therefore be called before it. Row
 * finds events through an index that is rebuilt when its size differs from that of the rows.
 */
#include "shared/level_description.h"

#include <algorithm>

#include "shared/names.h"

const ProgressRow* LevelDescription::Row(const std::string& event) const {
  if (index_.size() != progress_names_room.size()) {
    index_.clear();
    for (size_t i = 0; i < progress_names_room.size(); ++i)
      index_.try_emplace(progress_names_room[i].event, i);
  }
  const auto found = index_.find(event);
  // The pointer goes stale as soon as AddRow appends a row.
  return found == index_.end() ? nullptr : &progress_names_room[found->second];
}

void LevelDescription::AddRow(const ProgressRow& row) {
  if (!Row(row.event)) {
    index_[row.event] = progress_names_room.size();
    return progress_names_room.push_back(row);
  }
  std::vector<std::string>& parents = progress_names_room[index_[row.event]].parents;
  for (const std::string& parent : row.parents)
    if (std::ranges::find(parents, parent) == parents.end()) parents.push_back(parent);
}

std::set<std::string> LevelDescription::AllBefore(const std::vector<std::string>& events) const {
  std::vector<std::string> left = events;
  std::set<std::string> before;
  while (!left.empty()) {
    const std::string event = left.back();
    left.pop_back();
    // The set also marks what has been visited, so events that wait for each other in a circle
    // don't loop for ever.
    const ProgressRow* row = before.insert(event).second ? Row(event) : nullptr;
    if (row) left.insert(left.end(), row->parents.begin(), row->parents.end());
  }
  return before;
}

// What happens in a room needs the room to be open. What stands before its opening leads there.
void LevelDescription::AddOpenings() {
  for (size_t i = 0; i < progress_names_room.size(); ++i) {
    const ProgressRow row = progress_names_room[i];
    const std::string opening = "opn_" + GetObjectName(row.place);
    const ProgressRow* opens = Row(opening);
    // Comparing addresses compares positions in the vector. With rows a, opn_x, b for one room, b
    // gets opn_x as a parent, while a and opn_x itself don't.
    if (opens && opens < &progress_names_room[i]) AddRow({row.event, "", {opening}});
  }
}

void LevelDescription::Arrange() {
  // What happens in an item from the bar needs that item, too.
  for (const ProgressRow& row : progress_names_room)
    if (row.place.starts_with("inv_")) Uses(row.place.substr(4), row.event);
  for (const auto& [item, event] : uses_) {
    std::vector<std::string> givers = gives_[item];
    // Drops givers that themselves need this event. If a and b give a key and b comes after the
    // event, only a becomes its parent.
    std::erase_if(givers, [&](const std::string& giver) { return AllBefore({giver}).contains(event); });
    // What only gives the item back can't come first: then the event waits for itself, and the check tells.
    for (const std::string& giver : givers.empty() ? gives_[item] : givers) AddRow({event, "", {giver}});
  }
  AddOpenings();
  std::unordered_map<std::string, std::vector<size_t>> waiting;  // for each event, the rows that need it
  std::vector<size_t> missing(progress_names_room.size());
  for (size_t i = 0; i < progress_names_room.size(); ++i)
    for (const std::string& parent : progress_names_room[i].parents)
      if (Row(parent)) waiting[parent].push_back(i), ++missing[i];  // the others are still to come
  // The counting above needs Row, which reads these rows, so they are moved out only now.
  std::vector<ProgressRow> rows = std::move(progress_names_room);

  std::vector<bool> placed(rows.size());
  progress_names_room.clear();
  const auto next = [&](const std::string& place) {
    size_t i = 0;
    while (i < rows.size() && (placed[i] || missing[i] > 0 || !rows[i].place.starts_with(place))) ++i;
    return i;
  };
  std::string place;
  while (progress_names_room.size() < rows.size()) {
    // Looks for a free row in the current place, then among carried items, then anywhere.
    size_t row = next(place);
    if (row == rows.size()) row = next("inv_");
    if (row == rows.size()) row = next("");
    if (row == rows.size()) break;
    placed[row] = true;
    // An item row leaves the place as it is, so the story goes on in the same room afterwards.
    if (!rows[row].place.starts_with("inv_")) place = rows[row].place;
    for (const size_t child : waiting[rows[row].event]) --missing[child];
    progress_names_room.push_back(rows[row]);
  }
  for (size_t i = 0; i < rows.size(); ++i)
    if (!placed[i]) progress_names_room.push_back(rows[i]);
  // The rows have moved but their number may be the same, which Row would take for a valid index.
  index_.clear();
}
