// The clock in the servants' house: a cord at each side turns one of its hands.
#pragma once

#include "content/puzzle_module.h"
#include "levels/level2/rm_servantshouse/clock_board.h"

class Clock : public PuzzleModule {
 public:
  using PuzzleModule::PuzzleModule;
  void Init() override;

 private:
  Board& GetBoard() override { return board_; }
  void Show() override;
  void Pull(int hand, int by = 1);
  double RunOn();  // when it is solved; in so many seconds

  ClockBoard board_;
  bool has_come_ = false;  // the pointer, just now
};
