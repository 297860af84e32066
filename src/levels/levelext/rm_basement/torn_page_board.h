// A page in ten pieces, each of which is glued to its own place. They are counted from 1.
#pragma once

#include <vector>

#include "content/board.h"

class TornPageBoard : public Board {
 public:
  static constexpr int pieces = 10;

  bool IsGlued(int piece) const;
  void Glue(int piece) { glued_.push_back(piece); }

  bool IsSolved() const override { return glued_.size() == pieces; }
  void Solve() override;
  void Reset() override { glued_.clear(); }
  void Save(nlohmann::json& record) const override { record["posted"] = glued_; }
  void Load(const nlohmann::json& record) override;

 private:
  std::vector<int> glued_;
};
