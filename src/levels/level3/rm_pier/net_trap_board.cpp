/*
 * Holds the rules of the net trap: a grid of free cells, nets and one rod, whose place is kept
 * both in field_ and in rod_. Throw lays nets and then moves the rod one step along WayOut, a
 * breadth-first search for the nearest edge cell. Winning and losing are not stored but worked out
 * from that search, the rod's place and the throws left.
 */
#include "levels/level3/rm_pier/net_trap_board.h"

#include <algorithm>

bool NetTrapBoard::IsOnField(Cell cell) {
  return std::min(cell.row, cell.column) >= 1 && std::max(cell.row, cell.column) <= size;
}

bool NetTrapBoard::IsOnEdge(Cell cell) {
  return std::min(cell.row, cell.column) == 1 || std::max(cell.row, cell.column) == size;
}

std::vector<NetTrapBoard::Cell> NetTrapBoard::Neighbours(Cell cell) {
  const auto [row, column] = cell;
  // Even rows are shifted left, so their slanted neighbours lie one column back, those of odd rows
  // one column on. {4, 5} touches {3, 4} and {5, 4}; {5, 5} touches {4, 6} and {6, 6}.
  const int slanted = column + (row % 2 == 0 ? -1 : 1);
  std::vector<Cell> cells = {{row, column - 1}, {row, column + 1},  {row - 1, column},
                             {row + 1, column}, {row - 1, slanted}, {row + 1, slanted}};
  std::erase_if(cells, [](Cell each) { return !IsOnField(each); });
  return cells;
}

std::vector<NetTrapBoard::Cell> NetTrapBoard::Reached(Cell target) const {
  const auto [row, column] = target;
  std::vector<Cell> cells = {target, {row - 2, column - 1}, {row + 2, column - 1}, {row, column + 2}};
  // The field test has to come first, as At doesn't check its indexes. For target {1, 1} only {1,
  // 1} and {1, 3} pass it. A free target stays first in the list.
  std::erase_if(cells, [this](Cell each) { return !IsOnField(each) || At(each) != free; });
  return cells;
}

// All cells are numbered by their distance from the rod. Of several ways the first one found counts, so that
// the rod always answers a throw in the same way.
std::vector<NetTrapBoard::Cell> NetTrapBoard::WayOut() const {
  // With 81 cells no way is longer than 80 steps, so 81 can't be a real distance.
  constexpr int unreached = size * size;
  std::vector<std::vector<int>> distances(size, std::vector<int>(size, unreached));
  const auto distance = [&](Cell cell) -> int& {
    return distances[size_t(cell.row) - 1][size_t(cell.column) - 1];
  };
  distance(rod_) = 0;
  std::vector<Cell> reached = {rod_};
  // The list grows inside the loop, hence the index and the copy of the cell: push_back may move
  // the elements.
  for (size_t i = 0; i < reached.size(); ++i) {
    const Cell from = reached[i];
    for (const Cell next : Neighbours(from)) {
      if (At(next) != free || distance(next) != unreached) continue;
      distance(next) = distance(from) + 1;
      reached.push_back(next);
    }
  }

  std::vector<Cell> edge;
  for (int row = 1; row <= size; ++row) edge.insert(edge.end(), {{row, 1}, {row, size}});
  // Columns start at 2 and stop before the last, because the rows have already added the corners.
  for (int column = 2; column < size; ++column) edge.insert(edge.end(), {{1, column}, {size, column}});
  const Cell exit = *std::ranges::min_element(edge, {}, distance);
  if (distance(exit) == unreached) return {};
  std::vector<Cell> way = {exit};
  // Walks back from the exit to distance 1, so the front is the rod's next step. Each reached cell
  // has a neighbour one step nearer, so find succeeds. If the rod is on the edge itself, the way
  // is just its own cell and not empty.
  while (distance(way.front()) > 1) {
    const int nearer = distance(way.front()) - 1;
    const std::vector<Cell> around = Neighbours(way.front());
    way.insert(way.begin(), *std::ranges::find(around, nearer, distance));
  }
  return way;
}

void NetTrapBoard::Throw(Cell target) {
  for (const Cell cell : Reached(target)) At(cell) = net;
  // A winning throw returns here: the rod stays and no throw is counted. Past this line WayOut has
  // a front.
  if (IsSolved()) return;
  At(rod_) = free;
  rod_ = WayOut().front();
  At(rod_) = rod;
  --throws_left_;
}

bool NetTrapBoard::IsLost() const { return !IsSolved() && (IsOnEdge(rod_) || throws_left_ == 0); }

bool NetTrapBoard::IsSolved() const { return WayOut().empty(); }

void NetTrapBoard::Solve() {
  // Enough only while the rod is off the edge.
  for (const Cell cell : Neighbours(rod_)) At(cell) = net;
}

void NetTrapBoard::Reset() {
  field_ = Field(size, std::vector<int>(size, free));
  rod_ = {5, 5};
  At(rod_) = rod;
  throws_left_ = most_throws;
}

void NetTrapBoard::Save(nlohmann::json& record) const {
  // The rod's place is saved only as its value in the field. The enum's numbers go into the
  // record, so their order matters.
  record["field"] = field_;
  record["click_count"] = throws_left_;
}

void NetTrapBoard::Load(const nlohmann::json& record) {
  // Each early return below leaves this fresh board.
  Reset();
  const auto field = SavedField<Field>(record, "field");
  const auto throws_left = SavedField<int>(record, "click_count");
  if (!field || !throws_left || *throws_left < 1 || *throws_left > most_throws || field->size() != size)
    return;
  NetTrapBoard saved;
  int rods = 0;
  for (int row = 1; row <= size; ++row) {
    const std::vector<int>& cells = (*field)[size_t(row) - 1];
    if (cells.size() != size) return;
    for (int column = 1; column <= size; ++column) {
      const int cell = cells[size_t(column) - 1];
      if (cell < free || cell > net) return;
      if (cell == rod) saved.rod_ = {row, column}, ++rods;
    }
  }
  saved.field_ = *field;
  saved.throws_left_ = *throws_left;
  // Copied over only when all checks have passed, with exactly one rod. IsLost reads the field and
  // throws set just above.
  if (rods == 1 && !saved.IsLost()) *this = saved;
}
