// The lock of the sea chest: a press turns a wheel on by one.
#pragma once

#include "content/puzzle_module.h"
#include "levels/levelext/rm_basement/chest_lock_board.h"

class ChestLock : public PuzzleModule {
 public:
  using PuzzleModule::PuzzleModule;
  void Init() override;

 private:
  Board& GetBoard() override { return board_; }
  void Show() override;
  void Turn(int wheel, int by);
  void PointOut();  // to the hint, which wheel comes next

  ChestLockBoard board_;
};
