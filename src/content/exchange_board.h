// Pieces that lie in places and are exchanged two by two; some are turned, too. Pieces and places are counted
// from 1. It is solved when each piece that matters lies upright at home.
#pragma once

#include "content/board.h"

struct ExchangeRules {
  std::vector<int> places;        // of each piece at the start
  std::vector<int> homes = {};    // of each piece; none: the place of its own number
  std::vector<int> turns = {};    // of each piece at the start; 0 is upright
  int steps = 1;                  // of a full turn
  std::vector<int> matters = {};  // these pieces alone; none: all
  const char* saved_as = "value";
};

class ExchangeBoard : public Board {
 public:
  explicit ExchangeBoard(ExchangeRules rules);

  int Pieces() const { return int(places_.size()); }
  int Steps() const { return rules_.steps; }
  int PlaceOf(int piece) const { return places_[size_t(piece) - 1]; }
  int TurnOf(int piece) const { return turns_[size_t(piece) - 1]; }
  int HomeOf(int piece) const { return rules_.homes[size_t(piece) - 1]; }
  bool IsHome(int piece) const { return PlaceOf(piece) == HomeOf(piece) && TurnOf(piece) == 0; }

  void Exchange(int one, int other);
  void Turn(int piece, int by);

  bool IsSolved() const override;
  void Solve() override;
  void Reset() override;
  void Save(nlohmann::json& record) const override;
  void Load(const nlohmann::json& record) override;

 private:
  ExchangeRules rules_;
  std::vector<int> places_, turns_;
};
