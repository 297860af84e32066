// The drawer of the card index: the address lies under a paper with tangled ropes.
#pragma once

#include <set>

#include "content/puzzle_module.h"
#include "levels/level1/rm_agency/ropes_board.h"

class Ropes : public PuzzleModule {
 public:
  using PuzzleModule::PuzzleModule;
  void Init() override;

 private:
  Board& GetBoard() override { return board_; }
  std::vector<std::string> Pieces() const override { return {"obj_cardindex_mmg_items"}; }
  void Show() override;
  void Grab(int knot);
  void Drop(int knot);
  void GoHome(int knot, Point from, double way);
  void LayRopes();
  void Redden(double seconds);  // the ropes that are still tangled

  RopesBoard board_;
  std::set<int> going_back_;  // knots that were let go off the paper
};
