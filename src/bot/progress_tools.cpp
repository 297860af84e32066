#include "bot/progress_tools.h"

#include <algorithm>

#include "rules/collection.h"
#include "rules/key_tasks.h"
#include "rules/levels.h"
#include "rules/mod_room.h"
#include "rules/progress.h"
#include "rules/replays.h"
#include "rules/saves.h"
#include "shared/names.h"
#include "shared/profile.h"

std::vector<std::string> ProgressTools::Events() const {
  std::vector<std::string> events;
  for (const ProgressRow& row : game.progress_names_room)
    if (!Collection::IsFind(row.event)) events.push_back(row.event);
  return events;
}

bool ProgressTools::IsDone(const std::string& event) const {
  const Profile& story = IsLook() ? *zt_global.before_look : zt_global;
  const auto& events = story.progress.at(story.currentprogress).events;
  const auto record = events.find(event);
  return record != events.end() && record->second.done;
}

std::string ProgressTools::ProgressFind() const {
  const std::vector<std::string> events = Events();
  const auto next = std::ranges::find_if(events, [this](const auto& event) { return !IsDone(event); });
  return next == events.end() ? "" : *next;
}

bool ProgressTools::IsInStory() const { return !hub.is_inmenunow && !Get<Replays>().IsOn(); }

// --- Looks

bool ProgressTools::IsLook() const { return zt_global.before_look != nullptr; }

void ProgressTools::Look(const std::string& place) {
  if (!IsInStory()) return;
  Get<Saves>().BeginLook();
  const std::string own = GetObjectName(place);
  if (game.Row("opn_" + own)) Get<Progress>().RecordOf("opn_" + own).done = 1;
  if (const ProgressRow* win = game.Row("win_" + own)) {
    Forget({win->event});
    for (const std::string& parent : win->parents)
      if (game.Row(parent)) Get<Progress>().RecordOf(parent).done = 1;
  }
  zt_global.Played().common.currentroom = place;
  Get<Levels>().LevelSwitch(zt_global.Played().common.chapter);
}

bool ProgressTools::ReturnToStory() {
  if (IsLook()) {
    Get<Saves>().EndLook();
    Get<Levels>().LevelSwitch(zt_global.Played().common.chapter);
  }
  return IsInStory();
}

// --- The story

void ProgressTools::Happen(const std::vector<std::string>& events) {
  if (!ReturnToStory()) return;
  for (const std::string& event : events) {
    const ProgressRow* row = game.Row(event);
    // The last one leads out of the chapter, so it is left to be played.
    if (!row || IsDone(event) || row == &game.progress_names_room.back()) continue;
    Get<Progress>().SetEventDone(event);
    if (Collection::IsFind(event)) zt_global.collection.insert(event);
  }
  GoOnAfter({events.begin(), events.end()});
}

void ProgressTools::GoOnAfter(const std::set<std::string>& changed) {
  ProgressCommon& common = zt_global.Played().common;
  if (!std::ranges::all_of(changed, Collection::IsFind)) {
    common.currentroom = Get<Progress>().GetNextPlace();
    Get<KeyTasks>().KeyTaskRecall();
  }
  Get<Levels>().LevelSwitch(common.chapter);
}

void ProgressTools::ProgressStep() {
  if (ReturnToStory()) Happen({ProgressFind()});
}

std::vector<std::string> ProgressTools::Changed(const std::string& event) const {
  if (Collection::IsFind(event)) return {event};
  const std::vector<std::string> events = Events();
  const auto last = std::ranges::find(events, event), next = std::ranges::find(events, ProgressFind());
  if (last == events.end()) return {};
  return last >= next ? std::vector(next, last + 1) : std::vector(last + 1, next);
}

void ProgressTools::ProgressExecute(const std::string& event) {
  if (!ReturnToStory()) return;
  const std::vector<std::string> changed = Changed(event);
  const bool are_done = std::ranges::all_of(changed, [this](const auto& each) { return IsDone(each); });
  are_done ? Undo({changed.begin(), changed.end()}) : Happen(changed);
}

void ProgressTools::ProgressExecuteRoom() {
  if (!ReturnToStory()) return;
  const std::vector<std::string> events = Events();
  const auto here = std::ranges::find_if(events, [this](const std::string& event) {
    return game.Row(event)->place == Get<room>().GetCurrent() && !IsDone(event);
  });
  if (here != events.end()) Happen({events.begin(), here});
}

void ProgressTools::HappenWithNeeds(const std::string& event) {
  const std::vector<ProgressRow>& rows = game.progress_names_room;
  std::set<std::string> needed = {event};
  std::vector<std::string> events;
  for (auto row = rows.rbegin(); row != rows.rend(); ++row) {
    if (!needed.contains(row->event)) continue;
    needed.insert(row->parents.begin(), row->parents.end());
    events.insert(events.begin(), row->event);
  }
  Happen(events);
}

void ProgressTools::Undo(std::set<std::string> events) {
  std::erase_if(events, [this](const std::string& event) { return !game.Row(event); });
  if (!ReturnToStory() || events.empty()) return;
  GoOnAfter(Forget(std::move(events)));
}

std::set<std::string> ProgressTools::Forget(std::set<std::string> events) {
  for (const ProgressRow& row : game.progress_names_room)
    if (std::ranges::any_of(row.parents, [&](const std::string& parent) { return events.contains(parent); }))
      events.insert(row.event);
  for (const std::string& event : events) {
    Get<Progress>().RecordOf(event) = {};  // also what was found in a scene, and how a board stood
    zt_global.collection.erase(event);
  }
  return events;
}

// What was played last, or else what stands last in the story.
void ProgressTools::UndoLast() {
  if (!ReturnToStory()) return;
  std::vector<std::string>& happened = zt_global.happened;
  const auto is_done = [this](const std::string& event) { return game.Row(event) && IsDone(event); };
  while (!happened.empty() && !is_done(happened.back())) happened.pop_back();
  if (!happened.empty()) return Undo({happened.back()});
  const std::vector<std::string> events = Events();
  const auto last = std::find_if(events.rbegin(), events.rend(), is_done);
  if (last != events.rend()) Undo({*last});
}
