// Three dolls in two halves each, on three stands. An upper half ends a stand: nothing stands on it.
#pragma once

#include <array>

#include "content/board.h"

class DollsBoard : public Board {
 public:
  static constexpr int dolls = 3;  // and as many stands; both counted from 1

  struct Half {
    int doll;
    int part;  // 1: the upper, 2: the lower
    bool operator==(const Half&) const = default;
  };
  using Stand = std::vector<Half>;  // lowest first

  const Stand& On(int stand) const { return stands_[size_t(stand) - 1]; }
  bool IsFree(Half half) const;     // nothing stands on it
  bool Move(Half half, int stand);  // false: the stand doesn't take it
  void LayAside(Half half);         // only an upper one, back to where it lay at first

  bool IsWhole(int doll) const;  // on its own stand

  bool IsSolved() const override;
  void Solve() override;
  void Reset() override { *this = {}; }
  void Save(nlohmann::json& record) const override;
  void Load(const nlohmann::json& record) override;

 private:
  std::array<Stand, dolls> stands_ = {{{{3, 2}}, {{1, 2}}, {{2, 2}}}};  // the upper halves lie aside
};
