#include "bot/bot.h"

#include <algorithm>

#include "bot/places.h"
#include "interface/int_button_skip.h"
#include "interface/int_lock.h"
#include "interface/mod_interface.h"
#include "rules/composite_items.h"
#include "rules/minigames.h"
#include "rules/notes.h"
#include "rules/progress.h"
#include "rules/searches.h"
#include "shared/mod_room.h"
#include "shared/mod_subroom.h"
#include "shared/names.h"
#include "shared/profile.h"
#include "shared/travel.h"

namespace {

constexpr int longest_lock = 30, most_tries = 30;  // steps

// What comes up over the game and wants an answer, and where that is pressed.
constexpr std::pair<const char*, const char*> answers[] = {
    {"int_dialog_video", "obj_int_dialog_video_skip"},
    {"int_dialog_character", "obj_int_dialog_character_input"},
    {"int_tutorial", "obj_int_tutorial_buttons_left"},
    {"int_dialog", "obj_dialog_transpanent"},
    {"int_dialog_task", "obj_int_dialog_task"},
    {"int_cluepopup", "obj_int_cluepopup_click"},
    {"int_dialog_ho", "obj_int_dialog_ho_button"},
    {"int_map", "obj_map_btn_close"}};

}  // namespace

Bot::Bot(Application& game) : game_(game), hand_(game.platform) {
  game_.platform.speed = Setting("speed", 5);
  game_.platform.after_each_step = [this] {
    if (has_ended_ || !game_.hub || game_.platform.GameTime() < next_step_) return;
    next_step_ = game_.platform.GameTime() + Setting("step_wait_time", 1.5);
    Step();
    if (game_.platform.config.Flag("developer")) game_.platform.Log("bot, for " + event_ + ": " + hand_.Obstacle());
  };
}

Bot::~Bot() {
  game_.platform.after_each_step = nullptr;
  game_.platform.speed = 1;
}

const ProgressSection& Bot::Story() const {
  return game_.zt_global.progress[game_.zt_global.currentprogress];
}

double Bot::Setting(const char* name, double otherwise) const {
  return game_.platform.config.Number(std::string("bot.") + name, otherwise);
}

void Bot::End(bool has_won, const std::string& obstacle) {
  has_ended_ = true;
  has_won_ = has_won;
  obstacle_ = obstacle;
}

std::string Bot::Report() const {
  int done = 0;
  std::string missing;
  const auto& events = Story().events;
  for (const auto& [event, record] : events)
    if (record.done)
      ++done;
    else
      missing += ", not " + event;
  return "bot: " + std::to_string(done) + " of " + std::to_string(events.size()) + " events played" +
         (has_won_ ? missing + ", " + obstacle_ : ", stuck at " + event_ + ": " + obstacle_);
}

void Bot::Step() {
  const std::string chapter = Story().common.chapter;
  if (chapter_.empty()) chapter_ = chapter;
  if (chapter != chapter_) return End(true, chapter + " reached");
  if (hand_.IsDragging()) return hand_.Drop();
  if (AnswerWhatCameUp()) return;
  if (const std::string busy = BusyWith(); !busy.empty()) {
    if (++busy_steps_ > longest_lock) End(false, busy + " and stays so");
    return;
  }
  busy_steps_ = 0;
  if (!LookOn()) PlayOn();
}

std::string Bot::BusyWith() const {
  if (Get<int_lock>().IsLocked()) return "the lock is on";
  if (Get<subroom>().IsAnim()) return "a zone moves";
  return scene()["zt_interface_internal"].input ? "" : "the interface is off";
}

bool Bot::AnswerWhatCameUp() {
  for (const auto& [shown, answer] : answers)
    if (scene()[shown].input && scene()[shown].active && scene()[answer].input && hand_.Press(answer))
      return true;
  const std::string note = Get<Notes>().GetOpenedNoteName();
  return !note.empty() && hand_.Press(note + "_big");
}

// --- The story

std::string Bot::NextEvent() {
  std::vector<std::string> possible;
  for (const ProgressRow& row : game_.game.progress_names_room) {
    Progress& progress = Get<Progress>();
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
  const std::string event = NextEvent();
  if (event != event_ && !event_.empty() && Setting("force_quit", 0) && Get<Progress>().IsEventDone(event_)) {
    const std::string last = std::exchange(event_, "");
    LookRound([this, last](const Look& before) {
      game_.Start(chapter_);
      LookRound([this, last, before](const Look& after) {
        if (after == before) return;
        event_ = last;
        for (const auto& [object, look] : before)
          if (!after.contains(object) || after.at(object) != look)
            return End(false, "after coming back " + object + " isn't " + look);
        for (const auto& [object, look] : after)
          if (!before.contains(object)) return End(false, "after coming back " + object + " is " + look);
      });
    });
    return;
  }
  event_ = event.empty() ? event_ : event;
  if (++tries_[event] > most_tries)
    return End(false, event.empty() ? "nothing more can be done" : hand_.Obstacle());
  if (!event.empty()) Act(event, Hint(Get<Hints>().hint[event]));
}

void Bot::Act(const std::string& event, const Hint& hint) {
  if (GoTo(hint) || Touch()) return;
  if (hint.type == "get") hand_.Press(hint.get_obj);
  if (hint.type == "use") Use(hint);
  if (hint.type == "click" || hint.type == "win") Win(event) || hand_.Press(hint.clk_place);
}

bool Bot::Use(const Hint& hint) {
  if (Setting("use_place_clicks", 1) > 0 && places_shown_.insert(hint.use_place).second)
    return hand_.Press(hint.use_place);
  return ShowItem(hint.inv_obj) || hand_.Drag(hint.inv_obj, hint.use_place);
}

// What is hidden is found by its hints, a minigame is skipped.
bool Bot::Win(const std::string& event) {
  if (Get<Searches>().HasHint()) {
    const auto hints = Get<Searches>().GetHints();
    if (hints.empty()) return true;  // something flies to the list
    const std::vector<std::string>& things = hints.front();
    if (scene()[things.front()].drag) return hand_.Drag(things.front(), things.back());
    return std::ranges::all_of(things, [this](const std::string& thing) { return hand_.Press(thing); });
  }
  if (Get<Minigames>().current_mg.empty() || !event.starts_with("win_")) return false;
  if (Setting("stop_on_mg", 0)) End(false, "this one is yours");
  if (Get<int_button_skip>().GetTime() > 0) return --tries_[event], true;  // not yet
  return hand_.Press("obj_int_button_skip_button");
}

// What belongs to no event must do no harm.
bool Bot::Touch() {
  const int most = int(Setting("all_objs_touch", 1));
  const std::string zone = Get<Travel>().GetCurrentSubRoom();
  for (const std::string& name : scene().Children(zone.empty() ? Get<room>().GetCurrent() : zone)) {
    const Object& object = scene()[name];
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

// --- Going about

bool Bot::GoTo(const Hint& hint) {
  const std::string target = hint.zz.empty() ? hint.room : hint.zz;
  const std::string panel = Get<CompositeItems>().GetCurrentInv(), zone = Get<Travel>().GetCurrentSubRoom();
  const std::string here = !panel.empty() ? panel : !zone.empty() ? zone : Get<room>().GetCurrent();
  if (here == target) return false;
  if (!panel.empty()) {
    hand_.Press("spr_int_deploy_inv_close");
  } else if (!zone.empty()) {
    hand_.Press("obj_int_frame_subroom_button_" + zone);
  } else if (target.starts_with("deploy_")) {
    ShowItem(hint.zz_gate) || hand_.Press(hint.zz_gate);
  } else {
    // A zone that is finished has no gate any more; its room still has to be reached.
    const std::string gate =
        NextGate(scene(), here, here == hint.room || target == hint.room ? target : hint.room);
    hand_.Press(gate.empty() ? "way from " + here + " to " + target : gate);
  }
  return true;
}

// Until the item is among those that the bar shows.
bool Bot::ShowItem(const std::string& item) {
  const std::string slot = "hub_int_inventory_" + GetObjectName(item);
  if (!scene().Exists(slot) || scene()[slot].scale_x == 1) return false;
  const bool is_before = scene().FieldPosition(slot).x < 512;
  return hand_.Press(is_before ? "obj_int_inventory_btn_left" : "obj_int_inventory_btn_right");
}

// --- How everything stands that the player could see or press

void Bot::LookRound(std::function<void(const Look&)> then) {
  seen_all_ = std::move(then);
  look_.clear();
  zones_to_see_ = {""};  // the room itself comes last
}

bool Bot::LookOn() {
  if (!seen_all_) return false;
  if (!Get<CompositeItems>().GetCurrentInv().empty()) return hand_.Press("spr_int_deploy_inv_close") || true;
  const std::string zone = Get<Travel>().GetCurrentSubRoom();
  if (look_.empty()) {
    look_["room"] = Get<room>().GetCurrent();
    for (const std::string& gate : OpenGates(scene(), Get<room>().GetCurrent()))
      if (gate.starts_with("gzz_")) zones_to_see_.push_back(gate);
  }
  if (!zone.empty()) {
    if (PlaceBehind(zones_to_see_.back()) == zone) {
      Describe(zone);
      zones_to_see_.pop_back();
    }
    hand_.Press("obj_int_frame_subroom_button_" + zone);
  } else if (!zones_to_see_.back().empty()) {
    if (!hand_.Press(zones_to_see_.back())) End(false, hand_.Obstacle());
  } else {
    Describe(Get<room>().GetCurrent());
    for (const std::string& slot : scene().Children("obj_int_inventory")) look_[slot] = "carried";
    const auto then = std::exchange(seen_all_, nullptr);
    then(Look(look_));
  }
  return true;
}

void Bot::Describe(const std::string& name) {
  for (const std::string& child : scene().Children(name)) {
    // Sparkles come and go by themselves, and gates shine for the pointer.
    if (child.starts_with("gfx_") || child.ends_with("_focus")) continue;
    const Object& object = scene()[child];
    const bool takes_press = object.input && object.active;
    if (object.alp > 0 || takes_press)
      look_[child] = object.alp == 0 ? "pressed" : takes_press ? "seen and pressed" : "seen";
    Describe(child);
  }
}
