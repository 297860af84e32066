// What every puzzle's board has to stand: being left, skipped and begun anew, and a damaged profile.
#pragma once

#include <gtest/gtest.h>

#include "content/board.h"

using nlohmann::json;

inline json Saved(const Board& board) {
  // A field that isn't the board's own, there to show that Save adds to a record and doesn't
  // replace it.
  json record = {{"skiptimer", 0.5}};
  board.Save(record);
  return record;
}

template <class B>
void ExpectItCanBeLeftSkippedAndBegunAnew(const char* field, const std::vector<json>& damaged,
                                          const B& fresh = B()) {
  const json start = Saved(fresh);
  B board = fresh;
  EXPECT_FALSE(board.IsSolved());
  // Some boards have two stages and need a second Solve; the others stop after the first.
  for (int stage = 0; stage < 2 && !board.IsSolved(); ++stage) board.Solve();
  EXPECT_TRUE(board.IsSolved());
  const json solved = Saved(board);
  EXPECT_EQ(solved["skiptimer"], 0.5) << "the rest of the record stays";

  B later = fresh;
  later.Load(solved);
  EXPECT_EQ(Saved(later), solved);
  later.Reset();
  EXPECT_FALSE(later.IsSolved());

  for (const json& value : damaged) {
    json record = solved;
    // All other fields stay those of a solved board, so one bad field has to discard the whole
    // record and not just itself.
    record[field] = value;
    later.Load(record);
    EXPECT_EQ(Saved(later), start) << field << " " << value;
  }
  // No record at all, and empty ones of either kind, must give the same start as a new board.
  for (const json& nothing : {json(), json::array(), json::object()}) {
    later.Load(nothing);
    EXPECT_EQ(Saved(later), start) << nothing;
  }
}
