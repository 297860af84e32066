// The tool case: eight gears carry parts of one picture. They are exchanged, and turned until they stand
// upright.
#include "content/exchange_puzzle.h"

class mg_mgorder : public ExchangePuzzle {
 public:
  explicit mg_mgorder(Hub& hub)
      : ExchangePuzzle(
            hub, {.places = {2, 5, 6, 4, 1, 8, 7, 3}, .turns = {1, 2, 10, 6, 0, 8, 9, 10}, .steps = 12}) {}

 private:
  std::string Piece(int gear) const override { return "spr_mgorder_gear" + std::to_string(gear); }
  std::string Holder(int gear) const override { return "obj_mgorder_gear" + std::to_string(gear); }
  Sounds GetSounds() const override { return {"aud_clk_gear", "aud_gear_replace", "aud_turn_gear"}; }
  std::vector<std::string> Pieces() const override { return {"obj_mgorder_gears"}; }
  bool IsFixed(int gear) const override { return board_.IsHome(gear); }

  void PressAgain(int) override { TurnChosen(1); }
  int Way() const override { return -1; }
};

template struct Registered<mg_mgorder, "mg_mgorder">;
