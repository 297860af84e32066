#include "bot/bot.h"

#include <algorithm>

#include "bot/progress_tools.h"
#include "interface/int_button_hint.h"
#include "interface/int_lock.h"
#include "interface/mod_interface.h"
#include "interface/timing.h"
#include "rules/levels.h"
#include "rules/minigames.h"
#include "rules/mod_room.h"
#include "rules/mod_subroom.h"
#include "rules/notes.h"
#include "rules/progress.h"
#include "rules/searches.h"
#include "shared/chapters.h"
#include "shared/profile.h"

namespace {

constexpr int key_f1 = 112, space = 32;

constexpr char tips[] = "obj_int_tutorial_buttons_left", no_more_tips[] = "obj_int_tutorial_buttons_right";

// What comes up over the game and wants an answer, and where that is pressed.
constexpr std::pair<const char*, const char*> answers[] = {
    {"int_dialog_video", "obj_int_dialog_video_skip"},
    {"int_dialog_character", "obj_int_dialog_character_choise_1"},
    {"int_dialog_character", "obj_int_dialog_character_input"},
    {"int_tutorial", tips},
    {"int_dialog", "obj_dialog_transpanent"},
    {"int_dialog_task", "obj_int_dialog_task"},
    {"int_dialog_hint", "obj_int_dialog_hint_teleport_button"},
    {"int_cluepopup", "obj_int_cluepopup_click"},
    {"wnd_dialog_system_with_check", "dialog_system_with_check_button_right"},
    {"int_dialog_ho", "obj_int_dialog_ho_button"},
    {"int_map", "obj_map_btn_close"},
    {"int_strategy_guide", "btn_int_strategy_guide_button_close"}};

void SaveScreenshot(Messages& messages) { messages.Send("Event_Level_CheaterSaveScreenshot"); }

}  // namespace

Bot::Bot(Application& game) : game_(game), hand_(game.platform) {
  game_.platform.speed = Setting("speed", 5);
  game_.platform.after_each_step = [this] {
    if (has_ended_ || !game_.hub || game_.platform.GameTime() < next_step_ || StandsStill()) return;
    next_step_ = game_.platform.GameTime() + Setting("step_wait_time", 1.5);
    Step();
  };
}

Bot::~Bot() {
  if (hand_.IsDragging()) hand_.Drop();
  game_.platform.after_each_step = nullptr;
  game_.platform.speed = 1;
}

const ProgressSection& Bot::Story() const { return game_.zt_global.Played(); }

double Bot::Setting(const char* name, double otherwise) const {
  return game_.platform.config.Number(std::string("bot.") + name, otherwise);
}

void Bot::End(bool has_won, const std::string& obstacle) {
  has_ended_ = true;
  has_won_ = has_won;
  obstacle_ = obstacle;
  game_.platform.speed = 1;
  Setting("start", 0) > 0 ? game_.platform.Quit() : game_.platform.Log(Report());
}

std::vector<std::string> Bot::Missing() const {
  std::vector<std::string> missing;
  for (const auto& [event, record] : Story().events)
    if (!record.done) missing.push_back(event);
  return missing;
}

std::string Bot::Report() const {
  const std::vector<std::string> missing = Missing();
  const size_t all = Story().events.size();
  std::string report =
      "bot: " + std::to_string(all - missing.size()) + " of " + std::to_string(all) + " events played";
  if (!has_ended_) return report + ", stopped" + (event_.empty() ? "" : " at " + event_);
  if (!has_won_) return report + ", stuck" + (event_.empty() ? "" : " at " + event_) + ": " + obstacle_;
  for (const std::string& event : missing) report += ", not " + event;
  return report + ", " + obstacle_;
}

// The window has lost the focus, or somebody pins notes on the screen.
bool Bot::StandsStill() const {
  return !scene()["zt_application"].active || Get<interface>().GetIntShown() == "int_pause";
}

bool Bot::LeaveToPerson() {
  const auto record = Story().events.find(event_);
  const bool is_left = record != Story().events.end() && !record->second.done &&
                       !game_.platform.config["bot.clicker." + event_].empty();
  game_.platform.speed = is_left ? 1 : Setting("speed", 5);
  return is_left;
}

void Bot::Step() {
  if (LeaveToPerson()) return;
  if (game_.hub->is_inmenunow) return LeaveMenu();
  if (Story().common.chapter != chapter_) BeginChapter();
  if (hand_.IsDragging()) return hand_.Drop();
  if (AnswerWhatCameUp()) return;
  if (const std::string busy = BusyWith(); !busy.empty()) {
    if (++busy_steps_ > Setting("game_lock_check_max", 30)) End(false, busy + " and stays so");
    return;
  }
  busy_steps_ = 0;
  if (!lookout_.IsLooking()) return PlayOn();
  lookout_.Step();
  if (++tries_["looking round"] > Setting("game_prg_repeats_count", 100)) End(false, hand_.Obstacle());
}

void Bot::SendKey(int key) const {
  game_.platform.messages.Send("Event_Level_CheatKeyPressed", {{"key", key}});
}

void Bot::BeginAnew(int chapter) const { SendKey(key_f1 - 1 + chapter); }

void Bot::LeaveMenu() {
  const std::string& story = game_.zt_global.currentprogress;
  if (Get<room>().GetCurrent() == "rm_credits") {
    const bool has_bonus = game_.platform.config.Flag("edition.collector");
    if (story == "ext" || !has_bonus || !Setting("auto_bonus", 0))
      return End(true, "and the credits were reached");
    BeginAnew(FirstChapterOf("ext")->number);
  } else if (lookout_.IsLooking()) {
    Get<Levels>().Play(story);
  } else if (!chapter_.empty() || Setting("start", 0) <= 0) {
    End(false, "the story has led to the menu");
  } else if (tries_["begin"]++ == 0) {
    BeginAnew(int(Setting("start", 0)));
  } else {
    End(false, "there is no such chapter in this edition");
  }
}

void Bot::BeginChapter() {
  chapter_ = Story().common.chapter;
  event_.clear();
  tries_.clear();
  touched_.clear();
  place_clicks_.clear();
}

std::string Bot::BusyWith() const {
  if (Get<int_lock>().IsLocked()) return "the lock is on";
  if (Get<subroom>().IsAnim()) return "a zone moves";
  return scene()["zt_interface_internal"].input ? "" : "the interface is off";
}

// It doesn't wait until a phone's cup is full again.
void Bot::FillCup() const {
  Phone& phone = game_.platform.phone;
  if (game_.platform.config.Flag("edition.free_to_play") && phone.GetEnergy() < phone.GetEnergyMax())
    phone.AddEnergy(phone.GetEnergyMax());
}

bool Bot::AnswerWhatCameUp() {
  for (const auto& [shown, answer] : answers) {
    const char* button = answer == tips && Setting("tutorial_skip", 0) ? no_more_tips : answer;
    if (scene()[shown].input && scene()[shown].active && hand_.CanReach(button) && hand_.Press(button))
      return true;
  }
  // A window, or one of the phone's lessons.
  if (const std::string shown = Get<interface>().GetIntShown();
      shown == "int_window" || shown.starts_with("port_")) {
    game_.platform.messages.Send("Event_Android_BackPressed");  // Escape
    return true;
  }
  const std::string on_note = Get<Notes>().WhatToPress();
  return !on_note.empty() && hand_.Press(on_note);
}

// --- The story

std::string Bot::NextEvent() {
  if (Setting("hint_on_step", 0)) return Get<Hints>().GetNextStep();
  std::vector<std::string> possible;
  for (const ProgressRow& row : game_.game.progress_names_room) {
    const Progress& progress = Get<Progress>();
    if (progress.IsEventDone(row.event) || !progress.IsParentEventsDone(row.event)) continue;
    if (!Get<Hints>().hint.contains(row.event)) continue;
    if (!Setting("use_alternate_progress", 0)) return row.event;
    possible.push_back(row.event);
  }
  // What has been begun is finished.
  if (std::ranges::find(possible, event_) != possible.end()) return event_;
  return possible.empty() ? "" : possible[size_t(game_.platform.Random(0, int(possible.size()) - 1))];
}

void Bot::PlayOn() {
  FillCup();
  const int quits = int(Setting("force_quit", 0));
  if (quits > 0 && !event_.empty() && Get<Progress>().IsEventDone(event_)) return LeaveAndComeBack(quits);
  const std::string event = NextEvent();
  if (!event.empty() && event != event_) {
    event_ = event;
    game_.platform.Log("bot: next is " + event, LogLevel::information);
  }
  if (LeaveToPerson()) return;
  if (++tries_[event] > Setting("game_prg_repeats_count", 100)) {
    if (event.empty()) return End(false, "nothing more can be done");
    const bool leads_on = event == game_.game.progress_names_room.back().event;
    if (leads_on || !Setting("allow_skip", 0)) return End(false, hand_.Obstacle());
    return Get<ProgressTools>().Happen({event});
  }
  if (event.empty() && !walk_.IsInRoom()) return walk_.Leave();  // something may be due in the room
  if (event.empty() || OpenMap()) return;
  if (const int each = int(Setting("screenshot_steps_wait", 0));
      each > 0 && ++tries_since_screenshot_ >= each) {
    tries_since_screenshot_ = 0;
    SaveScreenshot(game_.platform.messages);
  }
  if (const auto own = own_ways.find(event); own != own_ways.end() && own->second()) return;
  if (Setting("hint_on_step", 0))
    FollowHint();
  else
    Act(Hint(Get<Hints>().hint[event]));
}

void Bot::LeaveAndComeBack(int times) {
  tries_["looking round"] = 0;
  lookout_.LookRound([this, times, last = std::exchange(event_, "")](const Look& before) {
    Get<Levels>().LevelSwitch("menu", "game");
    lookout_.LookRound([this, times, last, before](const Look& after) {
      if (after == before) return times > 1 ? LeaveAndComeBack(times - 1) : void();
      event_ = last;
      End(false, "after coming back " + Difference(before, after));
    });
  });
}

bool Bot::OpenMap() {
  int& opened = maps_opened_[{event_, walk_.Here()}];
  if (opened >= Setting("map_open", 0) || !hand_.Press("obj_int_button_map_button")) return false;
  ++opened;
  return true;
}

void Bot::Act(const Hint& hint) {
  if (Touch() || walk_.GoTo(hint.room == "int_deploy_inv" ? "" : hint.room, hint.zz, hint.zz_gate)) return;
  const bool is_puzzle = event_.starts_with("win_") && !Get<Searches>().HasHint() &&
                         !Get<room>().GetCurrent().starts_with("mg_");
  if (is_puzzle && Setting("stop_on_mg", 0)) return End(false, "this one is yours");
  if (hint.type == "get") hand_.Press(hint.get_obj);
  if (hint.type == "use") Use(hint);
  if (hint.type == "click" || hint.type == "win") Win() || hand_.Press(hint.clk_place);
}

void Bot::Use(const Hint& hint) {
  if (place_clicks_[hint.use_place]++ < Setting("use_place_clicks", 1))
    hand_.Press(hint.use_place);
  else if (!walk_.ShowItem(hint.inv_obj))
    hand_.Drag(hint.inv_obj, hint.use_place);
}

// What is hidden is found by its hints, a minigame is skipped.
bool Bot::Win() {
  if (Get<Searches>().HasHint()) {
    if (Setting("ho_skip", 0)) return SendKey(space), true;
    const auto hints = Get<Searches>().GetHints();
    if (!hints.empty()) TouchAll(hints.front());  // else something flies to the list
    return true;
  }
  if (Get<Minigames>().current_mg.empty() || !event_.starts_with("win_")) return false;
  SkipPuzzle();
  return true;
}

// As the button does, but at once, and on phones at no cost.
void Bot::SkipPuzzle() {
  if (hand_.CanReach("obj_int_button_skip_button")) Get<Minigames>().Skip();
}

void Bot::FollowHint() {
  // The marks of one hint stay for a while.
  const std::vector<std::string> marks = Get<Hints>().GetShown();
  if (!marks.empty() && marks != std::exchange(followed_, marks)) return TouchAll(marks);
  followed_.clear();
  if (!Get<Minigames>().current_mg.empty()) return SkipPuzzle();
  if (Get<int_button_hint>().GetTime() > 0)
    --tries_[event_];  // not yet
  else if (hand_.Press("obj_int_button_hint_button") && Setting("hint_screenshot_time", -1) >= 0)
    Get<Timing>().DelayFunc(Setting("hint_screenshot_time", 0),
                            [&messages = game_.platform.messages] { SaveScreenshot(messages); });
}

// An item and its place, or things that are pressed.
void Bot::TouchAll(const std::vector<std::string>& things) {
  if (things.size() > 1 && scene()[things.front()].drag)
    hand_.Drag(things.front(), things.back());
  else
    for (const std::string& thing : things) hand_.Press(thing);
}

// What belongs to no event must do no harm.
bool Bot::Touch() {
  for (const std::string& name : scene().Children(walk_.Here())) {
    const Object& object = scene()[name];
    const bool is_wanted = name.find("_collect") != name.npos && Setting("get_collect", 0);
    const double most = is_wanted ? 1 : Setting("all_objs_touch", 1);
    if (!object.input || !object.event_mdown || touched_[name] >= most) continue;
    const bool belongs = std::ranges::any_of(Get<Hints>().hint, [&](const auto& record) {
      const Hint& hint = record.second;
      return name == hint.get_obj || name == hint.use_place || name == hint.clk_place;
    });
    if (belongs || !hand_.Press(name)) continue;
    ++touched_[name];
    return true;
  }
  return false;
}
