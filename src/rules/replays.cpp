/*
 * Sets up a replay in its own section of progress and decides when it is over. Begin marks the
 * whole chapter as done and, for a scene or minigame, takes back its win alone. Ends and Win catch
 * the ways out and go to the menu through Leave. Settle then files the result under won or left,
 * from where the next Begin picks up a state that was left.
 */
#include "rules/replays.h"

#include "rules/progress.h"
#include "rules/rooms.h"
#include "shared/names.h"
#include "shared/profile.h"

namespace {

std::string WinOf(const std::string& place) { return "win_" + GetObjectName(place); }

}  // namespace

std::string Replays::SectionOf(const std::string& place) {
  const std::string kind = GetObjectPrefix(place);
  return kind == "rm" ? "exp" : kind == "ho" || kind == "mg" ? "scr" : "";
}

bool Replays::IsOn(const std::string& section) const { return zt_global.replay == section; }

void Replays::Begin(const std::string& place) {
  // Has to come first: it reads the previous place and its win record, both overwritten below.
  Settle();
  ProgressSection& section = zt_global.Played();
  section.events.clear();
  for (const ProgressRow& row : game.progress_names_room) section.events[row.event] = {.done = 1, .start = 1};
  if (IsOn("exp")) {
    // One can look closer, but not leave.
    for (const std::string& gate : scene.Children("obj_" + GetObjectName(place) + "_gates"))
      if (GetObjectPrefix(gate) != "gzz") scene.Delete(gate);
    return;
  }
  Replayed& replayed = zt_global.replayed;
  replayed.place = place;
  const bool was_left = replayed.left.contains(place);
  // The win is open again; a place left halfway gets back its start mark and saved state.
  section.events[WinOf(place)] = {.start = was_left, .state = was_left ? replayed.left[place] : nullptr};
}

bool Replays::Settle() {
  Replayed& replayed = zt_global.replayed;
  auto& events = zt_global.progress["scr"].events;
  const std::string place = std::exchange(replayed.place, "");
  // A copy, because the events are cleared before it is used.
  const EventRecord win = place.empty() ? EventRecord() : events[WinOf(place)];
  events.clear();
  if (win.done || win.start) replayed.left.erase(place);
  if (win.done)
    replayed.won.insert(place);
  else if (win.start)
    replayed.left[place] = win.state;
  return win.done;
}

std::string Replays::Menu() const { return IsOn("exp") ? "expedition" : "mysteryroom"; }

void Replays::Leave() {
  zt_global.Played().common.currentroom.clear();
  go_to_menu(Menu());
}

bool Replays::Ends(const std::string& next_room) {
  // The first room may still be shown, as no room is current then; after that every change is
  // refused.
  if (IsOn("exp")) return !Get<Rooms>().GetCurrent().empty();  // its doors lead nowhere
  if (!IsOn("scr") || next_room == zt_global.replayed.place) return false;
  Leave();
  return true;
}

bool Replays::Win(const std::string& event) {
  if (!IsOn("scr") || event != WinOf(zt_global.replayed.place)) return false;
  // Recorded so that Settle can find the win later. The bus isn't told, so no handlers run.
  Get<Progress>().SetEventDone(event);
  Leave();
  return true;
}
