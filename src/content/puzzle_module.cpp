/*
 * Carries a puzzle from the player's touch to its win in the story. A press or drop changes the
 * board and then calls Moved or Moving; both go through Keep, which saves the board and records a
 * win at once, while GoOn shows the solved picture and plays the story's steps afterwards. Begin
 * and Leave bracket the time on the screen, outside which no win is recorded. While pieces move,
 * Hold keeps the lock, and presses made meanwhile wait. BelongTo has to come first, as Load and
 * Begin do nothing without a room.
 */
#include "content/puzzle_module.h"

#include <cmath>
#include <numbers>

#include "content/check.h"
#include "content/light.h"
#include "content/story_place.h"
#include "interface/int_blackbartext.h"
#include "interface/timing.h"
#include "rules/achievements.h"
#include "rules/play_time.h"
#include "rules/progress.h"
#include "shared/audio.h"
#include "shared/names.h"
#include "shared/profile.h"

namespace {

constexpr char puzzle_music[] = "audio/aud_mg_mus";
constexpr double light_alp = 0.4, shine_alp = 0.7, shine_time = 0.8;
constexpr double looked_at_time = 2;  // a solved picture
// Seconds until a held piece first goes on by itself, seconds between its further steps, and how
// far the pointer may stray meanwhile.
constexpr double held_after = 0.5, held_pause = 0.3, held_still = 12;

// It comes with the win, and so is recorded with it.
bool IsTaken(const Step& step) { return step.names.starts_with("get_"); }

}  // namespace

// --- How a puzzle is played

void PuzzleModule::BelongTo(StoryPlace& room, const PuzzleStory& story) {
  room_ = &room;
  story_ = story;
}

void PuzzleModule::Load() {
  if (!room_) return;
  const Progress& progress = Get<Progress>();
  Board& board = GetBoard();
  // The saved state may be older than the win. The loop then solves the board until IsSolved
  // agrees, so a board's Solve has to get there after finitely many calls.
  board.Load(Get<Progress>().RecordOf(story_.event).state);
  while (progress.IsEventDone(story_.event) && !board.IsSolved()) board.Solve();
  Show();
}

void PuzzleModule::Begin() {
  const Progress& progress = Get<Progress>();
  if (is_shown_ || !room_ || progress.IsEventDone(story_.event)) return;
  if (!progress.IsParentEventsDone(story_.event)) return;
  is_shown_ = true;
  if (story_.has_buttons)
    Get<Minigames>().MiniGameShow(*this, story_.name, HasDifficulty(), HasLongWait());
  else
    Get<PlayTime>().LogEvents_Enter_subgame("mg", GetObjectName(story_.event));
  if (!story_.drag_mode) platform.phone.PortWindow("drag_mode", "0");
  GetBoard().Save(Get<Progress>().RecordOf(story_.event).state);  // a look at it is no move
  Show();
  // The game may have been left when the pieces were still moving.
  Win();
  GoOn(0);
}

void PuzzleModule::Leave() {
  // The exchange makes a second call harmless: Win leaves by itself, and the zone or minigame may
  // be left again later.
  if (!std::exchange(is_shown_, false)) return;
  // An item from the inventory stays in the player's hand; only a drag of something else ends with
  // the puzzle.
  if (GetObjectPrefix(platform.input().Dragged()) != "inv") platform.input().EndDrag();
  if (story_.has_buttons)
    Get<Minigames>().MiniGameHide(story_.name);
  else
    Get<PlayTime>().LogEvents_Exit_subgame(GetObjectName(story_.event));
  if (!story_.drag_mode) platform.phone.PortWindow("drag_mode", "1");
}

bool PuzzleModule::Keep() {
  // Remembered before Win, which leaves the puzzle and so clears is_shown_. Otherwise the winning
  // move would look as if the player had gone, and Moved wouldn't go on.
  const bool is_played = is_shown_;
  if (is_played) Get<int_blackbartext>().PutAside();
  GetBoard().Save(Get<Progress>().RecordOf(story_.event).state);
  zt_global.has_news = true;
  if (is_played && !GetInfo().empty()) Get<Minigames>().UpdateInfoText();
  Win();
  return is_played;
}

void PuzzleModule::Win() {
  if (!is_shown_ || !GetBoard().IsSolved()) return;
  if (story_.is_riddle) Get<Achievements>().PassingMgWin(story_.name);
  Leave();
  // Recorded before anything of the win is shown, so closing the game during the clips loses
  // neither the win nor the items that come with it.
  Get<Progress>().SetEventDone(story_.event);
  for (const Step& step : story_.then)
    if (IsTaken(step)) Get<Progress>().SetEventDone(step.names);
}

void PuzzleModule::Moved(double seconds) {
  if (Keep()) GoOn(seconds);
}

Action PuzzleModule::Moving(bool turns) {
  Keep();
  // The action carries the hold. If it is dropped without being called, its share of the lock goes
  // with it.
  return [this, held = Hold(turns)] {
    Show();
    GoOn(0);
  };
}

void PuzzleModule::GoOn(double seconds) {
  if (!GetBoard().IsSolved()) return;
  // With the usual 0.2 seconds of Moved and some pieces to shine, the story's own steps begin
  // after 0.2 + 2 = 2.2 seconds.
  Steps plays = {Wait(seconds)};
  if (!Pieces().empty())
    plays.insert(plays.end(), {Now([this](StoryPlace&) {
                                 for (const std::string& piece : Pieces()) Shine(piece);
                               }),
                               Wait(looked_at_time)});
  plays.insert(plays.end(), story_.plays.begin(), story_.plays.end());
  plays.push_back(Now([this](StoryPlace&) {
    if (story_.is_riddle) Get<Achievements>().SoundMgWin(story_.name);
    Show();
  }));
  Steps then = story_.then;
  // Win has already recorded these items, so their steps are replaced by ones that only let the
  // outcome happen. The name stays on the step.
  for (Step& step : then)
    if (IsTaken(step))
      step = Now([event = step.names](StoryPlace& place) { place.outcomes.Happen(event); }, step.names);
  room_->playback.PlayThen(plays, story_.event, then);
}

void PuzzleModule::Skip() {
  if (!is_shown_ || Get<int_lock>().IsLocked()) return;
  const double seconds = Pieces().empty() ? 0 : 0.5;
  for (const std::string& piece : Pieces()) Fade(piece, 0, seconds);
  GetBoard().Solve();
  // Moving is called while the lambda is being built, not after the delay: the skip is saved and
  // the lock taken at once. With pieces it takes 0.5 seconds to fade them out and 0.5 to bring
  // them back in their new places; then `arranged` goes on.
  Get<Timing>().DelayFunc(seconds, [=, this, arranged = Moving()] {
    Show();
    for (const std::string& piece : Pieces())
      scene.Animate(piece, &Properties::alp, {{0, Ease::smooth, 0}, {seconds, Ease::smooth, 1}});
    Get<Timing>().DelayFunc(seconds, arranged);
  });
}

void PuzzleModule::Reset() {
  if (is_shown_ && !Get<int_lock>().IsLocked()) StartOver();
}

void PuzzleModule::StartOver() {
  // Presses that still wait compare this count with the one they remember, and are dropped when it
  // differs.
  ++forgotten_;
  GetBoard().Reset();
  Keep();
  Show();
}

void PuzzleModule::ShowSolved(const std::string&) {
  // Only the board and the picture change here; nothing is saved or won.
  GetBoard().Solve();
  Show();
}

int_lock::Held PuzzleModule::Hold(bool turns) {
  int_lock::Held held = moving_.lock();
  // Moves that overlap share one hold. The lock's own hold is wrapped in a new pointer, so that
  // moving_ expires with the last moving piece even if something else keeps the lock.
  if (!held) moving_ = held = std::make_shared<int_lock::Held>(Get<int_lock>().Hold());
  Get<int_lock>().OnPress([this, turns] {
    if (moving_.expired() || (!turns && platform.input().IsSecondPress(slow_double_press_steps))) return;
    // Once it is won or left, none counts.
    Get<int_lock>().DoAfterwards(
        [this, at = platform.input().Position(), before = forgotten_] {
          if (forgotten_ == before) platform.input().PressLate(at);
        },
        [this] {
          // Asked while the press waits: it hurries the animations as long as a piece holds the
          // lock, and answers whether one still does.
          if (!moving_.expired()) scene.Hurry("zt_level_internal");
          return !moving_.expired();
        });
  });
  return held;
}

void PuzzleModule::HoldFor(double seconds) {
  // The empty callback is there to carry the hold until the time is over.
  Get<Timing>().DelayFunc(seconds, [held = Hold()] {});
}

// --- A minigame's moments

void PuzzleModule::UseItem(const std::string& item) {
  if (room_) room_->UseItem(item);
}

void PuzzleModule::PreOpen() {
  if (room_) room_->PlayAmbience();
  Get<Audio>().PlayMusEnv(puzzle_music, true);  // also where music plays in the room
}

void PuzzleModule::Close() { Get<Audio>().LeaveMusEnv(puzzle_music); }

void PuzzleModule::Need(const std::string& object) {
  Get<Check>().Names(object, name.empty() ? story_.event : name, !scene.Exists(object));
}

// --- What the player touches

void PuzzleModule::Answer(const std::string& piece, CursorId cursor, std::function<bool()> can) {
  Need(piece);
  Get<Check>().MayHave(piece + "_light");
  Object& object = scene[piece];
  object.input = true;
  object.event_menter = [this, piece, cursor, can = std::move(can)] {
    if (can && !can()) return;
    Get<Cursors>().SetCursor(cursor);
    Light(piece, light_alp);
  };
  // Leaving doesn't ask `can`: the answer may have changed since the pointer came, and the light
  // has to go out anyway.
  object.event_mleave = [this, piece] {
    Get<Cursors>().SetCursor(CURSOR_DEFAULT);
    Light(piece, 0);
  };
}

void PuzzleModule::OnPress(const std::string& piece, Action press, std::function<bool()> can) {
  Answer(piece, CURSOR_HAND, std::move(can));
  scene[piece].event_mdown = std::move(press);
}

void PuzzleModule::OnTurn(const std::string& piece, std::function<void(int by)> turn) {
  Object& object = scene[piece];
  // The handler set before is kept as the first step, so OnPress has to come before OnTurn. The
  // wheel below counts only by its direction: turned by 3 or by 1, it makes one step.
  object.event_mdown = [this, press = object.event_mdown, go_on = [turn] { turn(1); }](const ::Event& event) {
    press(event);
    GoOnWhileHeld(event.sender, platform.input().Position(), go_on, held_after);
  };
  object.event_mwheel = [turn](const ::Event& event) {
    if (event.turned != 0) turn(event.turned > 0 ? 1 : -1);
  };
}

void PuzzleModule::GoOnWhileHeld(const std::string& piece, Point at, const Action& press, double seconds) {
  const auto go_on = [=, this] {
    const Input& input = platform.input();
    const Point now = input.Position();
    // Measured from where the press began, so slow drifting adds up: 9 across and 8 down is about
    // 12.04, which ends it.
    const bool is_still = std::hypot(now.x - at.x, now.y - at.y) < held_still;
    if (!is_shown_ || input.Pressed() != piece || !input.Dragged().empty() || !is_still) return;
    // While the lock is on, this step is left out but the waiting goes on. Otherwise a piece that
    // is still turning would end the repetition.
    if (!Get<int_lock>().IsLocked()) {
      if (input.ReachedAt(now) != piece) return;  // it has gone from there
      press();
    }
    GoOnWhileHeld(piece, at, press, held_pause);
  };
  Get<Timing>().DelayFunc(seconds, go_on, "", "tmr_held_piece");
}

void PuzzleModule::OnDrag(const std::string& piece, const std::string& carrier, Action start, Handler drop) {
  Answer(piece, CURSOR_GET);
  Object& object = scene[piece];
  object.drag = true;
  object.event_dragstart = [this, piece, carrier, start = std::move(start)] {
    // A glide still under way would go on moving the piece against the pointer. `start` comes last
    // and finds the piece already under the carrier.
    scene.StopAnimation(piece, pos_xy);
    scene.AttachInPlace(piece, carrier);
    start();
  };
  object.event_drop = std::move(drop);
}

void PuzzleModule::Light(const std::string& piece, double alp, const std::string& name_of_light) {
  const std::string light = piece + name_of_light;
  NeedLight(scene, piece, light);
  Fade(light, alp, 0.15);
}

void PuzzleModule::Shine(const std::string& piece) {
  // Lights hang on their pieces and would otherwise be lit as parts themselves. The piece's own
  // light is made only after its children have been gone through.
  if (piece.ends_with("_light")) return;
  for (const std::string& part : scene.Children(piece)) Shine(part);
  if (!scene.Exists(piece) || scene[piece].kind != Kind::sprite) return;
  Light(piece, shine_alp);
  Get<Timing>().DelayFunc(shine_time / 2, [this, piece] { Light(piece, 0); });
}

bool PuzzleModule::IsDroppedOn(const ::Event& drop, const std::string& target) const {
  const Object* object = scene.Find(target);
  const std::optional<Rect> area = object ? scene.PressRect(*object) : std::nullopt;
  if (!area || !drop.is_by_hand) return false;
  // Both points are brought into the target's own space, so the test also holds when the target is
  // turned or scaled.
  const Matrix space = scene.FieldMatrix(*object);
  return area->Contains(space.Unmap(platform.input().Position())) ||
         area->Contains(space.Unmap(scene.FieldPosition(drop.sender)));
}

void PuzzleModule::Put(const std::string& piece, const std::string& parent, Point at) {
  // Without this, a running glide would overwrite the new position.
  scene.StopAnimation(piece, pos_xy);
  scene.Attach(piece, parent);
  scene[piece].pos_x = at.x;
  scene[piece].pos_y = at.y;
}

void PuzzleModule::Span(const std::string& line, Point from, Point to) {
  Object& laid = scene[line];
  laid.pos_x = (from.x + to.x) / 2;
  laid.pos_y = (from.y + to.y) / 2;
  // From (0, 0) to (30, 40) with a draw_width of 100, the middle is (15, 20), the angle atan2(-40,
  // 30), about -0.93, and scale_x 50 / 100 = 0.5. The height of the line isn't changed, and
  // draw_width must not be 0.
  laid.ang = std::atan2(from.y - to.y, to.x - from.x);
  laid.scale_x = std::hypot(to.x - from.x, to.y - from.y) / laid.draw_width;
}

void PuzzleModule::Glide(const std::string& piece, const std::string& parent, Point to, double seconds) {
  // The piece changes its parent without moving on the screen, so `to` counts in the new parent's
  // space.
  scene.AttachInPlace(piece, parent);
  scene.Animate(piece, pos_xy, {{seconds, Ease::decelerate, to.x, to.y}});
}

void PuzzleModule::TurnTo(const std::string& piece, double angle, double seconds) {
  // The remainder lies between minus and plus half a turn. From 6.0 to 0.5 the way is -5.5 + 6.28
  // = 0.78, so the piece starts at -0.28, which looks like 6.0, and ends exactly at 0.5.
  const double way = std::remainder(angle - scene[piece].ang, 2 * std::numbers::pi);
  scene.Animate(piece, &Properties::ang,
                {{0, Ease::linear, angle - way}, {seconds, Ease::decelerate, angle}});
}

void PuzzleModule::Fade(const std::string& object, double alp, double seconds, Action end) {
  scene.Animate(object, &Properties::alp, {{seconds, Ease::smooth, alp}}, std::move(end));
}

void PuzzleModule::Sound(const std::string& sound) { Get<Audio>().PlayAudio("sfx", sound); }

void PuzzleModule::Jolt(const std::string& place, double when) {
  if (!scene.DoDecorationsMove()) return;
  // Kept from the first jolt, when the place must lie still. A jolt during another would otherwise
  // take a shaken position for the resting one, and the place would wander off. As there is one
  // such point, a puzzle can jolt only one place.
  if (!at_rest_) at_rest_ = {scene[place].pos_x, scene[place].pos_y};
  const auto [x, y] = *at_rest_;
  scene.Animate(place, pos_xy,
                {{when, Ease::linear, x, y},
                 {when + 0.03, Ease::linear, x - 3, y + 7},
                 {when + 0.09, Ease::smooth, x + 5, y - 6},
                 {when + 0.15, Ease::smooth, x - 3, y + 3},
                 {when + 0.22, Ease::smooth, x, y}});
}
