// A clock with two hands. It opens when one shows four and the other seven.
#pragma once

#include <array>
#include <numbers>

#include "content/board.h"

class ClockBoard : public Board {
 public:
  static constexpr int hands = 2;  // counted from 1

  // Where a hand points, from the top, as angles grow: against the clock.
  double AngleOf(int hand) const { return angles_[size_t(hand) - 1]; }
  void Turn(int hand, int by = 1);  // on by half an hour, or back
  int NextToTurn() const;           // a hand that isn't where it belongs; 0: none
  int HandAtFour() const { return IsAt(1, four) ? 1 : 2; }

  bool IsSolved() const override { return NextToTurn() == 0; }
  void Solve() override { angles_ = {seven, four}; }
  void Reset() override { angles_ = start; }
  void Save(nlohmann::json& record) const override { record["value"] = angles_; }
  void Load(const nlohmann::json& record) override;

 private:
  static constexpr double full_turn = 2 * std::numbers::pi, step = full_turn / 24;
  static constexpr double four = 4.19, seven = 2.62, near = 0.18;
  static constexpr std::array<double, hands> start = {1.57, 5.24};

  bool IsAt(int hand, double angle) const;

  std::array<double, hands> angles_ = start;
};
