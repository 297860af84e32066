/*
 * After a platform step, once the waiting time is over, one thing is decided: leave the menu, let
 * go of what is dragged, answer what came up, wait while the game is busy, look round, or play on.
 * PlayOn chooses the event and Act turns its hint into a press, a drag or a walk. Whatever takes
 * longer than a moment is spread over several steps, with its state kept in the members. Counters
 * bound the repeats, so that a thing that doesn't yield ends in GetPast or BotStop.
 */
#include "bot/bot.h"

#include <algorithm>

#include "bot/answers.h"
#include "bot/progress_tools.h"
#include "content/board.h"
#include "interface/int_button_hint.h"
#include "interface/int_lock.h"
#include "interface/interface.h"
#include "interface/timing.h"
#include "rules/hint_marks.h"
#include "rules/levels.h"
#include "rules/minigames.h"
#include "rules/progress.h"
#include "rules/rooms.h"
#include "rules/searches.h"
#include "rules/zones.h"
#include "shared/chapters.h"
#include "shared/game_modes.h"
#include "shared/profile.h"

namespace {

void SaveScreenshot(Messages& messages) { messages.Send("Event_Level_CheaterSaveScreenshot"); }

// An empty handler counts as one that did nothing. So `own_ways[event]` may be asked for an event
// without an entry: the map adds an empty one.
bool Runs(const OwnWay::Handler& handler) { return handler && handler(); }

}  // namespace

Bot::Bot(Application& game) : game_(game), hand_(game.platform) {
  SetSpeed(Setting("speed"));
  AddOwnWays(*this);
  look_ = game_.platform.messages.Subscribe("Event_Look_Begins", [this](const Record&, Record&) {
    if (!has_ended_) Interrupt();
  });
  game_.platform.after_each_step = [this] {
    if (has_ended_ || !game_.hub || game_.platform.GameTime() < next_step_ || StandsStill()) return;
    // Set before Step runs, so that a step can bring the next one nearer, as FollowHint does.
    next_step_ = game_.platform.GameTime() + Setting("step_wait_time");
    Step();
  };
}

// LeaveAndComeBack writes the chapter into `bot_level` and Rest clears it, so a name found in the
// save means that the run was cut off before Rest. A save without the field gives "".
std::string Bot::BrokenOffIn(const std::string& home) {
  FileWriter files;
  Profiles profiles(files, home + "/profiles");
  nlohmann::json table;
  profiles.Load(profiles.CurrentNumber(), table);
  return SavedField<std::string>(table, "bot_level").value_or("");
}

Bot::~Bot() {
  if (hand_.IsDragging()) hand_.Drop();
  // The function holds `this` and must not outlive the bot.
  game_.platform.after_each_step = nullptr;
  SetSpeed(1);
}

void Bot::SetSpeed(double speed) {
  // A platform speed that differs from the last one set here was chosen by somebody else and
  // stays. If the bot has set 4 and a player 2, SetSpeed(1) changes `speed_` alone.
  if (game_.platform.speed == speed_) game_.platform.speed = speed;
  speed_ = speed;
}

const ProgressSection& Bot::Story() const { return game_.zt_global.Played(); }

void Bot::Interrupt() {
  Rest();
  game_.platform.Log(Report());
}

// `has_won_` has to be set before, since a run that isn't won leaves a picture of where it stood.
// The speed goes back to 1 for whoever plays on.
void Bot::Rest() {
  has_ended_ = true;
  SetSpeed(1);
  game_.zt_global.bot_level.clear();
  if (!has_won_) SaveScreenshot(game_.platform.messages);
}

void Bot::End(bool has_won, const std::string& obstacle) {
  has_won_ = has_won;
  obstacle_ = obstacle;
  // With `start` at 0 or below the game goes on and the report is logged; above 0 the program
  // quits, and the report is left to be asked for.
  if (Setting("start") <= 0) return Interrupt();
  Rest();
  game_.platform.Quit();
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
  // With 3 of 40 events missing it begins "37 of 40 events played". Then no obstacle means that
  // the bot was interrupted, an obstacle without a win that it got stuck, and with a win the
  // obstacle is the closing remark.
  std::string report =
      "bot: " + std::to_string(all - missing.size()) + " of " + std::to_string(all) + " events played";
  if (obstacle_.empty()) return report + ", stopped" + (event_.empty() ? "" : " at " + event_);
  if (!has_won_) return report + ", stuck" + (event_.empty() ? "" : " at " + event_) + ": " + obstacle_;
  // What the next chapter has brought is still to come.
  const bool leads_on = Story().common.chapter != chapter_;
  for (const std::string& event : missing)
    if (!leads_on || !game_.game.Row(event)) report += ", not " + event;
  for (const std::string& object : faked_) report += ", " + object + " never answered its press";
  return report + ", " + obstacle_;
}

// The window has lost the focus, or somebody pins notes on the screen or reads a page of the console.
bool Bot::StandsStill() const {
  return !scene()["zt_application"].active || Get<Interface>().GetIntShown() == "int_pause" ||
         scene().Exists("cheater_field");
}

// While one plays the event, time runs at the usual speed.
bool Bot::IsLeftToPerson() {
  const auto record = Story().events.find(persons_event_);
  // An event that is done, or is not among the records of the story now played, gives the play
  // back to the bot.
  if (record == Story().events.end() || record->second.done) persons_event_.clear();
  SetSpeed(persons_event_.empty() ? Setting("speed") : 1);
  return !persons_event_.empty();
}

void Bot::Step() {
  if (IsLeftToPerson()) return;
  if (game_.hub->is_inmenunow) return LeaveMenu();
  if (Story().common.chapter != chapter_) {
    if (!chapter_.empty() && Setting("one_chapter")) return End(true, "and the chapter was over");
    BeginChapter();
  }
  // The answers below press with a hand of their own, so what this one still holds is let go
  // first, one step after it was grabbed.
  if (hand_.IsDragging()) return hand_.Drop();
  const std::string came_up = AnswerWhatCameUp(game_), busy = came_up.empty() ? BusyWith() : came_up;
  if (!busy.empty()) {
    // Counts busy steps in a row. With a limit of 20, the 21st is the first to ask the event's own
    // `lock`, and further ones ask again; without a handler, or when it answers false, the bot
    // stops.
    if (++busy_steps_ > Setting("game_lock_check_max") && !Runs(own_ways[event_].lock))
      BotStop(busy + ", and it stays so");
    return;
  }
  const bool was_busy = std::exchange(busy_steps_, 0) > 0;
  if (!lookout_.IsLooking()) return PlayOn();
  if (was_busy) return;  // who has just spoken is still fading in
  lookout_.Step();
  if (++tries_["looking round"] > Setting("game_prg_repeats_count")) BotStop(hand_.Obstacle());
}

void Bot::BeginAnew(int chapter) const {
  // A number that no chapter has changes nothing. LeaveMenu then comes to its `begin` count a
  // second time and stops.
  const auto record = std::ranges::find(chapters, chapter, &ChapterRecord::number);
  if (record != std::end(chapters)) Get<ProgressTools>().BeginChapter(*record);
}

void Bot::LeaveMenu() {
  const std::string& story = game_.zt_global.currentprogress;
  if (Get<Rooms>().GetCurrent() == "rm_credits") {
    const bool has_bonus = game_.platform.config.Flag("edition.collector");
    // BeginChapter refuses a bonus chapter without this edition, so the edition is asked first;
    // otherwise the bot would stay at the credits.
    if (story == "ext" || !has_bonus || !Setting("auto_bonus"))
      return End(true, "and the credits were reached");
    BeginAnew(FirstChapterOf("ext")->number);
  } else if (lookout_.IsLooking()) {
    // The menu is halfway through LeaveAndComeBack: from here the story is entered again for the
    // second look.
    Get<Levels>().Play(story);
  } else if (!chapter_.empty() || Setting("start") <= 0) {
    BotStop("the story has led to the menu");
  } else if (tries_["begin"]++ == 0) {
    BeginAnew(int(Setting("start")));
  } else {
    BotStop("there is no such chapter in this edition");
  }
}

// What was counted in the last chapter must not shorten the tries in this one. `faked_` is kept,
// because HasWon and Report speak of the whole run.
void Bot::BeginChapter() {
  chapter_ = Story().common.chapter;
  event_.clear();
  tries_.clear();
  curiosity_.Forget();
  place_clicks_.clear();
}

std::string Bot::BusyWith() const {
  if (Get<int_lock>().IsLocked()) return "the lock is on";
  if (Get<Zones>().IsAnim()) return "a zone moves";
  return scene()["zt_interface_internal"].input ? "" : "the interface is off";
}

// It doesn't wait until a phone's cup is full again.
void Bot::FillCup() const {
  Phone& phone = game_.platform.phone;
  if (phone.SellsEnergy() && phone.GetEnergy() < phone.GetEnergyMax()) phone.AddEnergy(phone.GetEnergyMax());
}

// --- The story

std::string Bot::NextEvent() {
  // An event is possible when it isn't done and its parents are. If B and C both wait for A alone,
  // then after A the earlier row is played; with `use_alternate_progress` chance picks one, and it
  // is kept until it is done.
  if (Setting("hint_on_step")) return Get<Hints>().GetNextStep();
  std::vector<std::string> possible;
  for (const ProgressRow& row : game_.game.progress_names_room) {
    const Progress& progress = Get<Progress>();
    if (progress.IsEventDone(row.event) || !progress.IsParentEventsDone(row.event)) continue;
    if (Setting("no_hint_skip") && !Get<Hints>().hint.contains(row.event)) continue;
    if (!Setting("use_alternate_progress")) return row.event;
    possible.push_back(row.event);
  }
  // What has been begun is finished.
  if (std::ranges::find(possible, event_) != possible.end()) return event_;
  return possible.empty() ? "" : possible[size_t(game_.platform.Random(0, int(possible.size()) - 1))];
}

void Bot::PlayOn() {
  FillCup();
  const int quits = int(Setting("force_quit"));
  // Asked before the next event is chosen. LeaveAndComeBack empties `event_`, so one finished
  // event leads out of the game once.
  if (quits > 0 && !event_.empty() && Get<Progress>().IsEventDone(event_)) return LeaveAndComeBack(quits);
  const std::string event = NextEvent();
  if (!event.empty() && event != event_) {
    event_ = event;
    game_.platform.Log("bot: next is " + event, LogLevel::information);
  }
  // The empty event is counted too: while nothing is possible the steps pass, until the limit ends
  // the run. With a limit of 5 the sixth try gives up.
  if (++tries_[event] > Setting("game_prg_repeats_count"))
    return event.empty() ? BotStop("nothing more can be done") : GetPast(event);
  if (event.empty() && !walk_.IsInRoom()) return walk_.Leave();  // something may be due in the room
  // The opened map is closed by AnswerWhatCameUp in a later step, so opening it takes up this one.
  if (event.empty() || Runs(own_ways[event].force) || OpenMap()) return;
  if (const int each = int(Setting("screenshot_steps_wait")); each > 0 && ++tries_since_screenshot_ >= each) {
    tries_since_screenshot_ = 0;
    SaveScreenshot(game_.platform.messages);
  }
  if (const auto hint = Get<Hints>().hint.find(event); hint != Get<Hints>().hint.end())
    Act(Hint(hint->second));
  else
    GetPast(event);
}

void Bot::GetPast(const std::string& event) {
  // The counts are cleared first, so that an event whose `stack` has acted starts with fresh
  // tries.
  tries_.erase(event);
  insisted_ = 0;
  if (Runs(own_ways[event].stack)) return;
  if (!Setting("allow_skip")) return BotStop(hand_.Obstacle());
  Get<ProgressTools>().Happen({event});
}

void Bot::LeaveAndComeBack(int times) {
  // One allowance of steps serves both looks of a round.
  tries_["looking round"] = 0;
  game_.zt_global.bot_level = chapter_;
  // Look, go to the menu, come back through LeaveMenu, look again and compare. With `times` at 3,
  // equal looks lead to rounds with 2 and 1, and then the play goes on; the first difference stops
  // the bot.
  lookout_.LookRound([this, times, last = std::exchange(event_, "")](const Look& before) {
    Get<Levels>().LevelSwitch("menu", "game");
    lookout_.LookRound([this, times, last, before](const Look& after) {
      if (after == before) return times > 1 ? LeaveAndComeBack(times - 1) : void();
      event_ = last;
      BotStop("after coming back " + Difference(before, after));
    });
  });
}

bool Bot::OpenMap() {
  // Counted by event and place, so the same event opens the map anew in another room. A press that
  // fails isn't counted.
  int& opened = maps_opened_[{event_, walk_.Here()}];
  if (opened >= Setting("map_open") || !hand_.Press("obj_int_button_map_button")) return false;
  ++opened;
  return true;
}

void Bot::Act(const Hint& hint) {
  // A hint with a zone is fulfilled in that zone alone; being in its room is not enough.
  const bool is_there = walk_.Here() == (hint.zz.empty() ? hint.room : hint.zz);
  if (is_there && !game_.platform.config["bot.clicker." + event_].empty()) {
    persons_event_ = event_;
    return;
  }
  if (is_there && Runs(own_ways[event_].action)) return;
  if (is_there && Setting("stop_on_mg") && IsAtPuzzle()) return BotStop("this one is yours");
  if (curiosity_.Touch()) {
    // PlayOn has already counted this step as a try. It is given back, since a press out of
    // curiosity says nothing about the event.
    --tries_[event_];
    return;
  }
  if (!is_there) {
    if (!FollowHint()) walk_.GoTo(hint.room == "int_deploy_inv" ? "" : hint.room, hint.zz, hint.zz_gate);
    return;
  }
  if (Get<Searches>().HasHint() && Setting("ho_skip")) return Get<ProgressTools>().Win();
  if (FollowHint()) return;
  if (hint.type == "get") Press(hint.get_obj);
  if (hint.type == "use" && !hand_.CanReach(hint.inv_obj) && Win()) return;  // under a search's list
  // Three stages, one to a step: the place is pressed for its remark, the item is brought into
  // view, and then it is dragged. With `use_place_clicks` at 0 the first is left out.
  if (hint.type == "use" && !PressPlace(hint.use_place) && !walk_.ShowItem(hint.inv_obj))
    Drag(hint.inv_obj, hint.use_place);
  if ((hint.type == "click" || hint.type == "win") && !Win()) Press(hint.clk_place);
}

// In a zone or an item.
bool Bot::IsAtPuzzle() const {
  return event_.starts_with("win_") && Get<Searches>().GetShown().place.empty() &&
         !Get<Rooms>().GetCurrent().starts_with("mg_");
}

bool Bot::PressPlace(const std::string& place) {
  // The count goes up even when the press fails, so a place that takes no press is soon left to
  // the drag.
  return place_clicks_[place]++ < Setting("use_place_clicks") && hand_.Press(place);
}

// A puzzle that has changed since did answer.
int Bot::Insist(const std::string& object) {
  const nlohmann::json& stands = Get<Progress>().RecordOf(event_).state;
  // Three presses on one object give 1, 2, 3 while the state stays the same; if the state changes
  // after the second, the third gives 1 again.
  const bool is_again = object == insisted_on_ && stands == insisted_at_;
  insisted_on_ = object;
  insisted_at_ = stands;
  return insisted_ = is_again ? insisted_ + 1 : 1;
}

void Bot::Press(const std::string& object) {
  // With `clicks_before_fake` at 3 and `clicks_before_stop` at 6, presses 1 to 4 are real, 5 and 6
  // call the handlers directly, and the seventh gives the event up. Out of reach counts as 0: the
  // hand then merely tells the obstacle, and `tries_` sets the limit.
  const int times = hand_.CanReach(object) ? Insist(object) : 0;
  if (times > Setting("clicks_before_stop")) return GetPast(event_);
  if (times <= Setting("clicks_before_fake") + 1) return void(hand_.Press(object));
  faked_.insert(object);
  // The object is looked up again for each handler and the handler is copied, since a handler may
  // change or remove the object that holds it.
  for (const auto handler :
       {&Object::event_menter, &Object::event_mdown, &Object::event_mup, &Object::event_mleave})
    if (const Handler copy = scene()[object].*handler) scene().Run([&] { copy({object}); });
}

void Bot::Drag(const std::string& item, const std::string& place) {
  if (hand_.CanReach(item) && Insist(item) > Setting("clicks_before_stop")) return GetPast(event_);
  hand_.Drag(item, place);
}

// What is hidden is found by its hints, a minigame is skipped.
bool Bot::Win() {
  if (Get<Searches>().HasHint()) {
    const auto hints = Get<Searches>().GetHints();
    // True even without a hint to touch, so that the caller waits instead of pressing something
    // else.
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

// False where there is no hint to be had.
bool Bot::FollowHint() {
  constexpr char button[] = "obj_int_button_hint_button";
  if (!Setting("hint_on_step") || !Get<GameModes>().Has(&CustomGameMode::hint)) return false;
  // The marks of one hint stay for a while.
  const std::vector<std::string> marks = Get<HintMarks>().GetShown();
  // When the place is pressed first, `followed_` stays as it was: the marks still count as new,
  // and a later step drags the item.
  if (!marks.empty() && marks != followed_) {
    const bool is_use = marks.size() > 1 && scene()[marks.front()].drag;
    if (is_use && PressPlace(marks.back())) return true;
    followed_ = marks;
    TouchAll(marks);
    return true;
  }
  // Marks that were followed are forgotten here, so the same ones can be followed again when they
  // are still there or come back.
  followed_.clear();
  if (!hand_.CanReach(button)) return false;
  if (Get<int_button_hint>().GetTime() > 0) {
    --tries_[event_];  // not yet
    return true;
  }
  // A press that fails also ends the step, but unlike the waiting above it costs a try.
  if (!hand_.Press(button)) return true;
  next_step_ = std::min(next_step_, game_.platform.GameTime() + 1.5);  // or the marks would be gone
  // Below 0 means no picture. The function holds the messages and not the bot, which may be gone
  // when the delay is over.
  if (Setting("hint_screenshot_time") >= 0)
    Get<Timing>().DelayFunc(Setting("hint_screenshot_time"),
                            [&messages = game_.platform.messages] { SaveScreenshot(messages); });
  return true;
}

// An item and its place, or things that are pressed.
void Bot::TouchAll(const std::vector<std::string>& things) {
  // A dragged item stays in the hand until the next step drops it; things to press are all pressed
  // within this one.
  if (things.size() > 1 && scene()[things.front()].drag)
    hand_.Drag(things.front(), things.back());
  else
    for (const std::string& thing : things) hand_.Press(thing);
}
