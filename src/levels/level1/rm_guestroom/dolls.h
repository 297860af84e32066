// The dolls in the doll's house: put together, each on its own stand.
#pragma once

#include "content/puzzle_module.h"
#include "levels/level1/rm_guestroom/dolls_board.h"

class Dolls : public PuzzleModule {
 public:
  using PuzzleModule::PuzzleModule;
  void Init() override;

 private:
  using Half = DollsBoard::Half;

  Board& GetBoard() override { return board_; }
  std::vector<std::string> Pieces() const override { return {"obj_dollhouse_mmg"}; }
  void Show() override;
  void Drop(Half half, const ::Event& drop);
  void Fall(Half half);
  void Hop(int doll);
  Point PlaceOf(Half half) const;
  std::string HolderOf(Half half) const;
  void LetTopBeTaken();

  DollsBoard board_;
};
