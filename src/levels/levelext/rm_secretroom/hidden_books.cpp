#include "levels/levelext/rm_secretroom/hidden_books.h"

namespace {

constexpr const char* colours[] = {"green", "blue", "red", "wine", "yellow"};

std::string Book(int book) { return std::string("anm_bookshelf_click_") + colours[book - 1]; }

}  // namespace

std::string HiddenBooks::Sign(int book) const {
  return std::string("obj_bookshelf_click_") + colours[book - 1];
}

void HiddenBooks::Show() {
  CodePuzzle::Show();
  for (int book = 1; book <= board_.Signs(); ++book)
    scene[Book(book)].res =
        "assets/levels/levelext/rm_secretroom/" + Book(book) + (board_.IsPressed(book) ? "_out" : "");
}

double HiddenBooks::Respond(int) {
  Sound("aud_clk_book");
  Show();
  return 0.5;
}
