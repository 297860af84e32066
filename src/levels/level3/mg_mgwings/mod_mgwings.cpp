// The second lid of the sea chest: twelve chips, exchanged and turned until a cormorant spreads its wings.
#include "content/exchange_puzzle.h"

namespace {

constexpr char chips[] = "obj_mgwings_items", marker[] = "obj_mgwings_items_click",
               turn[] = "spr_mgwings_button";

}  // namespace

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
    Need(marker);
    OnPress(turn, [this] { TurnChosen(1); });
    OnTurn(turn, [this](int by) { TurnChosen(by); });
    scene[turn].input = false;  // until a chip is chosen
  }

 private:
  std::string Piece(int chip) const override { return "spr_mgwings_item" + std::to_string(chip); }
  Sounds GetSounds() const override {
    return {"audio/level3/aud_clk_chip", "audio/level3/aud_replace_chip", "audio/level3/aud_turn_chip"};
  }
  std::vector<std::string> Pieces() const override { return {chips}; }
  bool IsFixed(int chip) const override { return board_.IsHome(chip); }

  // A ring round the chosen chip, with the button that turns it.
  void Mark(int chip, bool is_chosen) override {
    scene[turn].input = is_chosen;
    Fade(marker, is_chosen ? 1 : 0, 0.2);
    if (!is_chosen) return;
    Put(marker, scene.Parent(marker), {scene[Piece(chip)].pos_x, scene[Piece(chip)].pos_y});
  }
  void Flash(int /*chip*/) override {}

  void StartOver() override {
    board_.Reset();
    Fade(chips, 0, 0.2, [this, shown = Moving()] {
      ExchangePuzzle::StartOver();
      Fade(chips, 1, 0.4, shown);
    });
  }
};

template struct Registered<mg_mgwings, "mg_mgwings">;
