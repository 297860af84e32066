/*
 * Moves the story forward or back by marking events as done or undone, and then starts the chapter
 * again to match. All changes go through Happen or Undo, which do nothing outside the story and
 * both end in GoOnAfter; the other methods only work out which events are concerned. Finds of the
 * collection are kept apart from the events of the story, as they don't decide where it goes on.
 * HappenWithNeeds and Undo each pass through the table once, so parents must stand above their
 * children in it.
 */
#include "console/progress_tools.h"

#include <algorithm>

#include "rules/collection.h"
#include "rules/key_tasks.h"
#include "rules/levels.h"
#include "rules/mod_room.h"
#include "rules/progress.h"
#include "rules/replays.h"
#include "shared/profile.h"

std::vector<std::string> ProgressTools::Events() const {
  std::vector<std::string> events;
  for (const ProgressRow& row : game.progress_names_room)
    if (!Collection::IsFind(row.event)) events.push_back(row.event);
  return events;
}

std::string ProgressTools::ProgressFind() const { return Get<Progress>().GetNext(); }

bool ProgressTools::IsInStory() const { return !hub.is_inmenunow && !Get<Replays>().IsOn(); }

void ProgressTools::Happen(const std::vector<std::string>& events) {
  if (!IsInStory()) return;
  for (const std::string& event : events) {
    // Row gives a pointer into the table itself, so it can be compared with the address of the
    // last row.
    const ProgressRow* row = game.Row(event);
    // The last one leads out of the chapter, so it is left to be played.
    if (!row || Get<Progress>().IsEventDone(event) || row == &game.progress_names_room.back()) continue;
    Get<Progress>().SetEventDone(event);
    if (Collection::IsFind(event)) zt_global.collection.insert(event);
  }
  GoOnAfter({events.begin(), events.end()});
}

void ProgressTools::GoOnAfter(const std::set<std::string>& changed) {
  ProgressCommon& common = zt_global.Played().common;
  // If only finds have changed, the player stays in his room; otherwise he is taken to where the
  // story goes on.
  if (!std::ranges::all_of(changed, Collection::IsFind)) {
    common.currentroom = Get<Progress>().GetNextPlace();
    Get<KeyTasks>().KeyTaskRecall();
  }
  Get<Levels>().LevelSwitch(common.chapter);
}

void ProgressTools::ProgressExecute(const std::string& event) {
  if (Collection::IsFind(event)) return Get<Progress>().IsEventDone(event) ? Undo({event}) : Happen({event});
  const std::vector<std::string> events = Events();
  // The chosen event becomes the last one done. With events A to E and C next, choosing D makes C
  // and D happen, while choosing A undoes B. Choosing B gives an empty range, on which Undo
  // returns at once.
  const auto last = std::ranges::find(events, event), next = std::ranges::find(events, ProgressFind());
  if (last == events.end()) return;
  if (last >= next)
    Happen({next, last + 1});
  else
    Undo({last + 1, next});
}

void ProgressTools::ProgressExecuteRoom() {
  const std::vector<std::string> events = Events();
  const auto here = std::ranges::find_if(events, [this](const std::string& event) {
    return game.Row(event)->place == Get<room>().GetCurrent() && !Get<Progress>().IsEventDone(event);
  });
  // The event found is left out, so it is the one still to be played in this room.
  if (here != events.end()) Happen({events.begin(), here});
}

void ProgressTools::HappenWithNeeds(const std::string& event) {
  const std::vector<ProgressRow>& rows = game.progress_names_room;
  std::set<std::string> needed = {event};
  std::vector<std::string> events;
  // Going upwards, each needed row adds its parents before their rows are reached. If D needs B
  // and B needs A, this gives A, B, D and leaves out a C that none of them needs. Inserting in
  // front keeps the order of the table.
  for (auto row = rows.rbegin(); row != rows.rend(); ++row) {
    if (!needed.contains(row->event)) continue;
    needed.insert(row->parents.begin(), row->parents.end());
    events.insert(events.begin(), row->event);
  }
  Happen(events);
}

void ProgressTools::Undo(std::set<std::string> events) {
  std::erase_if(events, [this](const std::string& event) { return !game.Row(event); });
  if (!IsInStory() || events.empty()) return;
  // Whatever rests on an undone event is undone too, or it would stay done without what it needs.
  // A row added here counts as a parent for the rows below it, so whole chains are caught.
  for (const ProgressRow& row : game.progress_names_room)
    if (std::ranges::any_of(row.parents, [&](const std::string& parent) { return events.contains(parent); }))
      events.insert(row.event);
  for (const std::string& event : events) {
    Get<Progress>().RecordOf(event) = {};  // also what was found in a scene, and how a board stood
    zt_global.collection.erase(event);
  }
  GoOnAfter(events);
}

void ProgressTools::UndoLast() {
  const std::vector<std::string> events = Events();
  // Last means lowest in the table, not latest in time.
  const auto last = std::find_if(events.rbegin(), events.rend(), [this](const std::string& event) {
    return Get<Progress>().IsEventDone(event);
  });
  if (last != events.rend()) Undo({*last});
}
