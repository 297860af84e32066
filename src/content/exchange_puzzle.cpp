/*
 * Connects presses on the scene's pieces with the exchange board. The first press chooses a piece;
 * the second changes the board, and then both pieces move to where the board now has them. Turning
 * works on the chosen piece in the same order: board first, picture after. Init learns the
 * position of each place, and all later movement relies on that.
 */
#include "content/exchange_puzzle.h"

#include <numbers>

#include "interface/timing.h"

namespace {

constexpr double above_others = 2;
constexpr char home_mark[] = "_home", rim[] = "_rim";

}  // namespace

void ExchangePuzzle::Init() {
  for (int piece = 1; piece <= board_.Pieces(); ++piece) {
    const Object& holder = scene[Holder(piece)];
    // The position is filed under the place, not the piece: if piece 1 starts in place 3, its
    // holder shows where place 3 is. The board must therefore still be as at the start.
    spots_[board_.PlaceOf(piece)] = {scene.Parent(Holder(piece)), {holder.pos_x, holder.pos_y}};
    OnPress(Piece(piece), [this, piece] { Press(piece); });
    for (const char* mark : {"_add", home_mark, rim})
      if (scene.Exists(Piece(piece) + mark)) Need(Piece(piece) + mark);
    if (board_.Steps() == 1) continue;
    OnTurn(Piece(piece), [this, piece](int by) {
      if (IsFixed(piece)) return;  // it has just come to lie right
      // TurnChosen knows only the chosen piece, so another one must be chosen first.
      if (piece != chosen_) Choose(piece);
      TurnChosen(by);
    });
  }
}

void ExchangePuzzle::Show() {
  Choose(0);
  for (int piece = 1; piece <= board_.Pieces(); ++piece) Lie(piece);
  Fix();
}

double ExchangePuzzle::AngleOf(int piece) const {
  // With 4 steps, a turn of 1 gives a quarter of the circle, pi / 2.
  return board_.TurnOf(piece) * 2 * std::numbers::pi / board_.Steps();
}

void ExchangePuzzle::Lie(int piece) {
  const Spot& spot = spots_[board_.PlaceOf(piece)];
  Put(Holder(piece), spot.parent, spot.at);
  for (const std::string& turned : {Piece(piece), Piece(piece) + "_shadow"}) {
    // A turn still under way would otherwise go on changing the angle set here.
    scene.StopAnimation(turned, &Properties::ang);
    scene[turned].ang = AngleOf(piece);
  }
}

double ExchangePuzzle::Move(int piece) {
  constexpr double move_time = 0.6;
  Slide(piece, move_time);
  return move_time;
}

void ExchangePuzzle::Slide(int piece, double seconds) {
  const std::string moving = Holder(piece);
  const Spot& spot = spots_[board_.PlaceOf(piece)];
  // Raised while it glides, so that it passes over the others, and lowered on arrival.
  scene[moving].pos_z = above_others;
  Glide(moving, spot.parent, spot.at, seconds);
  Get<Timing>().DelayFunc(seconds, [this, moving] { scene[moving].pos_z = 0; });
}

void ExchangePuzzle::Mark(int piece, bool is_chosen) { Light(Piece(piece), is_chosen ? 1 : 0, "_add"); }

void ExchangePuzzle::Flash(int piece) {
  Mark(piece, true);
  Get<Timing>().DelayFunc(0.3, [this, piece] { Mark(piece, false); });
}

void ExchangePuzzle::Choose(int piece) {
  if (chosen_) Mark(chosen_, false);
  chosen_ = piece;
  if (chosen_) Mark(chosen_, true);
}

void ExchangePuzzle::PressAgain(int /*piece*/) {
  if (platform.input().IsSecondPress(slow_double_press_steps)) return;
  Sound(GetSounds().choose);
  Choose(0);
}

// With nothing chosen, the piece is chosen and that is all. Pressing the chosen one again goes to
// PressAgain, so an exchange always has two different pieces.
void ExchangePuzzle::Press(int piece) {
  if (piece == chosen_) return PressAgain(piece);
  Sound(GetSounds().choose);
  if (!chosen_) return Choose(piece);
  Sound(GetSounds().exchange);
  // Kept here because Choose(0) clears chosen_.
  const int other = chosen_;
  Choose(0);
  Flash(piece);
  // Must come before Move, which reads the new places from the board.
  board_.Exchange(piece, other);
  const double seconds = std::max(Move(piece), Move(other));
  HoldFor(std::max(seconds, slow_double_press_steps * step_time));  // a second press chooses nothing
  Fix(seconds);
  for (const int moved : {piece, other}) Arrived(moved, seconds);
  Moved(seconds);
}

// Where pieces are turned, too, one could take one for right that isn't.
void ExchangePuzzle::Arrived(int piece, double seconds) {
  if (board_.Steps() == 1 || !board_.IsHome(piece)) return;
  Get<Timing>().DelayFunc(seconds, [this, piece] { Shine(Piece(piece)); });
}

void ExchangePuzzle::TurnChosen(int by) {
  constexpr double seconds = 0.25;
  const int piece = chosen_;
  if (!piece) return;
  Sound(GetSounds().turn);
  board_.Turn(piece, by * Way());
  for (const std::string& turned : {Piece(piece), Piece(piece) + "_shadow"})
    TurnTo(turned, AngleOf(piece), seconds);
  Fix(seconds);
  // A fixed piece takes no more input, so it can't stay chosen.
  if (IsFixed(piece)) Choose(0);
  Arrived(piece, seconds);
  Moved(seconds);
}

void ExchangePuzzle::Fix(double seconds) {
  for (int piece = 1; piece <= board_.Pieces(); ++piece) {
    const bool is_fixed = IsFixed(piece);
    // Input changes at once, while the marks wait until the piece has arrived.
    scene[Piece(piece)].input = !is_fixed;
    for (const std::string& mark : {Piece(piece) + home_mark, Piece(piece) + rim}) {
      // For a fixed piece "_home" goes to 1 and "_rim" to 0; for any other it is the other way
      // round. The present value is held for the given seconds, then fades within 0.2.
      const double alp = scene[mark].alp, shown = is_fixed == mark.ends_with(home_mark) ? 1 : 0;
      scene.Animate(mark, &Properties::alp,
                    {{seconds, Ease::linear, alp}, {seconds + 0.2, Ease::linear, shown}});
    }
  }
}
