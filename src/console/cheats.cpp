#include "console/cheats.h"

#include <chrono>
#include <thread>

#include "bot/progress_tools.h"
#include "interface/int_achievements.h"
#include "interface/int_button_hint.h"
#include "interface/int_button_skip.h"
#include "interface/timing.h"
#include "rules/achievements.h"
#include "rules/collection.h"
#include "rules/gates.h"
#include "rules/levels.h"
#include "rules/minigames.h"
#include "rules/mod_room.h"
#include "rules/saves.h"
#include "rules/searches.h"
#include "rules/travel.h"
#include "shared/names.h"
#include "shared/profile.h"

namespace {

std::vector<std::string> Things() {
  std::vector<std::string> events;
  for (const std::string& id : Collection::ThingIds()) events.push_back(Collection::ThingEvent(id));
  return events;
}

std::vector<std::string> Pieces() {
  std::vector<std::string> events;
  for (int number = 1; number <= Collection::all_pieces; ++number)
    events.push_back(Collection::PieceEvent(number));
  return events;
}

}  // namespace

std::vector<Cheat> Cheats::All() {
  ProgressTools& progress = Get<ProgressTools>();
  std::vector<Cheat> all;
  for (const ChapterRecord& chapter : chapters) {
    const std::string number = std::to_string(chapter.number);
    all.push_back({111 + chapter.number, "F" + number,
                   chapter.IsBonus() ? "The bonus chapter begins anew, the story is won"
                                     : "Chapter " + number + " begins anew, and nothing is unlocked",
                   [this, chapter] { BeginChapter(chapter); }});
  }
  const std::vector<Cheat> others = {
      {35, "End", "The chapter is loaded again", [this] { RestartCurrentLevel(); }},
      {'Q', "Q", "The next event happens", [&] { progress.ProgressStep(); }},
      {34, "Page Down", "The same", [&] { progress.ProgressStep(); }},
      {36, "Home", "On to the bonus chapter as it stands", [this] { Get<Levels>().LevelSwitch("levelext"); }},
      {33, "Page Up", "The event that happened last is undone", [&] { progress.UndoLast(); }},
      {46, "Delete", "All happens that comes before this room's next event",
       [&] { progress.ProgressExecuteRoom(); }},
      {32, "Space", "The search or puzzle is won", [this] { Win(); }},
      {'H', "H", "The hint is ready; when it is, it is given", [this] { GiveHint(); }},
      {'S', "S", "The talk or film is over; without one, the skip button is ready", [this] { Skip(); }},
      {'U', "U", "The bonus chapter and all replays are unlocked", [this] { Unlock(); }},
      {0, "", "Both stories have been won", [this] { Finish(); }},
      {'5', "Alt+5", "All things of the collection are found", [this] { Collect(Things(), false); }},
      {0, "", "... all but one", [this] { Collect(Things(), true); }},
      {'6', "Alt+6", "All pieces of the puzzle are found", [this] { Collect(Pieces(), false); }},
      {0, "", "... all but one", [this] { Collect(Pieces(), true); }},
      {0, "", "All achievements are earned", [this] { EarnAll(false); }},
      {0, "", "... all but one", [this] { EarnAll(true); }},
      {0, "", "Phones: the energy is used up", [this] { SetEnergy(0); }},
      {0, "", "... is full", [this] { SetEnergy(platform.phone.GetEnergyMax()); }},
      {0, "", "... tells in the log what it will remind the player of", [this] { TellReminders(); }},
      {0, "", "... and what it is worth goes into the log", [this] { ShowBalance(); }},
      {0, "", "Reminders that take days come after minutes, or as usual",
       [this] { zt_global.notification_test = !zt_global.notification_test; }},
      {'1', "Alt+1", "Time runs 2.5 times as fast, or as usual", [this] { SetSpeed(2.5); }},
      {'2', "Alt+2", "Time runs half as fast, or as usual", [this] { SetSpeed(0.5); }},
      {144, "Num Lock", "Time runs a fifth as fast, or as usual", [this] { SetSpeed(0.2); }},
      {'I', "I", "The interface goes or comes", [this] { InterfaceSetVisible(); }},
      {'3', "Alt+3", "Sparkles and lights go or come", [this] { Get<Gates>().ToggleLights(); }},
      {'4', "Alt+4", "Fire, dust and clouds go or come", [this] { ToggleDecorations(); }},
      {0, "", "Few frames are drawn, as on a slow machine, or all",
       [this] {
         is_braked_ = !is_braked_;
         Brake();
       }},
      {0, "", "All sounds go or come", [this] {
         is_muted_ = !is_muted_;
         const std::map<std::string, double> silence = {
             {"sfx", 0}, {"env", 0}, {"soundtrack", 0}, {"voice", 0}};
         platform.sounds.SetShares(is_muted_ ? silence : std::map<std::string, double>());
       }}};
  all.insert(all.end(), others.begin(), others.end());
  for (const int step : {-50, -5, -1, 1, 5, 10, 50})
    all.push_back({0, "", "Phones: energy " + std::string(step > 0 ? "+" : "") + std::to_string(step),
                   [this, step] { SetEnergy(platform.phone.GetEnergy() + step); }});
  return all;
}

// --- The story

void Cheats::BeginChapter(const ChapterRecord& chapter) {
  const bool is_bonus = chapter.IsBonus();
  if (is_bonus && !platform.config.Flag("edition.collector")) return;
  Get<Saves>().EndLook();
  Get<Saves>().ProgressReset("std");
  zt_global.progress["std"].common.gamewin = is_bonus;
  if (is_bonus) Get<Saves>().ProgressReset("ext");
  zt_global.bonusunlock = is_bonus;
  zt_global.secretunlock = false;
  zt_global.achievements.clear();
  zt_global.feats = {};
  zt_global.collection.clear();
  zt_global.finished.clear();
  // Such as "jump.F2=use_lighter rm_backyard": as if all before that event had happened, and in that room.
  const std::string number = std::to_string(chapter.number), jump = platform.config["jump.F" + number];
  Get<Levels>().LevelSwitch(chapter.level, jump.empty() ? number : jump);
}

void Cheats::RestartCurrentLevel() {
  if (!hub.is_inmenunow) Get<Levels>().LevelSwitch(zt_global.Played().common.chapter);
}

void Cheats::GiveHint() {
  RechargeButton& hint = Get<int_button_hint>();
  hint.GetTime() == 0 ? hint.MouseDown() : hint.Reload(0);
}

void Cheats::Skip() {
  const std::string top = Get<interface>().GetIntShown();
  if (top == "int_dialog_character" || top == "int_dialog_video")
    Get<interface>().HideInt();
  else if (Get<room>().GetCurrent() == "rm_intro")
    Get<Travel>().GotoRoom("rm_menu");
  else
    Get<int_button_skip>().Reload(0);
}

void Cheats::Win() {
  const Search search = Get<Searches>().GetShown();
  for (const SearchTask& task : search.tasks)
    for (const std::string& thing : task.things) Get<Searches>().Find(thing);
  if (search.place.empty() && !Get<Minigames>().current_mg.empty()) Get<Minigames>().Skip();
}

void Cheats::Unlock() {
  zt_global.bonusunlock = zt_global.secretunlock = true;
  zt_global.progress["std"].common.gamestart = true;
  Get<Saves>().ProfileSave();
}

void Cheats::Finish() {
  for (const char* story : {"std", "ext"}) zt_global.progress[story].common.gamewin = true;
}

// --- What is collected

void Cheats::Collect(std::vector<std::string> events, bool but_one) {
  Get<ProgressTools>().ReturnToStory();
  if (but_one) {
    zt_global.collection.erase(events.front());
    events.erase(events.begin());
  }
  Get<ProgressTools>().Happen(events);
  zt_global.collection.insert(events.begin(), events.end());  // also those of other chapters
  Get<Achievements>().Check();
}

void Cheats::EarnAll(bool but_one) {
  for (const std::string& id : Achievements::All()) {
    if (but_one && id == Achievements::All().front()) {
      zt_global.achievements.erase(id);
      continue;
    }
    zt_global.achievements.insert(id);
    Get<int_achievements>().ShowAchievement(id);
  }
}

void Cheats::SetEnergy(int energy) { platform.phone.AddEnergy(energy - platform.phone.GetEnergy()); }

void Cheats::TellReminders() {
  platform.messages.Send("Event_LocalNotifications_GetInfo");
  for (const Reminder& reminder : platform.phone.GetReminders())
    platform.Log(reminder.type + " in " + std::to_string(int(reminder.seconds / 60)) + " minutes");
}

void Cheats::ShowBalance() const {
  Phone& phone = platform.phone;
  std::string balance = "energy " + std::to_string(phone.GetEnergy()) + " of " +
                        std::to_string(phone.GetEnergyMax()) + ", one more each " +
                        std::to_string(int(phone.GetEnergyTime())) + " s";
  for (const char* kind : {"openho", "hint", "skip"})
    balance += std::string("; ") + kind + " costs " + std::to_string(phone.PriceOf(kind));
  platform.Log(balance);
}

// --- How it looks

void Cheats::SetSpeed(double factor) { platform.speed = platform.speed == 1 ? factor : 1; }

// The thread that draws is held up once for each frame.
void Cheats::Brake() {
  if (!is_braked_) return;
  const long last = std::exchange(braked_frame_, platform.drawn.frames);
  if (braked_frame_ != last) std::this_thread::sleep_for(std::chrono::milliseconds(80));
  Get<Timing>().DelayFunc(0, [this] { Brake(); }, "", "tmr_brake");
}

void Cheats::InterfaceSetVisible() {
  Object& all = scene["zt_interface"];
  all.visible = all.input = !all.input;
}

void Cheats::ToggleDecorations() {
  for (const std::string& place : game.room_names) {
    Object& moving = scene["obj_" + GetObjectName(place) + "_anim"];
    moving.visible = !moving.visible;
  }
}
