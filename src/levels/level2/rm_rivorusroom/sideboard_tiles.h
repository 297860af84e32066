// The map of the park behind the sideboard's shutter, in tiles.
#pragma once

#include "content/puzzle_module.h"
#include "levels/level2/rm_rivorusroom/tiles_board.h"

class SideboardTiles : public PuzzleModule {
 public:
  using PuzzleModule::PuzzleModule;
  void Init() override;

 private:
  Board& GetBoard() override { return board_; }
  void Show() override;
  std::vector<std::string> Pieces() const override { return {"obj_sideboard_mmg_items"}; }

  TilesBoard board_;
};
