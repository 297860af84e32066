// The bookshelf: five real books among painted spines. With all of them pulled the row slides aside.
#pragma once

#include "content/code_puzzle.h"

class HiddenBooks : public CodePuzzle {
 public:
  explicit HiddenBooks(Hub& hub)
      : CodePuzzle(hub, {.signs = 5, .code = {1, 2, 3, 4, 5}, .in_any_order = true}) {}

 private:
  std::string Sign(int book) const override;
  void Show() override;
  void ShowBook(int book, bool is_out);
  double Respond(int book) override;
  void Refuse(Action) override {}  // none is wrong
};
