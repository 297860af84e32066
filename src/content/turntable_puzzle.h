// Pieces that must be turned before they are put where they belong. The one that lies on the turntable turns
// by a step with each press.
#pragma once

#include "content/puzzle_module.h"

class TurntablePuzzle : public PuzzleModule {
 public:
  using PuzzleModule::PuzzleModule;

 protected:
  static constexpr int none = -1;
  struct Turning {
    std::string turntable, carrier;  // what is dragged or turned hangs below the carrier
    double step;                     // in radians
    std::string get_sound, turn_sound;
  };

  virtual const Turning& GetTurning() const = 0;
  virtual std::string Piece(int piece) const = 0;
  virtual std::string Home(int piece) const = 0;  // where it lies while it isn't used
  virtual double AngleOf(int piece) const = 0;
  virtual void TurnBoard(int piece, int by) = 0;  // by a step on or back
  // Puts the piece where it was dropped, if it may lie there.
  virtual bool PutDown(int piece, const ::Event& drop) = 0;

  void MakePiece(int piece, const std::string& sprite);
  void ClearTurntable() { on_turntable_ = none; }

 private:
  void Press(int piece);
  void LayOn(int piece);  // the turntable; what lay there goes home
  void Drop(int piece, const ::Event& drop);
  void Turn(int piece, int by);

  int on_turntable_ = none;
  Point pressed_at_;
  bool has_turned_ = false;  // while it was held
};
