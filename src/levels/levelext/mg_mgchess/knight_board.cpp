/*
 * Keeps the state of a knight puzzle on four rows and five columns: the level, the knight's
 * square, the moves made and a flag for each queen. Steps() lists where the knight can go, and
 * Move() expects one of those squares. Begin() lays out a level but leaves the move count alone,
 * so it runs on from one level to the next. Load() fills a second board and takes it over only
 * when all checks have passed.
 */
#include "levels/levelext/mg_mgchess/knight_board.h"

#include <algorithm>

namespace {

using Square = KnightBoard::Square;

constexpr int rows = 4, columns = 5;

bool IsOnBoard(Square square) {
  return square.row >= 1 && square.row <= rows && square.column >= 1 && square.column <= columns;
}

std::string NameOf(Square square) { return std::to_string(square.row) + "_" + std::to_string(square.column); }

}  // namespace

std::vector<Square> KnightBoard::Squares() {
  std::vector<Square> squares;
  for (int row = 1; row <= rows; ++row)
    for (int column = 1; column <= columns; ++column) squares.push_back({row, column});
  return squares;
}

void KnightBoard::Begin(int level) {
  level_ = level;
  knight_ = level == 1 ? Square{3, 5} : Square{4, 1};
  queens_ = {{{3, 2}, true}};
  if (level == 2) queens_[{3, 4}] = true;
}

std::vector<Square> KnightBoard::Steps() const {
  std::vector<Square> steps;
  for (const int up : {-1, 1})
    for (const int aside : {-1, 1})
      for (const Square& step : {Square{2 * up, aside}, Square{up, 2 * aside}})
        steps.push_back({knight_.row + step.row, knight_.column + step.column});
  // From {4, 1} only {2, 2} and {3, 3} are left of the eight.
  std::erase_if(steps, [](Square square) { return !IsOnBoard(square); });
  return steps;
}

void KnightBoard::Move(Square to) {
  knight_ = to;
  ++moves_;
  // Without the test, queens_[to] would add an entry for an empty square, and Load() compares the
  // number of entries.
  if (HasQueen(to)) queens_[to] = false;
}

bool KnightBoard::IsLevelWon() const {
  return std::ranges::none_of(queens_, [](const auto& queen) { return queen.second; });
}

void KnightBoard::Solve() {
  Begin(levels);
  for (auto& [square, stands] : queens_) stands = false;
}

void KnightBoard::Save(nlohmann::json& record) const {
  record["cur_progress"] = level_;
  record["cur_pos"] = NameOf(knight_);
  record["stepes_count"] = moves_;
  record["win_pos"] = nlohmann::json::object();
  // The record says whether a queen is taken, the opposite of the flag in the map.
  for (const auto& [square, stands] : queens_) record["win_pos"][NameOf(square)] = !stands;
}

void KnightBoard::Load(const nlohmann::json& record) {
  Reset();
  // A missing level or move count becomes 0 or -1, which the range check below refuses.
  const int level = SavedField<int>(record, "cur_progress").value_or(0);
  const int moves = SavedField<int>(record, "stepes_count").value_or(-1);
  const auto knight = SavedField<std::string>(record, "cur_pos");
  const auto taken = SavedField<std::map<std::string, bool>>(record, "win_pos");
  if (level < 1 || level > levels || moves < 0 || moves > most_moves || !knight || !taken) return;

  KnightBoard saved;
  saved.Begin(level);
  saved.moves_ = moves;
  // {0, 0} is off the board, so a name that fits no square is refused below.
  saved.knight_ = {};
  for (const Square& square : Squares())
    if (NameOf(square) == *knight) saved.knight_ = square;
  if (!IsOnBoard(saved.knight_) || taken->size() != saved.queens_.size()) return;
  for (auto& [square, stands] : saved.queens_) {
    if (!taken->contains(NameOf(square))) return;
    stands = !taken->at(NameOf(square));
  }
  *this = saved;
}
