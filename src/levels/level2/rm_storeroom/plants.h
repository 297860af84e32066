// The drawer of the plants shelf: tiles are exchanged until a plant grows through the middle row.
#pragma once

#include "content/exchange_puzzle.h"

class Plants : public ExchangePuzzle {
 public:
  explicit Plants(Hub& hub)
      : ExchangePuzzle(hub, {.places = {10, 7, 6, 11, 9, 2, 4, 12, 3, 5, 8, 1}, .matters = {5, 6, 7, 8}}) {}

 private:
  std::string Piece(int tile) const override { return "spr_plantsshelf_mmg_item" + std::to_string(tile); }
  std::vector<std::string> Pieces() const override { return {"obj_plantsshelf_mmg_items"}; }
  Sounds GetSounds() const override {
    return {"audio/level2/aud_clk_met_tin", "audio/level2/aud_chip_replace"};
  }
  void Flash(int /*tile*/) override {}
  double Move(int tile) override;
};
