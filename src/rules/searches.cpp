/*
 * Runs one search at a time, from its list coming on the screen to the win. `search_` holds what
 * is looked for, while the names found and freed lie in the state of its win record, from which
 * the lines of the list are counted anew. `Show` fills the list; `Find` records a thing at once,
 * `Leave` sends it to the list, and `Collected` takes its arrival. The win is recorded before the
 * last thing arrives, but `End` waits until `on_their_way_` is empty. Much of this reads
 * `search_`, so `Hide` resets it only after the list is gone.
 */
#include "rules/searches.h"

#include <algorithm>

#include "interface/int_blackbartext.h"
#include "interface/int_button_mini_ho.h"
#include "interface/int_inventory.h"
#include "interface/int_itempanel.h"
#include "interface/int_lock.h"
#include "interface/int_taskheader.h"
#include "interface/int_taskminipanel.h"
#include "interface/int_taskpanel.h"
#include "interface/timing.h"
#include "rules/achievements.h"
#include "rules/hint_marks.h"
#include "rules/key_tasks.h"
#include "rules/play_time.h"
#include "rules/progress.h"
#include "rules/replays.h"
#include "rules/travel.h"
#include "shared/audio.h"
#include "shared/names.h"
#include "shared/profile.h"

// --- The record

EventRecord& Searches::Record() const {
  return Get<Progress>().RecordOf("win_" + GetObjectName(search_.place));
}

// A damaged one reads as if nothing had been found.
std::set<std::string> Searches::ListOf(const std::string& search, const char* list) const {
  const nlohmann::json& state = Get<Progress>().RecordOf("win_" + search).state;
  std::set<std::string> names;
  if (state.contains(list) && state[list].is_array())
    for (const nlohmann::json& name : state[list])
      if (name.is_string()) names.insert(name);
  return names;
}

// Reads the whole list, changes it and writes it back, so a damaged one is replaced by a sound one
// with the first change. A name that is there already is not added twice. Without `has_news`,
// `Saves::ProfileLoad` could put the older file in place of this change.
void Searches::SetIn(const char* list, const std::string& what, bool is_in) {
  std::set<std::string> names = ListOf(GetObjectName(search_.place), list);
  if (is_in)
    names.insert(what);
  else
    names.erase(what);
  Record().state[list] = names;
  zt_global.has_news = true;
}

// --- On the screen

// With them the player can use items in the chapter's scenes.
bool Searches::HasFlaps() const { return Get<int_taskheader>().IsAdded(); }

bool Searches::IsListAtFoot() const { return search_.is_put_back || !search_.place.starts_with("zz_"); }

// The order decides: a search that puts things back has the item panel even when it lies in a
// zone. The answer depends on `search_`, so whoever hides the list must ask before that is reset.
SearchList& Searches::List() const {
  if (search_.is_put_back) return Get<int_itempanel>();
  if (search_.is_counted) return Get<int_button_mini_ho>();
  if (!IsListAtFoot()) return Get<int_taskminipanel>();
  return Get<int_taskpanel>();
}

TaskLine Searches::Line(const SearchTask& task) const {
  const std::string own = GetObjectName(search_.place);
  const std::set<std::string> found = Found(own), freed = Freed(own);
  const auto is_missing = [](const std::set<std::string>& names) {
    return [&names](const std::string& name) { return !names.contains(name); };
  };
  // With the things a and b and only a found, `left` is 1. The line is marked as long as one name
  // of `to_free` has not been freed; with none to free it never is. A task with a picture of its
  // own also fades.
  return {.text = "tsk_" + own + "_" + task.name,
          .picture = !task.picture.empty()
                         ? task.picture
                         : "spr_" + own + "_" + task.name + (search_.is_put_back ? "" : "_task"),
          .left = int(std::ranges::count_if(task.things, is_missing(found))),
          .counts = task.counts,
          .is_marked = std::ranges::any_of(task.to_free, is_missing(freed)),
          .place = "obj_" + own + "_use_" + task.name,
          .fades = !task.picture.empty(),
          .lies_as = task.lies_as};
}

void Searches::Show(const Search& search) {
  // Must come first: `Line`, `List` and `IsListAtFoot` below all read the member, not the
  // parameter.
  search_ = search;
  const std::string own = GetObjectName(search.place);
  const bool in_zone = search.place.starts_with("zz_");
  Get<Progress>().SetEventStart("win_" + own);
  Get<Achievements>().PassingHoStart(search.place);
  Get<Achievements>().is_searching = [this] { return HasHint(); };
  Get<PlayTime>().LogEvents_Enter_subgame("ho", own);

  const std::string own_list = search.is_counted ? "spr_" + own + "_counted"
                               : in_zone         ? "obj_" + own + "_mho_taskpanel"
                                                 : "obj_" + own + "_taskpanel";
  std::vector<TaskLine> lines;
  for (const SearchTask& task : search.tasks) lines.push_back(Line(task));
  Get<int_itempanel>().put_back = [this](const std::string& thing) { PutBack(thing); };
  const std::string beside = search.beside.empty() ? search.place : search.beside;
  if (search.is_counted) {
    Get<int_button_mini_ho>().PutInto(beside, search.list_at);
  } else if (!IsListAtFoot()) {
    Get<int_taskminipanel>().PutBeside(beside, search.list_at, search.list_size, lines.size(),
                                       !scene.Exists(own_list));
  } else {
    Get<int_taskpanel>().SetTitle(search.title);
    Freeze(search.is_frozen);
    if (HasFlaps())
      Get<int_taskheader>().Show();
    else
      Get<int_inventory>().InventoryReplace(true);
  }
  List().ShowTasks(lines, own_list);
  if (search_.changed) search_.changed();
  // The record counts what was found earlier, even if it had not reached the list when the search
  // was left. So a search can be complete here without a click, and then wins and ends at once.
  if (!IsAllFound()) return;
  if (search_.stays_open) return BringBackBar();
  Win();  // there was more to be found when it was left
  End();
}

// Undoes both ways in which `Show` takes the bar's place, without asking which one it was. It can
// run twice for a search that stays open: when all is found, and again in `Hide`.
void Searches::BringBackBar() {
  Get<int_taskheader>().Hide();
  Get<int_inventory>().InventoryReplace(false);
}

void Searches::End() {
  // Held in a local until `complete` has run, as `Hide` drops `lock_`. `complete` is copied for
  // the same reason: `Hide` empties `search_`. It runs last, so it can show the next search
  // without that being cleared again.
  const auto lock = std::exchange(lock_, nullptr);
  const Action complete = search_.complete;
  Hide();
  if (complete) complete();
}

void Searches::Hide() {
  if (search_.place.empty()) return;
  lock_ = nullptr;
  if (GetObjectPrefix(platform.input().Dragged()) != "inv") platform.input().EndDrag();
  List().Hide();
  // The set is emptied before the effects end. A `Collected` that still comes for one of these
  // things finds nothing to erase and does nothing.
  for (const std::string& thing : std::exchange(on_their_way_, {})) Get<Timing>().EndEffectHO(thing);
  if (IsListAtFoot()) {
    BringBackBar();
    platform.messages.Send("Command_Level_SetZoom", {{"zoom", false}});
  }
  Get<PlayTime>().LogEvents_Exit_subgame(GetObjectName(search_.place));
  Get<Achievements>().PassingHoStop(search_.place);
  search_ = {};
  pointed_at_.clear();
}

// --- Finding

bool Searches::IsAllFound() const {
  // A search without tasks counts as all found.
  return std::ranges::all_of(search_.tasks, [this](const SearchTask& task) { return Line(task).left == 0; });
}

void Searches::Find(const std::string& thing, const std::function<void(const Action& leave)>& first) {
  const auto task = std::ranges::find_if(search_.tasks, [&](const SearchTask& asked) {
    return std::ranges::find(asked.things, thing) != asked.things.end();
  });
  // What is not asked for, or was found before, changes nothing, so a second click on a thing
  // cannot count it twice.
  if (task == search_.tasks.end() || Found(GetObjectName(search_.place)).contains(thing)) return;
  SetIn("found", thing);
  on_their_way_.insert(thing);
  if (!search_.find_sound.empty()) Get<Audio>().PlayAudio("sfx", search_.find_sound);
  Get<HintMarks>().DeleteHintFx();
  Get<Achievements>().PassingHoCheck(search_.place);
  Get<int_blackbartext>().PutAside();  // it may cover what is searched
  // The win does not wait for the thing to arrive. With `stays_open` it is left to `MayEnd`.
  if (IsComplete()) Win();
  Get<int_taskheader>().BringForward("taskpanel");
  // Keeps the line's number, not the iterator, because `first` may call this much later, when
  // `search_` has been reset. After `Hide` the thing is no longer on its way, and the number isn't
  // used.
  const Action leave = [this, thing, line = size_t(task - search_.tasks.begin())] {
    if (on_their_way_.contains(thing)) Leave(thing, line);
  };
  first ? first(leave) : leave();
}

void Searches::PutBack(const std::string& thing) {
  if (search_.seen_after <= 0) return Find(thing);
  // The find counts at once; only the way to the list waits for `seen_after` seconds.
  Find(thing, [this, thing](const Action& leave) {
    Get<int_itempanel>().Conceal(thing);
    Get<Timing>().DelayFunc(search_.seen_after, leave);
  });
}

void Searches::Leave(const std::string& thing, size_t line) {
  // Copied before anything is called: `changed` may hide the search, and then neither the task nor
  // the function itself would be there any more.
  const bool strikes_at_once = search_.tasks[line].strikes_at_once;
  const Action changed = search_.changed;
  const Action collected = [this, thing, line] { Collected(thing, line); };
  if (!strikes_at_once) List().Collect(thing, line, collected);
  if (changed) changed();
  if (!strikes_at_once) return;
  scene.Delete(thing);
  // There is no flight to wait for, so the arrival is told directly. If `changed` has hidden the
  // search, `Collected` returns at its first line.
  collected();
}

void Searches::Collected(const std::string& thing, size_t line) {
  if (on_their_way_.erase(thing) == 0) return;  // its place has been left
  // Counted from the record, not from arrivals: if a and b of one task are both found and a
  // arrives first, `left` is already 0.
  List().SetTask(line, Line(search_.tasks[line]));
  // Only the last arrival ends the search. With two things under way, the first leaves one in the
  // set and returns here, even if all is found.
  if (!on_their_way_.empty() || !IsAllFound()) return;
  search_.stays_open ? BringBackBar() : End();
}

void Searches::MayEnd() {
  // Cleared first, or `IsComplete` could never be true. If something is still to be found, the
  // last `Find` now wins; if something is still on its way, `Collected` ends the search.
  search_.stays_open = false;
  if (search_.place.empty() || !IsComplete()) return;
  Win();
  if (on_their_way_.empty()) End();
}

// Whoever closes the game now has won, and stands in the room that the scene leads back to.
void Searches::Win() {
  // Held from here until `End` has run `complete`, or until `Hide`.
  lock_ = Get<int_lock>().Hold();
  Get<Progress>().SetEventDone("win_" + GetObjectName(search_.place));
  if (!search_.new_task.empty() && !Get<Replays>().IsOn()) Get<KeyTasks>().KeyTaskAdd(search_.new_task);
  if (!search_.exitroom.empty()) zt_global.Played().common.currentroom = search_.exitroom;
  Get<Achievements>().PassingHoWin(search_.place);
}

void Searches::Free(const std::string& what, bool is_free) {
  SetIn("freed", what, is_free);
  Get<int_blackbartext>().BBTHide();  // it told what was missing
  for (size_t line = 0; line < search_.tasks.size(); ++line)
    if (std::ranges::find(search_.tasks[line].to_free, what) != search_.tasks[line].to_free.end())
      List().SetTask(line, Line(search_.tasks[line]));
  // Copied, since the function would be destroyed while it runs if it hid the search.
  if (const Action changed = search_.changed) changed();
}

void Searches::Freeze(bool is_frozen) {
  search_.is_frozen = is_frozen;
  Get<int_taskpanel>().SetFreeze(is_frozen);
}

// --- Hints

bool Searches::HasHint() const {
  return !search_.place.empty() && !search_.is_frozen && !(search_.stays_open && IsAllFound());
}

std::vector<std::vector<std::string>> Searches::GetHints() const {
  std::vector<std::vector<std::string>> hints;
  // What `PointAt` set goes before everything else, whether or not it can be pressed, until it is
  // set anew or the search is hidden.
  if (!pointed_at_.empty()) return {pointed_at_};
  const auto can_be_pressed = [this](const std::string& thing) {
    const Object* object = scene.Find(thing);
    return object && platform.input().IsOpen(*object);
  };
  // With a zone open over the scene, only hints for that zone count; a hint that names no zone
  // belongs to the search's own place.
  const std::string zone = Get<Travel>().GetCurrentSubRoom(), here = zone.empty() ? search_.place : zone;
  for (const SearchTask& task : search_.tasks) {
    if (Line(task).left == 0) continue;
    // At most one hint comes from each unfinished task. All its things must be open to a press, so
    // a pair with one half covered is passed over.
    const auto hint = std::ranges::find_if(task.hints, [&](const SearchHint& shown) {
      return (shown.zone.empty() ? search_.place : shown.zone) == here &&
             std::ranges::all_of(shown.things, can_be_pressed);
    });
    if (hint != task.hints.end()) hints.push_back(hint->things);
  }
  // Where nothing can be found at the moment, the way leads out.
  if (hints.empty() && !zone.empty()) hints.push_back({"obj_int_frame_subroom_button_" + zone});
  return hints;
}

void Searches::ShowHint() {
  const std::vector<std::vector<std::string>> hints = GetHints();
  if (hints.empty()) return LogTrace("Warning! No available tasks for hinterface.");
  Record().state["hint_clk"] = true;  // such a win is none without hints
  Get<HintMarks>().DeleteHintFx();
  // A badge tells nothing of what is missing: one after the other.
  const int chosen = search_.is_counted ? 0 : platform.Random(0, int(hints.size()) - 1);
  // A copy, because the picture is added to it. The first thing decides which line's picture that
  // is; if it belongs to no task, as with the way out of a zone, nothing is added.
  std::vector<std::string> shown = hints[size_t(chosen)];
  // Where the list shows pictures, also what it is that lies there.
  for (const SearchTask& task : search_.tasks)
    if (std::ranges::find(task.things, shown[0]) != task.things.end()) {
      shown.push_back(Line(task).picture);
      break;
    }
  for (const std::string& thing : shown) {
    List().BringIntoSight(thing);
    Get<HintMarks>().HintShowAnim(thing, true);
  }
}
