// The lock of the garden cart's drawer: slats that are pushed out of the way of a bolt.
#pragma once

#include "content/puzzle_module.h"
#include "levels/level3/rm_docks/slats_board.h"

class Slats : public PuzzleModule {
 public:
  using PuzzleModule::PuzzleModule;
  void Init() override;

 private:
  Board& GetBoard() override { return board_; }
  void Show() override;
  std::vector<std::string> Pieces() const override { return {"obj_gardencart_items"}; }
  void GoOn(double seconds) override;

  Point Pointer() const;  // from the middle of the frame
  void Grab(int slat);
  void Follow();

  SlatsBoard board_;
  int held_ = 0;
  Point grip_;  // where it is held, from its middle
};
