// The board in the training dummy: a picture of nineteen chips, which lie turned in their trays.
#include <cmath>
#include <numbers>

#include "content/turntable_puzzle.h"
#include "levels/levelext/mg_mgtraining/training_board.h"

// Joins the training board to the turntable. The board knows slot and step of each chip, and this
// class translates them into sprites, slot objects and angles. A dropped chip goes through
// PutDown, which looks for a slot, lays the chip there on the board and then moves its sprite.
class mg_mgtraining : public TurntablePuzzle {
  using TurntablePuzzle::TurntablePuzzle;

  Board& GetBoard() override { return board_; }
  const Turning& GetTurning() const override { return turning_; }
  std::string Piece(int chip) const override { return "spr_mgtraining_item" + std::to_string(chip); }
  std::string Home(int chip) const override { return "obj_mgtraining_item" + std::to_string(chip); }
  static std::string Slot(int slot) { return "obj_mgtraining_use_item" + std::to_string(slot); }
  // Step 1 is a sixth of a round, and step 6 a whole one, which looks the same as no turn at all:
  // upright.
  double AngleOf(int chip) const override { return board_.StepOf(chip) * turning_.step; }
  void TurnBoard(int chip, int by) override { board_.Turn(chip, by); }

  static std::string EdgeOf(int chip) { return "spr_mgtraining_item" + std::to_string(chip) + "_edge"; }

  void Init() override {
    for (int chip = 1; chip <= TrainingBoard::chips; ++chip) {
      MakePiece(chip, Piece(chip));
      Need(EdgeOf(chip));
    }
  }

  // What lies right grows together with the picture.
  void ShowEdge(int chip) { Fade(EdgeOf(chip), board_.IsRight(chip) ? 0 : 1, 0.3); }

  void Show() override {
    ClearTurntable();
    for (int chip = 1; chip <= TrainingBoard::chips; ++chip) {
      const int slot = board_.SlotOf(chip);
      Put(Piece(chip), slot == TrainingBoard::no_slot ? Home(chip) : Slot(slot), {});
      // A turn that is still running would go on changing the angle, so it is stopped before the
      // angle is set.
      scene.StopAnimation(Piece(chip), &Properties::ang);
      scene[Piece(chip)].ang = AngleOf(chip);
      ShowEdge(chip);
    }
  }

  // What lies right stays there while a skip arranges the rest.
  std::vector<std::string> Pieces() const override {
    // Once the board is solved all chips are listed, before that only those that are not right.
    // Chip 10 starts out right, so it is left out until then.
    std::vector<std::string> pieces;
    for (int chip = 1; chip <= TrainingBoard::chips; ++chip)
      if (board_.IsSolved() || !board_.IsRight(chip)) pieces.push_back(Piece(chip));
    return pieces;
  }

  bool PutDown(int chip, const ::Event& drop) override {
    // The chip gives up its old slot first. Otherwise IsFree would find that slot taken by the
    // chip itself, and it could not be laid back there.
    board_.Lay(chip, TrainingBoard::no_slot);
    const int slot = SlotUnder(drop);
    board_.Lay(chip, slot);
    // Comes before the early return, so that a chip taken out of its right slot gets its edge back
    // even when it lands in none.
    ShowEdge(chip);
    if (slot == TrainingBoard::no_slot) return false;
    Sound("aud_placing_chip");
    Glide(Piece(chip), Slot(slot), {});
    if (board_.IsRight(chip)) Shine(Piece(chip));
    return true;
  }

  // The nearest of those that are free.
  int SlotUnder(const ::Event& drop) const {
    // Distances are measured from the dropped object, not from the pointer.
    const Point at = scene.FieldPosition(drop.sender);
    int nearest = TrainingBoard::no_slot;
    double least = 0;
    for (int slot = 1; slot <= TrainingBoard::chips; ++slot) {
      if (!board_.IsFree(slot) || !IsDroppedOn(drop, Slot(slot))) continue;
      const Point middle = scene.FieldPosition(Slot(slot));
      const double distance = std::hypot(middle.x - at.x, middle.y - at.y);
      // The first slot that fits is taken whatever its distance, since least means nothing until
      // then. Of two equally near, the lower number stays.
      if (nearest != TrainingBoard::no_slot && distance >= least) continue;
      nearest = slot;
      least = distance;
    }
    return nearest;
  }

  TrainingBoard board_;
  const Turning turning_ = {.turntable = "obj_mgtraining_rotate",
                            .carrier = "obj_mgtraining_transporter",
                            .step = std::numbers::pi / 3,
                            .get_sound = "aud_get_chip",
                            .turn_sound = "aud_turn_chip"};
};

template struct Registered<mg_mgtraining, "mg_mgtraining">;
