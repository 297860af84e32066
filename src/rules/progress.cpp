/*
 * Records which events of the story have happened and works out from the chapter's rows what may
 * come next. Happened is the full path: record, remove the hint, tell the bus. SetEventDone does
 * the recording alone, and on the first time also counts wins and reports to analytics. Queries
 * look records up without creating them, while RecordOf and Mend may add them. Rows are expected
 * in story order, on which the searches and the mending rely.
 */
#include "rules/progress.h"

#include <algorithm>
#include <limits>
#include <set>
#include <utility>

#include "rules/collection.h"
#include "rules/hint_marks.h"
#include "rules/play_time.h"
#include "shared/bus.h"
#include "shared/chapters.h"
#include "shared/names.h"
#include "shared/profile.h"

namespace {

const EventRecord* Find(Profile& profile, const std::string& event) {
  const auto& events = profile.Played().events;
  const auto record = events.find(event);
  return record == events.end() ? nullptr : &record->second;
}

}  // namespace

// The record is made first, so that handlers called by the bus already find the event done.
void Progress::Happened(const std::string& event, const std::string& place) {
  SetEventDone(event);
  Get<HintMarks>().DeleteHintFx();
  Get<Bus>().CallEventHandler(event, place);
}

// Creates a missing record, so the reference can be written to at once; the trace tells of names
// that had none.
EventRecord& Progress::RecordOf(const std::string& event) {
  auto& events = zt_global.Played().events;
  if (!events.contains(event)) LogTrace("There is no record of the event " + event, LogLevel::information);
  return events[event];
}

// Only the first call for an event goes past the exchange; a repeat neither raises the level nor
// reports again.
void Progress::SetEventDone(const std::string& event) {
  // A search is won before its prize is put away.
  if (std::exchange(RecordOf(event).done, 1)) return;
  zt_global.happened.push_back(event);
  zt_global.has_news = true;
  const bool is_won = GetObjectPrefix(event) == "win";
  // Stops at the largest int instead of overflowing. It is raised before Report, which sends the
  // new level.
  if (is_won && zt_global.level < std::numeric_limits<int>::max()) ++zt_global.level;
  Report(event);
}

// To those who tune the game.
void Progress::Report(const std::string& event) {
  const std::string kind = GetObjectPrefix(event), own = GetObjectName(event);
  Phone& phone = platform.phone;
  if (kind == "win")
    phone.Analytics("levelUp", {{"energy_type", platform.config["edition.currency"]},
                                {"level", std::to_string(zt_global.level)},
                                {"energy_count", "0"}});
  if (IsStep(event)) ReportShare(event);
  if (kind == "opn") phone.Analytics("UnlockLocation", {{"loc_name", own}});
  if (kind == "get") phone.Analytics("GetItem", {{"item", own}});
  if (kind == "win") Get<PlayTime>().Won(event);
}

// Counts the steps among this chapter's rows, with `at` as the number up to and including this
// event. With 10 steps before the chapter, 20 in it, 10 after it and the event as the fifth, the
// share is 100 * 15 / 40, "37.50 %".
void Progress::ReportShare(const std::string& event) {
  int steps = 0, at = -1;
  for (const ProgressRow& row : game.progress_names_room) {
    steps += IsStep(row.event);
    if (row.event == event) at = steps;
  }
  // An event that has no row in this chapter has no share to report.
  if (at < 0) return;
  char share[16];
  std::snprintf(share, sizeof share, "%.2f %%",
                100.0 * (game.steps_before + at) / (game.steps_before + steps + game.steps_after));
  const bool is_bonus = StoryOf(zt_global.Played().common.chapter) == "ext";
  platform.phone.Analytics(
      is_bonus ? "GameProgressBonus" : "GameProgressMain",
      {{is_bonus ? "game_progress_bonus" : "game_progress_main", share}, {"progress_name", event}});
}

bool Progress::IsStep(const std::string& event) {
  const std::string kind = GetObjectPrefix(event);
  return kind == "win" || kind == "use" || kind == "opn";
}

bool Progress::IsEventDone(const std::string& event) const {
  const EventRecord* record = Find(zt_global, event);
  return record && record->done == 1;
}

void Progress::SetEventStart(const std::string& event) { RecordOf(event).start = 1; }

bool Progress::IsEventStart(const std::string& event) const {
  const EventRecord* record = Find(zt_global, event);
  return record && record->start > 0;
}

// An event without a row has no conditions, and an empty parent name counts as met.
bool Progress::IsParentEventsDone(const std::string& event, const std::string& with) const {
  const ProgressRow* row = game.Row(event);
  return !row || std::ranges::all_of(row->parents, [&](const std::string& parent) {
    return parent.empty() || parent == with || IsEventDone(parent);
  });
}

std::string Progress::GetNext() const {
  for (const ProgressRow& row : game.progress_names_room)
    if (!Collection::IsFind(row.event) && !IsEventDone(row.event)) return row.event;
  return "";
}

std::string Progress::GetNextPlace() const {
  // Events that some other event waits for. An undone event outside this set holds nothing up, so
  // the player isn't sent to it.
  std::set<std::string> leading_on;
  for (const ProgressRow& row : game.progress_names_room)
    leading_on.insert(row.parents.begin(), row.parents.end());
  // Nothing waits for the last event, yet the chapter ends with it, so it is added by hand.
  if (!game.progress_names_room.empty()) leading_on.insert(game.progress_names_room.back().event);
  bool is_item_next = false;
  // Once an undone "inv" row was met, only a "rm" place will do: with "inv_box", "mg_lock" and
  // "rm_hall" undone in that order, the answer is "rm_hall".
  for (const ProgressRow& row : game.progress_names_room) {
    if (IsEventDone(row.event) || !leading_on.contains(row.event)) continue;
    const std::string kind = GetObjectPrefix(row.place);
    // An item that is opened goes along to the room where the story goes on.
    if (kind == "inv")
      is_item_next = true;
    else if (kind == "rm" || !is_item_next)
      return row.place;
  }
  return "";
}

// Writes the records directly, past SetEventDone, so mended events raise no level and send no
// reports.
void Progress::Mend() {
  auto& events = zt_global.Played().events;
  // Going backwards carries one late event all the way: if C is done, it marks its parent B, whose
  // row comes next and marks A. Going forwards would stop at B.
  for (auto row = game.progress_names_room.rbegin(); row != game.progress_names_room.rend(); ++row)
    // What was once collected is there in every game, and tells nothing of this one.
    if (events[row->event].done && !Collection::IsFind(row->event))
      for (const std::string& parent : row->parents)
        if (game.Row(parent)) events[parent].done = 1;
  if (platform.config.Flag("developer")) return;  // who may want to be between the two
  // Runs after the parents were mended, since these events follow from them.
  for (const ProgressRow& row : game.taken_along)
    if (std::ranges::all_of(row.parents, [&](const std::string& parent) { return events[parent].done; }))
      events[row.event].done = 1;
}
