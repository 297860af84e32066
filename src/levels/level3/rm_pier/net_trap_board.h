// A fishing rod drifts among nets on a field of cells, laid like a honeycomb: even rows begin half a cell to
// the left. A throw puts nets on a cell and on some around it; then the rod drifts a cell on, the shortest
// way to the edge. Rows and columns are counted from 1.
#pragma once

#include <vector>

#include "content/board.h"

class NetTrapBoard : public Board {
 public:
  static constexpr int size = 9, most_throws = 6;
  struct Cell {
    int row, column;
    bool operator==(const Cell&) const = default;
  };

  NetTrapBoard() { Reset(); }

  bool HasNet(Cell cell) const { return At(cell) == net; }
  Cell Rod() const { return rod_; }
  int ThrowsLeft() const { return throws_left_; }
  std::vector<Cell> Reached(Cell target) const;  // by a throw there: those that are free
  void Throw(Cell target);
  bool IsLost() const;  // the rod is out, or the throws are used up

  bool IsSolved() const override;
  void Solve() override;
  void Reset() override;
  void Save(nlohmann::json& record) const override;
  void Load(const nlohmann::json& record) override;

 private:
  enum { free, rod, net };
  using Field = std::vector<std::vector<int>>;

  static bool IsOnField(Cell cell);
  static bool IsOnEdge(Cell cell);
  static std::vector<Cell> Neighbours(Cell cell);
  int& At(Cell cell) { return field_[size_t(cell.row) - 1][size_t(cell.column) - 1]; }
  int At(Cell cell) const { return field_[size_t(cell.row) - 1][size_t(cell.column) - 1]; }
  std::vector<Cell> WayOut() const;  // from the rod to the edge; empty: there is none

  Field field_;
  Cell rod_;
  int throws_left_;
};
