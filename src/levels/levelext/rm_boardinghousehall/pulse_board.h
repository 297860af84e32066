// Two tools are put on three points each, one point after the other. All are counted from 1.
#pragma once

#include "content/board.h"

class PulseBoard : public Board {
 public:
  static constexpr int tools = 2, points = 3;

  int Tool() const { return tool_; }    // that is at hand
  int Point() const { return point_; }  // that it is for
  bool IsDone(int tool, int point) const { return tool < tool_ || (tool == tool_ && point < point_); }
  void Touch();  // the point was found

  bool IsSolved() const override { return point_ > points; }
  void Solve() override { tool_ = tools, point_ = points + 1; }
  void Reset() override { tool_ = point_ = 1; }
  void Save(nlohmann::json& record) const override;
  void Load(const nlohmann::json& record) override;

 private:
  int tool_ = 1, point_ = 1;  // behind the last one when all are found
};
