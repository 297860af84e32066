/*
 * Works out at each call, from the progress, the hints and the added doors, what the map shows
 * about a room, with the player's own room as the start of the search for reachable ones.
 */
#include "rules/map_rooms.h"

#include <algorithm>

#include "rules/collection.h"
#include "rules/hints.h"
#include "rules/progress.h"
#include "rules/travel.h"
#include "shared/game_modes.h"
#include "shared/names.h"
#include "shared/profile.h"

std::string MapRooms::GetPlayerRoom() const {
  const std::string place = Get<Travel>().GetCurrentRoom();
  if (place.starts_with("rm_")) return GetObjectName(place);
  // Such a scene's name doesn't tell the room. The first hint that leads there does, and without
  // one the answer is empty.
  for (const auto& [event, hint] : Get<Hints>().hint)
    if (hint.zz == place) return GetObjectName(hint.room);
  return "";
}

bool MapRooms::IsVisited(const std::string& room) const {
  return Get<Progress>().IsEventDone("opn_" + room) || room == GetPlayerRoom();
}

bool MapRooms::HasTask(const std::string& room) const {
  const Hints& hints = Get<Hints>();
  return Get<GameModes>().Has(&CustomGameMode::tasks) &&
         std::ranges::any_of(hints.GetSteps(), [&](const std::string& event) {
           return hints.hint.at(event).room == "rm_" + room;
         });
}

bool MapRooms::HasPiece(const std::string& room) const {
  return platform.config.Flag("edition.collector") &&
         std::ranges::any_of(game.progress_names_room, [&](const ProgressRow& row) {
           return row.place == "rm_" + room && Collection::IsPiece(row.event) &&
                  !Get<Progress>().IsEventDone(row.event);
         });
}

std::set<std::string> MapRooms::GetReachable() const {
  const Progress& progress = Get<Progress>();
  const auto is_open = [&](const Door& door) {
    // With no events in opened_by this holds from the start.
    return std::ranges::all_of(door.opened_by, [&](auto& event) { return progress.IsEventDone(event); }) &&
           (door.closed_by.empty() || !progress.IsEventDone(door.closed_by));
  };
  std::vector<std::string> way = {GetPlayerRoom()};
  std::set<std::string> reached(way.begin(), way.end());
  while (!way.empty()) {
    const std::string from = way.back();
    way.pop_back();
    // A door leads one way, and only a room that is new to the set goes on the list, so circles
    // end: open doors a to b, b to c and c to a give a, b and c.
    for (const Door& door : doors_)
      if (door.from == from && is_open(door) && reached.insert(door.to).second) way.push_back(door.to);
  }
  return reached;
}
