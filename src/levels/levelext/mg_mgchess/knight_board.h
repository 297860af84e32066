// A white knight that must take the black queens: first one, then two. All its moves are counted together,
// and when there are too many, all begins anew.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "content/board.h"

class KnightBoard : public Board {
 public:
  static constexpr int levels = 2, most_moves = 15;

  struct Square {  // counted from 1
    int row, column;
    bool operator==(const Square&) const = default;
    auto operator<=>(const Square&) const = default;
  };

  static std::vector<Square> Squares();  // all of them

  int Level() const { return level_; }
  Square Knight() const { return knight_; }
  int Moves() const { return moves_; }
  std::vector<Square> Steps() const;  // where the knight can go
  bool HasQueen(Square square) const { return queens_.contains(square) && queens_.at(square); }

  void Move(Square to);
  bool IsLevelWon() const;  // the next one follows, after the last the win
  bool IsLost() const { return moves_ >= most_moves && !IsLevelWon(); }
  void NextLevel() { Begin(level_ + 1); }

  bool IsSolved() const override { return level_ == levels && IsLevelWon(); }
  void Solve() override;
  void Reset() override { *this = {}; }
  void Save(nlohmann::json& record) const override;
  void Load(const nlohmann::json& record) override;

  KnightBoard() { Begin(1); }

 private:
  void Begin(int level);

  int level_ = 1, moves_ = 0;
  Square knight_ = {};
  std::map<Square, bool> queens_;  // whether each still stands
};
