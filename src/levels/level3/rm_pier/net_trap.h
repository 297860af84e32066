// The landing stage: a fishing rod drifts off whenever one reaches for it, until nets cut off its retreat.
#pragma once

#include "content/puzzle_module.h"
#include "levels/level3/rm_pier/net_trap_board.h"

class NetTrap : public PuzzleModule {
 public:
  using PuzzleModule::PuzzleModule;
  void Init() override;

 private:
  using Cell = NetTrapBoard::Cell;

  Board& GetBoard() override { return board_; }
  void Show() override;
  void GoOn(double seconds) override;
  void MakeCell(Cell cell);
  void ShowNets();
  void ShowThrowsLeft();
  void Mark(const std::vector<Cell>& cells);  // where a throw would put nets
  void Throw(Cell target);
  void BeginAgain();

  NetTrapBoard board_;
  std::vector<Cell> marked_;
};
