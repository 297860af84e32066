// Two pictures, one after the other, each of twelve tiles. A tile is set when it stands upright.
#pragma once

#include <array>

#include "content/board.h"

class StarBoard : public Board {
 public:
  static constexpr int tiles = 12;  // of each stage, counted from 0

  int Stage() const { return stage_; }  // 1 or 2
  bool IsSet(int tile) const { return At().is_set[size_t(tile)] != 0; }
  int Quarters(int tile) const { return At().quarters[size_t(tile)]; }  // 1 to 4; 4: upright

  void Turn(int tile, int by = 1);
  bool Set(int tile);  // false: it doesn't stand upright
  bool IsStageSet() const;
  void NextStage() { stage_ = 2; }

  bool IsSolved() const override { return stage_ == 2 && IsStageSet(); }
  void Solve() override;
  void Reset() override { At().is_set.fill(0); }  // the tiles stay turned as they are
  void Save(nlohmann::json& record) const override;
  void Load(const nlohmann::json& record) override;

 private:
  struct Picture {
    std::array<int, tiles> quarters;
    std::array<int, tiles> is_set = {};
  };
  Picture& At() { return pictures_[size_t(stage_) - 1]; }
  const Picture& At() const { return pictures_[size_t(stage_) - 1]; }

  int stage_ = 1;
  std::array<Picture, 2> pictures_ = {
      {{{1, 2, 3, 4, 1, 2, 3, 4, 1, 2, 3, 4}}, {{1, 2, 3, 4, 1, 2, 3, 4, 1, 2, 3, 4}}}};
};
