/*
 * Measures how long the player spends in each place, counts what is won there and gives
 * achievements for it. Start and Stop run a stopwatch per place, and Measure writes its time into
 * the progress record. A win takes the stopwatch away, updates the feats in the profile and calls
 * Check, which compares them with the table. Earn stores an achievement in the profile at once and
 * lists it as untold; WaitForQuiet then looks again and again until nothing is in the way, and
 * Tell shows the notices.
 */
#include "rules/achievements.h"

#include <algorithm>

#include "interface/int_achievements.h"
#include "interface/int_blackbartext.h"
#include "interface/int_inventory.h"
#include "interface/int_lock.h"
#include "interface/int_tutorial.h"
#include "interface/timing.h"
#include "rules/collection.h"
#include "rules/notes.h"
#include "rules/play_time.h"
#include "rules/progress.h"
#include "rules/replays.h"
#include "rules/rooms.h"
#include "rules/travel.h"
#include "rules/tutorial.h"
#include "shared/audio.h"
#include "shared/names.h"
#include "shared/profile.h"

namespace {

int SolvedScenes(const Profile& profile) { return int(profile.feats.scenes.size()); }
// A run of quick wins, which PassingHoWin sets back to 0 after a slow one; quick_minigames is a
// running total. The solved ones are sets, so a name counts once however often it is won.
int QuickScenes(const Profile& profile) { return profile.feats.quick_scenes; }
int SolvedMinigames(const Profile& profile) { return int(profile.feats.minigames.size()); }
int QuickMinigames(const Profile& profile) { return profile.feats.quick_minigames; }

struct Achievement {
  const char* id;
  int (*count)(const Profile&) = nullptr;  // none: it is earned at one moment
  int needed = 0;
};

// Check gives the rows with a count; the others come from PassingHoCheck and PassingHoWin, which
// name them. The profile keeps these ids, so a renamed one would have to be earned again.
constexpr Achievement achievements[] = {
    {"not_hint_ho_0", SolvedScenes, 1},
    {"not_hint_ho_1", SolvedScenes, 3},
    {"not_hint_ho_2", SolvedScenes, 5},
    {"not_hint_ho_3", SolvedScenes, 10},
    {"not_hint_ho_4", SolvedScenes, 20},
    {"ho_three_1", QuickScenes, 3},
    {"ho_three_2", QuickScenes, 5},
    {"ho_three_3", QuickScenes, 10},
    {"ho_three_obj_three"},
    {"ho_five_obj_five"},
    {"ho_ten_obj_ten"},
    {"ho_ten_min"},
    {"ho_one_min"},
    {"not_skip_mg_0", SolvedMinigames, 1},
    {"not_skip_mg_1", SolvedMinigames, 3},
    {"not_skip_mg_2", SolvedMinigames, 5},
    {"not_skip_mg_3", SolvedMinigames, 10},
    {"not_skip_mg_4", SolvedMinigames, 20},
    {"mg_one_min", QuickMinigames, 1},
    {"get_collect2_2", Collection::Pieces, Collection::all_pieces},
    {"get_collect_2", Collection::Things, Collection::all_things},
};

constexpr std::pair<size_t, const char*> series[] = {
    {3, "ho_three_obj_three"}, {5, "ho_five_obj_five"}, {10, "ho_ten_obj_ten"}};  // finds in as many seconds

std::string HasNoStopwatch(const std::string& name) {
  return name + " was won without a stopwatch: its time counts for no achievement";
}

bool Has(const EventRecord& record, const char* mark) {
  return record.state.is_object() && record.state.contains(mark);
}

}  // namespace

// --- The time that is spent in a place: it goes on when the player comes back, also on another day

double Achievements::TimeOf(const Visit& visit) const {
  // With 40 seconds before, a start at 100 and the play time now at 130, this gives 70.
  return visit.before + (visit.since ? Get<PlayTime>().Now() - *visit.since : 0);
}

std::string Achievements::NameOf(const std::string& place) const {
  // Start, Stop and the wins must arrive at the same name for a place, since it is the key of
  // visits_ and part of the record's name.
  const std::string named = place.empty() ? Get<Rooms>().GetCurrent() : place, own = GetObjectName(named);
  return own.empty() ? named : own;
}

void Achievements::Start(const std::string& place) {
  if (!Counts()) return;
  const std::string name = NameOf(place);
  const auto [visit, is_first] = visits_.try_emplace(name);
  // Read for a new entry only: if the stopwatch were running, a time that Measure had stored would
  // be counted twice. For the same reason a second Start leaves `since` as it is.
  if (is_first) visit->second.before = Get<Progress>().RecordOf("win_" + name).Number("time_passing");
  if (!visit->second.since) visit->second.since = Get<PlayTime>().Now();
}

void Achievements::Stop(const std::string& place) {
  // Must come first, because Measure passes over visits whose stopwatch stands still.
  Measure();
  const auto visit = visits_.find(NameOf(place));
  if (visit == visits_.end()) return;
  visit->second.before = TimeOf(visit->second);
  visit->second.since.reset();
}

void Achievements::Measure() {
  // Writes the whole time and leaves the visit unchanged, so calling it often adds nothing.
  for (const auto& [name, visit] : visits_)
    if (visit.since) Get<Progress>().RecordOf("win_" + name).state["time_passing"] = TimeOf(visit);
}

// --- What is done there

bool Achievements::Counts() const { return !Get<Replays>().IsOn("scr"); }

bool Achievements::IsSkipped(const std::string& name) const {
  return Has(Get<Progress>().RecordOf("win_" + name), "skip_clk");
}

void Achievements::PassingMgWin(const std::string& puzzle) {
  if (!Counts()) return;
  const std::string name = NameOf(puzzle);
  // Takes the visit out of the map, so a second call without a new Start finds no stopwatch and
  // can't count as quick again.
  const auto visit = visits_.extract(name);
  if (!visit) LogTrace(HasNoStopwatch(name), LogLevel::information);
  if (!IsSkipped(name)) {
    zt_global.feats.minigames.insert(name);
    if (visit && TimeOf(visit.mapped()) <= 60) ++zt_global.feats.quick_minigames;
  }
  Check();
}

void Achievements::SoundMgWin(const std::string& puzzle) {
  if (Counts()) Get<Audio>().PlayAudio("sfx", puzzle.empty() ? "audio/aud_win_mg" : "audio/aud_win_mmg");
}

// Between two finds time runs whatever the player does.
void Achievements::PassingHoCheck(const std::string& place) {
  const auto visit = visits_.find(NameOf(place));
  if (!Counts() || visit == visits_.end() || IsSkipped(visit->first)) return;
  std::vector<double>& finds = visit->second.finds;
  finds.push_back(platform.GameTime());
  // Finds at 10, 11.5 and 12.8 seconds: the third looks back to the first, 2.8 is within 3, and
  // "ho_three_obj_three" is earned. The test of the size comes first, as the index would otherwise
  // wrap below zero.
  for (const auto& [count, id] : series)
    if (finds.size() >= count && finds.back() - finds[finds.size() - count] <= double(count)) Earn(id);
}

void Achievements::PassingHoWin(const std::string& place) {
  const std::string name = NameOf(place);
  if (!Counts() || IsSkipped(name)) return;
  // A hint keeps the scene out of the solved ones, but its time still counts below.
  if (!Has(Get<Progress>().RecordOf("win_" + name), "hint_clk")) zt_global.feats.scenes.insert(name);
  if (const auto visit = visits_.extract(name)) {
    const double time = TimeOf(visit.mapped());
    int& in_a_row = zt_global.feats.quick_scenes;
    // Wins in 170, 175, 200 and 100 seconds make it 1, 2, 0 and 1. A win without a stopwatch
    // leaves it alone.
    in_a_row = time <= 180 ? in_a_row + 1 : 0;
    if (time > 600) Earn("ho_ten_min");
    if (time < 60) Earn("ho_one_min");
  } else {
    LogTrace(HasNoStopwatch(name), LogLevel::information);
  }
  Check();
}

// --- What it earns

std::vector<std::string> Achievements::All() {
  std::vector<std::string> all;
  for (const Achievement& achievement : achievements) all.emplace_back(achievement.id);
  return all;
}

std::pair<int, int> Achievements::WayTo(const std::string& id, const Profile& profile) {
  // The id must be one from the table, such as All returns, because the result is dereferenced at
  // once.
  const Achievement& wanted = *std::ranges::find(achievements, id, &Achievement::id);
  return {wanted.count ? wanted.count(profile) : 0, wanted.needed};
}

void Achievements::Check() {
  // Thresholds passed long ago come up again on each call; Earn drops the ids that the profile has
  // already.
  for (const Achievement& achievement : achievements)
    if (achievement.count && achievement.count(zt_global) >= achievement.needed) Earn(achievement.id);
}

void Achievements::Earn(const std::string& id) {
  // The insertion stands last, so nothing is stored in another edition or in a replay. It also
  // tells whether the id is new.
  if (!platform.config.Flag("edition.collector") || !Counts() || !zt_global.achievements.insert(id).second)
    return;
  platform.phone.Analytics("GotAchievs", {{"achive_name", id}});
  // Called after the insertion, so that the last missing achievement is seen as done; here only
  // its log and analytics matter.
  IsAllProgressDone();
  zt_global.untold.push_back(id);
  TellSoon();
}

// After what the deed leads to, such as a film, also if a zone shuts or a room is left before that.
void Achievements::TellSoon() { WaitForQuiet(6); }

void Achievements::WaitForQuiet(int looks) {
  if (zt_global.untold.empty()) return;
  if (looks == 0) return Tell();
  // It takes six quiet looks in a row, 0.1 seconds apart. One that isn't quiet starts the count at
  // six again.
  Get<Timing>().DelayFunc(
      0.1, [=, this] { IsQuiet() ? WaitForQuiet(looks - 1) : TellSoon(); }, "", "tmr_achievements");
}

// The notice covers nothing that is searched, and leads nobody away from a prize, or from what a tip has
// asked of him. What else is to be read comes first.
bool Achievements::IsQuiet() const {
  // is_searching may be unset, and calling an empty function throws, so it is tested first.
  return !(is_searching && is_searching()) && !Get<int_lock>().IsLocked() && !Get<Travel>().IsMoving() &&
         !Get<int_inventory>().IsReceiving() && Get<Interface>().GetIntShown().empty() &&
         Get<Notes>().NoteIsClose() && !Get<int_blackbartext>().HasItsTime() &&
         !Get<int_tutorial>().HasNews() && !Get<Tutorial>().IsFollowed();
}

void Achievements::Tell() {
  Get<int_achievements>().pressed = [this] { Get<Travel>().GotoRoom("rm_achievements", false); };
  // Goes through a copy, since the callback below erases from the list itself.
  for (const std::string& id : std::vector(zt_global.untold)) {
    // An id stays untold until its callback runs, so without this a second Tell would queue its
    // notice twice.
    if (!announced_.insert(id).second) continue;
    // One that the end of a chapter or of the game cuts short is told again in the next.
    Get<int_achievements>().ShowAchievement(id, [this, id] { std::erase(zt_global.untold, id); });
  }
  Get<Tutorial>().TutorialShow("tutorial_achievements");
}

bool Achievements::IsAllProgressDone(const std::string& part) {
  if (!part.empty()) zt_global.finished.insert(part);
  std::string missing;
  // Collects the names that are not there yet; if the string stays empty, both stories and the
  // whole table are done.
  const auto check = [&missing](const std::set<std::string>& done, const std::string& wanted) {
    if (!done.contains(wanted)) missing += " " + wanted;
  };
  for (const char* story : {"main_game", "bonus_game"}) check(zt_global.finished, story);
  for (const std::string& id : All()) check(zt_global.achievements, id);
  platform.Log(missing.empty() ? "All is done and earned" : "Still missing:" + missing,
               LogLevel::information);
  if (missing.empty()) platform.phone.Analytics("EndContent", {});
  return missing.empty();
}
