/*
 * Builds the list of short cuts that change the running game: how far the story is, what is won,
 * unlocked or collected, the energy of phones and the speed of time. Each entry carries a function
 * that does the deed and answers with a line for the log. Events of the story go through
 * ProgressTools, while unlocks, finds and achievements are also written straight into zt_global.
 * The functions hold on to this module, so no entry may be used after it is gone.
 */
#include "console/cheats.h"

#include <sstream>

#include "bot/progress_tools.h"
#include "interface/int_achievements.h"
#include "interface/int_button_hint.h"
#include "interface/int_button_skip.h"
#include "rules/achievements.h"
#include "rules/collection.h"
#include "rules/levels.h"
#include "rules/minigames.h"
#include "rules/replays.h"
#include "rules/rooms.h"
#include "rules/searches.h"
#include "rules/travel.h"
#include "shared/chapters.h"
#include "shared/profile.h"

namespace {

std::vector<std::string> Things() {
  std::vector<std::string> events;
  for (const std::string& id : Collection::ThingIds()) events.push_back(Collection::ThingEvent(id));
  return events;
}

std::vector<std::string> Pieces() {
  std::vector<std::string> events;
  // Pieces are numbered from 1, and the last number belongs to them.
  for (int number = 1; number <= Collection::all_pieces; ++number)
    events.push_back(Collection::PieceEvent(number));
  return events;
}

}  // namespace

// The list is made anew at each call. `progress` refers to the module itself and not to something
// local, so the functions that hold it still work after the return.
std::vector<Cheat> Cheats::All() {
  ProgressTools& progress = Get<ProgressTools>();
  std::vector<Cheat> all;
  for (const ChapterRecord& chapter : chapters) {
    const std::string number = std::to_string(chapter.number);
    // Windows numbers F1 as 112, so chapter 1 gets 111 + 1.
    all.push_back({111 + chapter.number, "F" + number,
                   chapter.IsBonus() ? "The bonus chapter begins anew, the story is won"
                                     : "Chapter " + number + " begins anew, and nothing is unlocked",
                   [&progress, chapter] { return progress.BeginChapter(chapter), ""; }});
  }
  const std::vector<Cheat> others = {
      {35, "End", "The chapter is loaded again, or what is played again begins anew",
       [this] { return RestartCurrentLevel(); }},
      {'Q', "Q", "The next event happens", [&] { return progress.ProgressStep(), ""; }},
      {34, "Page Down", "The same", [&] { return progress.ProgressStep(), ""; }},
      {36, "Home", "On to the bonus chapter as it stands",
       [this] { return Get<Levels>().LevelSwitch("levelext"), "On to the bonus chapter"; }, true},
      {33, "Page Up", "The event that happened last is undone", [&] { return progress.UndoLast(), ""; }},
      {46, "Delete", "All happens that comes before this room's next event",
       [&] { return progress.ProgressExecuteRoom(), ""; }},
      {32, "Space", "The search is won, or the puzzle skipped", [this] { return Win(); }},
      {'H', "H", "The hint is ready; when it is, it is given. At a puzzle the skip button is ready",
       [this] { return GiveHint(); }},
      {'S', "S", "The talk or film is over; without one, the skip button is ready",
       [this] { return Skip(); }},
      {'U', "U", "The bonus chapter and all replays are unlocked", [this] { return Unlock(); }, true},
      {0, "", "Both stories have been won", [this] { return Finish(); }, true},
      {'5', "Alt+5", "All things of the collection are found", [this] { return Collect(Things(), false); },
       true},
      {0, "", "... all but one", [this] { return Collect(Things(), true); }, true},
      {'6', "Alt+6", "All pieces of the puzzle are found", [this] { return Collect(Pieces(), false); }, true},
      {0, "", "... all but one", [this] { return Collect(Pieces(), true); }, true},
      {0, "", "All achievements are earned", [this] { return EarnAll(false); }, true},
      {0, "", "... all but one", [this] { return EarnAll(true); }, true},
      {0, "", "Phones: the energy is used up", [this] { return SetEnergy(0); }},
      {0, "", "... is full", [this] { return SetEnergy(platform.phone.GetEnergyMax()); }},
      {0, "", "... tells in the log what it will remind the player of", [this] { return TellReminders(); }},
      {0, "", "... and what it is worth goes into the log", [this] { return Balance(); }},
      {0, "", "Reminders that take days come after minutes, or as usual",
       [this] {
         // Turned first, so that the answer names the new state.
         zt_global.notification_test = !zt_global.notification_test;
         return zt_global.notification_test ? "Reminders come after minutes" : "Reminders come as usual";
       },
       true},
      {'1', "Alt+1", "Time runs 2.5 times as fast, or as usual", [this] { return SetSpeed(2.5); }},
      {'2', "Alt+2", "Time runs half as fast, or as usual", [this] { return SetSpeed(0.5); }},
      {144, "Num Lock", "Time runs a fifth as fast, or as usual", [this] { return SetSpeed(0.2); }}};
  all.insert(all.end(), others.begin(), others.end());
  // The energy is read when the entry is used, not when the list is made, so each press counts
  // from the energy of that moment. to_string writes a minus but no plus, hence the "+".
  for (const int step : {-50, -5, -1, 1, 5, 10, 50})
    all.push_back({0, "", "Phones: energy " + std::string(step > 0 ? "+" : "") + std::to_string(step),
                   [this, step] { return SetEnergy(platform.phone.GetEnergy() + step); }});
  return all;
}

// --- The story

std::string Cheats::RestartCurrentLevel() {
  if (hub.is_inmenunow) return "There is no chapter in the menu";
  ProgressSection& played = zt_global.Played();
  const std::string level = played.common.chapter;
  // Outside a replay the chapter is loaded with its events untouched. The lines below are for
  // replays, whose events and remaining state are dropped before the place starts.
  if (!Get<Replays>().IsOn()) return Get<Levels>().LevelSwitch(level), level + " is loaded again";
  hub.is_forgotten = true;
  // In a replay of the kind "scr" the place is the one noted in `replayed`; in others it is the
  // room where the player stands.
  const std::string place = Get<Replays>().IsOn("scr") ? zt_global.replayed.place : played.common.currentroom;
  played.events.clear();
  zt_global.replayed.left.erase(place);
  Get<Levels>().LevelSwitch(level, place);
  return place + " begins anew";
}

// Away from puzzles it takes two presses: the first sets the waiting time to 0, the next finds it
// at 0 and presses the button.
std::string Cheats::GiveHint() {
  if (!Get<Minigames>().current_mg.empty())
    return Get<int_button_skip>().Reload(0), "The skip button is ready";
  RechargeButton& hint = Get<int_button_hint>();
  if (hint.GetTime() > 0) return hint.Reload(0), "The hint is ready";
  hint.MouseDown();
  return "The hint button is pressed";
}

// Who presses twice doesn't mean what comes after that talk or film.
std::string Cheats::Skip() {
  constexpr double too_soon = 0.5;
  // -1 means that nothing was skipped yet. After a skip at 10 s, a press at 10.3 s does nothing
  // and one at 10.5 s counts again.
  if (last_skip_ >= 0 && platform.GameTime() - last_skip_ < too_soon) return "";
  const std::string top = Get<Interface>().GetIntShown();
  const bool is_told = top == "int_dialog_character" || top == "int_dialog_video";
  // The intro counts as something to skip, though neither panel is on top there. Making the skip
  // button ready leaves last_skip_ as it is, so it doesn't hold up the next press.
  if (!is_told && Get<Rooms>().GetCurrent() != "rm_intro")
    return Get<int_button_skip>().Reload(0), "The skip button is ready";
  last_skip_ = platform.GameTime();
  if (!is_told) return Get<Travel>().GotoRoom("rm_menu"), "The intro is skipped";
  Get<Interface>().HideInt();
  return top == "int_dialog_video" ? "The film is skipped" : "The talk is skipped";
}

std::string Cheats::Win() {
  // Both names are taken before the win, since afterwards the search or puzzle may no longer be
  // shown.
  const std::string search = Get<Searches>().GetShown().place, puzzle = Get<Minigames>().current_mg;
  Get<ProgressTools>().Win();
  if (!search.empty()) return search + " is won";
  return puzzle.empty() ? "There is nothing to win here" : puzzle + " is skipped";
}

// The "std" story is marked as begun too, so this leaves more behind than the two unlocks.
std::string Cheats::Unlock() {
  zt_global.bonusunlock = zt_global.secretunlock = true;
  zt_global.progress["std"].common.gamestart = true;
  return "The bonus chapter and all replays are unlocked";
}

// Sets the two marks alone: no event happens, and the chapters stand as they did.
std::string Cheats::Finish() {
  for (const char* story : {"std", "ext"}) zt_global.progress[story].common.gamewin = true;
  return "Both stories count as won";
}

// --- What is collected

std::string Cheats::Collect(std::vector<std::string> events, bool but_one) {
  // `events` must not be empty. The name is copied because the first entry is erased below; with
  // but_one that find is also taken from the collection, even if the player had it.
  const std::string missing = events.front();
  if (but_one) {
    zt_global.collection.erase(missing);
    events.erase(events.begin());
  }
  Get<ProgressTools>().Happen(events);
  zt_global.collection.insert(events.begin(), events.end());  // also those of other chapters
  // Comes after the insertion, so that the check sees the whole collection. The number in the
  // answer counts the finds asked for, not those that are new.
  Get<Achievements>().Check();
  return std::to_string(events.size()) + " finds are in the collection" + (but_one ? ", not " + missing : "");
}

std::string Cheats::EarnAll(bool but_one) {
  const std::string first = Achievements::All().front();
  for (const std::string& id : Achievements::All()) {
    if (but_one && id == first) {
      zt_global.achievements.erase(id);
      continue;
    }
    // Goes into the profile and onto the screen, whether or not it was earned before.
    zt_global.achievements.insert(id);
    Get<int_achievements>().ShowAchievement(id);
  }
  return "All achievements are earned" + (but_one ? ", but for " + first : "");
}

// --- Phones

std::string Cheats::SetEnergy(int energy) {
  Phone& phone = platform.phone;
  // The phone takes a difference: from 12 to 20 it is told 8, from 12 to 0 it is told -12. The
  // answer reads the energy again and so tells what the phone made of it.
  phone.AddEnergy(energy - phone.GetEnergy());
  return "The energy is " + std::to_string(phone.GetEnergy()) + " of " + std::to_string(phone.GetEnergyMax());
}

std::string Cheats::TellReminders() {
  // Sent before the list is read, so that reminders set in answer to it are included.
  platform.messages.Send("Event_LocalNotifications_GetInfo");
  std::string reminders;
  // Minutes are cut, not rounded: 150 seconds read as 2 minutes.
  for (const Reminder& reminder : platform.phone.GetReminders())
    reminders += "; " + reminder.type + " in " + std::to_string(int(reminder.seconds / 60)) + " minutes";
  return reminders.empty() ? "There is nothing to remind of" : "Reminders" + reminders;
}

// Changes nothing. The time for one more energy is cut to whole seconds.
std::string Cheats::Balance() const {
  Phone& phone = platform.phone;
  std::string balance = "energy " + std::to_string(phone.GetEnergy()) + " of " +
                        std::to_string(phone.GetEnergyMax()) + ", one more each " +
                        std::to_string(int(phone.GetEnergyTime())) + " s";
  for (const char* kind : {"openho", "hint", "skip"})
    balance += std::string("; ") + kind + " costs " + std::to_string(phone.PriceOf(kind));
  return balance;
}

// --- Time

std::string Cheats::SetSpeed(double factor) {
  // From any speed but 1 the way leads back to 1: after 2.5, asking for 0.5 gives 1, and asking
  // once more gives 0.5.
  platform.speed = platform.speed == 1 ? factor : 1;
  std::ostringstream told;
  // A stream writes 2.5, where to_string would write 2.500000.
  told << "The speed of time is " << platform.speed;
  return told.str();
}
