/*
 * Lets pieces be dragged, laid on a turntable and turned there. MakePiece ties drag, press and
 * turn to Drop, Press and Turn. These share on_turntable_, the piece that lies there, and
 * has_turned_, which starts anew each time the button goes down.
 */
#include "content/turntable_puzzle.h"

#include <cmath>

void TurntablePuzzle::MakePiece(int piece, const std::string& sprite) {
  const Turning& turning = GetTurning();
  OnDrag(
      sprite, turning.carrier, [this, &turning] { Sound(turning.get_sound); },
      [this, piece](const ::Event& drop) { Drop(piece, drop); });
  scene[sprite].event_mdown = [this] {
    has_turned_ = false;
    pressed_at_ = platform.input().Position();
  };
  // If it turned while it was held, letting go must not turn it one step more.
  scene[sprite].event_mup = [this, piece] {
    if (!has_turned_) Press(piece);
  };
  OnTurn(sprite, [this, piece](int by) { Turn(piece, by); });
}

// Out of its tray it goes onto the turntable, where each press turns it.
void TurntablePuzzle::Press(int piece) {
  if (piece == on_turntable_) return Turn(piece, 1);
  if (scene.Parent(Piece(piece)) != Home(piece)) return;
  Sound(GetTurning().get_sound);
  LayOn(piece);
  Moved();
}

void TurntablePuzzle::LayOn(int piece) {
  if (on_turntable_ != none) Glide(Piece(on_turntable_), Home(on_turntable_), {});
  const Object& middle = scene[GetTurning().turntable];
  on_turntable_ = piece;
  Glide(Piece(piece), GetTurning().carrier, {middle.pos_x, middle.pos_y});
}

void TurntablePuzzle::Drop(int piece, const ::Event& drop) {
  if (PutDown(piece, drop)) {
    if (piece == on_turntable_) on_turntable_ = none;
    return Moved();
  }
  if (!IsDroppedOn(drop, GetTurning().turntable)) {
    if (piece == on_turntable_) on_turntable_ = none;
    Glide(Piece(piece), Home(piece), {});
    const Point at = platform.input().Position();
    // Moved by (3, 4) since the button went down makes a distance of 5; below slip_distance that
    // is still a press.
    const bool is_press =
        drop.is_by_hand && std::hypot(at.x - pressed_at_.x, at.y - pressed_at_.y) < slip_distance;
    return is_press ? Press(piece) : Moved();
  }
  // Read before LayOn, which sets on_turntable_ to this piece and would make the first half true
  // for every piece.
  const bool has_slipped = piece == on_turntable_ && !has_turned_;
  LayOn(piece);
  has_slipped ? Turn(piece, 1) : Moved();  // a press that let it go a little further on
}

void TurntablePuzzle::Turn(int piece, int by) {
  if (piece != on_turntable_) return;
  has_turned_ = true;
  TurnBoard(piece, by);
  Sound(GetTurning().turn_sound);
  constexpr double seconds = 0.4;
  TurnTo(Piece(piece), AngleOf(piece), seconds);
  Moved(seconds);
}
