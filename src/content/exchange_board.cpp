/*
 * Keeps the place and the turn of each piece in two lists, both indexed by piece number less one.
 * The rules keep the start, so Reset can bring it back at any time, and Load begins from it. Solve
 * takes the homes instead and sets all turns upright.
 */
#include "content/exchange_board.h"

#include <algorithm>
#include <numeric>

ExchangeBoard::ExchangeBoard(ExchangeRules rules) : rules_(std::move(rules)) {
  const auto count_up = [this](std::vector<int>& numbers) {
    if (!numbers.empty()) return;
    numbers.resize(rules_.places.size());
    std::iota(numbers.begin(), numbers.end(), 1);
  };
  count_up(rules_.homes);
  count_up(rules_.matters);
  rules_.turns.resize(rules_.places.size());
  Reset();
}

void ExchangeBoard::Exchange(int one, int other) {
  std::swap(places_[size_t(one) - 1], places_[size_t(other) - 1]);
}

void ExchangeBoard::Turn(int piece, int by) {
  int& turn = turns_[size_t(piece) - 1];
  // Adding the steps keeps a turn back from going below zero: with 4 steps, 0 turned by -1 gives
  // 3. So by must not be less than -steps.
  turn = (turn + by + rules_.steps) % rules_.steps;
}

bool ExchangeBoard::IsSolved() const {
  return std::ranges::all_of(rules_.matters, [this](int piece) { return IsHome(piece); });
}

void ExchangeBoard::Solve() {
  places_ = rules_.homes;
  std::ranges::fill(turns_, 0);
}

void ExchangeBoard::Reset() {
  places_ = rules_.places;
  turns_ = rules_.turns;
}

void ExchangeBoard::Save(nlohmann::json& record) const {
  record[rules_.saved_as] = places_;
  if (rules_.steps > 1) record["ang"] = turns_;
}

void ExchangeBoard::Load(const nlohmann::json& record) {
  Reset();
  const auto places = SavedField<std::vector<int>>(record, rules_.saved_as);
  const auto turns = rules_.steps > 1 ? SavedField<std::vector<int>>(record, "ang") : turns_;
  // Nothing is taken over until both lists have passed; otherwise the start set by Reset stands.
  // Two pieces in one place would break the exchange.
  if (!places || places->size() != places_.size() || !AreDifferent(*places, 1, Pieces())) return;
  if (!turns || turns->size() != turns_.size()) return;
  if (std::ranges::any_of(*turns, [this](int turn) { return turn < 0 || turn >= rules_.steps; })) return;
  places_ = *places;
  turns_ = *turns;
}
