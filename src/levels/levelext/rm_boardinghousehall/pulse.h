// Is he dead? Selvane listens with the stethoscope, and then feels with her hand. Both follow the pointer.
#pragma once

#include "content/puzzle_module.h"
#include "levels/levelext/rm_boardinghousehall/pulse_board.h"

class Pulse : public PuzzleModule {
 public:
  using PuzzleModule::PuzzleModule;
  void Init() override;

 private:
  Board& GetBoard() override { return board_; }
  void Show() override;
  bool IsPointedAt() const;
  void FollowPointer();
  void PutDown();
  void Release();
  void Touch();

  PulseBoard board_;
  std::string held_;         // the tool that follows the pointer
  bool is_pressed_ = false;  // with it
};
