// The page that the landlady tore up: its pieces lie round the card that they belong on.
#pragma once

#include "content/puzzle_module.h"
#include "levels/levelext/rm_basement/torn_page_board.h"

class TornPage : public PuzzleModule {
 public:
  using PuzzleModule::PuzzleModule;
  void Init() override;

 private:
  Board& GetBoard() override { return board_; }
  void Show() override;
  std::vector<std::string> Pieces() const override { return {"obj_mmgoldnewspapers_objects"}; }
  Point SpotOf(const std::string& object) const;
  void Drop(int piece, const ::Event& drop);

  TornPageBoard board_;
  std::map<int, Point> homes_;  // where the loose pieces lie
};
