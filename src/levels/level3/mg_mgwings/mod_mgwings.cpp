// The second lid of the sea chest: twelve chips, exchanged and turned until a cormorant spreads its wings.
#include "content/exchange_puzzle.h"

class mg_mgwings : public ExchangePuzzle {
 public:
  explicit mg_mgwings(Hub& hub)
      : ExchangePuzzle(hub, {.places = {5, 1, 2, 12, 8, 3, 4, 6, 9, 7, 10, 11},
                             .homes = {11, 10, 9, 7, 4, 6, 8, 3, 5, 12, 2, 1},
                             .turns = {1, 2, 3, 0, 1, 2, 3, 0, 1, 2, 3, 0},
                             .steps = 8,
                             .saved_as = "position"}) {}

  void Init() override {
    ExchangePuzzle::Init();
    OnPress(turn_, [this] {
      Sound("audio/level3/aud_turn_chip");
      TurnChosen(1, 0.5);
    });
  }

 private:
  std::string Piece(int chip) const override { return "spr_mgwings_item" + std::to_string(chip); }
  Sounds GetSounds() const override { return {"audio/level3/aud_clk_chip", "audio/level3/aud_replace_chip"}; }
  std::vector<std::string> Pieces() const override { return {"obj_mgwings_items"}; }
  bool IsFixed(int chip) const override { return board_.IsHome(chip); }

  const char* const turn_ = "spr_mgwings_button";
};

const Registered<mg_mgwings> registered("mg_mgwings");
