// The safe in the card index: five signs, of which the cipher tells three.
#pragma once

#include "content/puzzle_module.h"
#include "levels/level1/rm_agency/code_board.h"

class CodeLock : public PuzzleModule {
 public:
  using PuzzleModule::PuzzleModule;
  void Init() override;

 private:
  Board& GetBoard() override { return board_; }
  void Show() override;
  void Press(int button);

  CodeBoard board_;
};
