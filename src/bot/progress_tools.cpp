/*
 * Changes how far the story has come without playing it. Events are marked as done or forgotten in
 * the records, and then the level is switched to, so that the screen follows the records. Happen
 * and Undo share one path: return from a look, mark the running level as forgotten, change the
 * records, and go on at the place of the next event. A look is a detour during which the real
 * story waits in `before_look`.
 */
#include "bot/progress_tools.h"

#include <algorithm>

#include "rules/collection.h"
#include "rules/hints.h"
#include "rules/key_tasks.h"
#include "rules/levels.h"
#include "rules/minigames.h"
#include "rules/progress.h"
#include "rules/replays.h"
#include "rules/rooms.h"
#include "rules/saves.h"
#include "rules/searches.h"
#include "shared/names.h"
#include "shared/profile.h"

namespace {

std::string Listed(const std::vector<std::string>& events) {
  std::string list;
  for (const std::string& event : events) list += (list.empty() ? "" : ", ") + event;
  return list.empty() ? "nothing" : list;
}

}  // namespace

std::vector<std::string> ProgressTools::Events() const {
  // In the order of the rows, on which ProgressFind and Changed rely. Finds are left out, as the
  // story doesn't wait for them.
  std::vector<std::string> events;
  for (const ProgressRow& row : game.progress_names_room)
    if (!Collection::IsFind(row.event)) events.push_back(row.event);
  return events;
}

bool ProgressTools::IsDone(const std::string& event) const {
  // During a look the story that was put aside is asked, not the changed records on the screen.
  // Its current section must exist, or `at` throws.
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
  platform.messages.Send("Event_Look_Begins");
  Get<Saves>().BeginLook();
  hub.is_forgotten = true;
  const std::string own = GetObjectName(place);
  // For "zz_desktop" this marks "opn_desktop" as done, forgets "win_desktop" with all that follows
  // from it, and marks its parents as done: the place is open and its puzzle still to be played.
  if (game.Row("opn_" + own)) Get<Progress>().RecordOf("opn_" + own).done = 1;
  if (const ProgressRow* win = game.Row("win_" + own)) {
    Forget({win->event});
    for (const std::string& parent : win->parents)
      if (game.Row(parent)) Get<Progress>().RecordOf(parent).done = 1;
  }
  zt_global.Played().common.currentroom = place;
  Get<Levels>().LevelSwitch(zt_global.Played().common.chapter);
}

// Without a look it merely answers whether the story is being played; in the menu and in a replay
// it is not, and the callers then change nothing.
bool ProgressTools::ReturnToStory() {
  if (IsLook()) {
    hub.is_forgotten = true;
    Get<Saves>().EndLook();
    Get<Levels>().LevelSwitch(zt_global.Played().common.chapter);
  }
  return IsInStory();
}

// --- The story

// The clocks of the level that runs would otherwise be written over the change.
bool ProgressTools::BeginChange() {
  if (!ReturnToStory()) return false;
  hub.Measure();
  hub.is_forgotten = true;
  return true;
}

void ProgressTools::BeginChapter(const ChapterRecord& chapter) {
  const bool is_bonus = chapter.IsBonus();
  if (is_bonus && !platform.config.Flag("edition.collector")) return;
  hub.is_forgotten = true;
  Get<Saves>().EndLook();
  // The main story is reset for a bonus chapter too, and then marked as won, since the bonus comes
  // after it.
  Get<Saves>().ProgressReset("std");
  zt_global.progress["std"].common.gamewin = is_bonus;
  if (is_bonus) Get<Saves>().ProgressReset("ext");
  zt_global.bonusunlock = is_bonus;
  zt_global.secretunlock = false;
  zt_global.achievements.clear();
  zt_global.untold.clear();
  zt_global.feats = {};
  zt_global.collection.clear();
  zt_global.finished.clear();
  Tell(std::string(chapter.level) + " begins anew");
  // Such as "jump.F2=use_lighter rm_backyard": as if all before that event had happened, and in that room.
  const std::string number = std::to_string(chapter.number), jump = platform.config["jump.F" + number];
  Get<Levels>().LevelSwitch(chapter.level, jump.empty() ? "anew" : jump);
}

void ProgressTools::Happen(const std::vector<std::string>& events) {
  if (!BeginChange()) return;
  std::vector<std::string> happened;
  for (const std::string& event : events) {
    // Unknown events and those already done are passed over, so callers may hand in a whole span
    // of the story.
    if (!game.Row(event) || IsDone(event)) continue;
    Get<Progress>().SetEventDone(event);
    if (Collection::IsFind(event)) zt_global.collection.insert(event);
    happened.push_back(event);
  }
  Tell("Happened: " + Listed(happened));
  // When the last row is done there is no next place to go to, so the chapter is ended instead.
  // The chapter must have at least one row.
  IsDone(game.progress_names_room.back().event) ? EndChapter() : GoOnAfter({events.begin(), events.end()});
}

void ProgressTools::EndChapter() {
  const std::string chapter = zt_global.Played().common.chapter;
  auto next = std::ranges::find(chapters, chapter, &ChapterRecord::level);
  if (next != std::end(chapters)) ++next;
  // The chapters of both stories stand in one list, so a following chapter that belongs to another
  // story also means the end.
  const bool is_story_over = next == std::end(chapters) || next->story != StoryOf(chapter);
  is_story_over ? Get<Levels>().EndStory() : Get<Levels>().NextChapter(next->level, "");
}

void ProgressTools::GoOnAfter(const std::set<std::string>& changed) {
  ProgressCommon& common = zt_global.Played().common;
  // Finds alone leave the player in the same room; anything else moves them to where the next
  // event is.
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
  // A find stands apart from the order of the story and is changed by itself.
  if (Collection::IsFind(event)) return {event};
  const std::vector<std::string> events = Events();
  const auto last = std::ranges::find(events, event), next = std::ranges::find(events, ProgressFind());
  if (last == events.end()) return {};
  // The span that makes `event` the last one done. With A and B done out of A to E, D gives C and
  // D, which are to happen; A gives B, which is to be undone; B gives nothing. When everything is
  // done, `next` is the end.
  return last >= next ? std::vector(next, last + 1) : std::vector(last + 1, next);
}

void ProgressTools::ProgressExecute(const std::string& event) {
  if (!ReturnToStory()) return;
  const std::vector<std::string> changed = Changed(event);
  const bool are_done = std::ranges::all_of(changed, [this](const auto& each) { return IsDone(each); });
  // Everything before the first open event is done, so a span that lies before it is undone. An
  // empty span also counts as done, and Undo returns at once.
  are_done ? Undo({changed.begin(), changed.end()}) : Happen(changed);
}

void ProgressTools::ProgressExecuteRoom() {
  if (!ReturnToStory()) return;
  const std::vector<std::string> events = Events();
  const auto here = std::ranges::find_if(events, [this](const std::string& event) {
    return game.Row(event)->place == Get<Rooms>().GetCurrent() && !IsDone(event);
  });
  // The event found is not included: it becomes the next one to play in this room.
  if (here != events.end()) Happen({events.begin(), here});
}

void ProgressTools::Undo(std::set<std::string> events) {
  std::erase_if(events, [this](const std::string& event) { return !game.Row(event); });
  if (events.empty() || !BeginChange()) return;
  std::vector<std::string> done;
  // Forget takes more events than it is given, so what was done is listed before and compared
  // after, to tell what was really undone.
  for (const ProgressRow& row : game.progress_names_room)
    if (IsDone(row.event)) done.push_back(row.event);
  const std::set<std::string> forgotten = Forget(std::move(events));
  std::erase_if(done, [this](const std::string& event) { return IsDone(event); });
  Tell("Undone: " + Listed(done));
  GoOnAfter(forgotten);
}

std::set<std::string> ProgressTools::Forget(std::set<std::string> events) {
  // One pass is enough as long as parents stand in rows before their children: with A given, B is
  // added for A, and C further down for B.
  for (const ProgressRow& row : game.progress_names_room)
    if (std::ranges::any_of(row.parents, [&](const std::string& parent) { return events.contains(parent); }))
      events.insert(row.event);
  for (const std::string& event : events) {
    Get<Progress>().RecordOf(event) = {};  // also what was found in a scene, and how a board stood
    zt_global.collection.erase(event);
    zt_global.Played().common.looked_at.erase("inv_" + GetObjectName(event));
  }
  return events;
}

// Whether the event would happen again without the player. It must have a row, which UndoLast
// makes sure of before it asks.
bool ProgressTools::ComesByItself(const std::string& event) const {
  const bool is_put_together = event.starts_with("get_") && game.Row(event)->place.starts_with("inv_");
  if (is_put_together) return true;
  const auto& hints = Get<Hints>().hint;
  const auto step = hints.find(event);
  if (step == hints.end()) return !Collection::IsFind(event);
  // A click with neither a place to press nor a zone asks nothing of the player.
  return step->second.type == "click" && step->second.clk_place.empty() && step->second.zz.empty();
}

// What was played last, or else what stands last in the story. What would happen again at once goes together
// with the event before it.
void ProgressTools::UndoLast() {
  if (!ReturnToStory()) return;
  std::vector<std::string> events = Events();
  // Read from the back, the events played last come first, and the order of the rows follows when
  // they run out. An event that stands in both parts is taken once.
  events.insert(events.end(), zt_global.happened.begin(), zt_global.happened.end());
  std::set<std::string> undone;
  for (auto event = events.rbegin(); event != events.rend(); ++event) {
    if (!game.Row(*event) || !IsDone(*event) || !undone.insert(*event).second) continue;
    // If Y was played last and comes by itself, the event before it is undone as well, and there
    // it ends; undoing Y alone would bring it straight back.
    if (!ComesByItself(*event)) break;
  }
  Undo(undone);
}

void ProgressTools::Win() {
  const Search search = Get<Searches>().GetShown();
  if (search.place.empty()) return void(Get<Minigames>().Skip());
  // Marked before the first Find, as the last one may complete the search.
  Get<Progress>().RecordOf("win_" + GetObjectName(search.place)).state["skip_clk"] = true;
  for (const SearchTask& task : search.tasks)
    for (const std::string& thing : task.things) Get<Searches>().Find(thing);
}
