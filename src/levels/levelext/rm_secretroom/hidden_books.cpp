/*
 * Gives a code puzzle the look of five books, each with one picture in the row and one pulled out.
 * Show sets the pictures from the board's state; Respond slides a single book out and then changes
 * its picture.
 */
#include "levels/levelext/rm_secretroom/hidden_books.h"

namespace {

// Books count from 1, so book 1 is colours[0]; there must be a colour for each of the five signs.
constexpr const char* colours[] = {"green", "blue", "red", "wine", "yellow"};

std::string Book(int book) { return std::string("anm_bookshelf_click_") + colours[book - 1]; }

}  // namespace

std::string HiddenBooks::Sign(int book) const {
  return std::string("obj_bookshelf_click_") + colours[book - 1];
}

void HiddenBooks::Show() {
  CodePuzzle::Show();
  for (int book = 1; book <= board_.Signs(); ++book) ShowBook(book, board_.IsPressed(book));
}

void HiddenBooks::ShowBook(int book, bool is_out) {
  scene[Book(book)].res = "assets/levels/levelext/rm_secretroom/" + Book(book) + (is_out ? "_out" : "");
}

// It slides towards us, as far as it stands out in its second picture. That shows its pages, too.
double HiddenBooks::Respond(int book) {
  constexpr double time = 0.5, way = 15;
  Sound("aud_clk_book");
  scene.Animate(Book(book), &Properties::pos_y, {{time, Ease::smooth, way}},
                [this, book] {
                  // The second picture has the shift drawn in, so the 15 just travelled are taken
                  // back; otherwise the book would jump twice as far.
                  scene[Book(book)].pos_y -= way;
                  ShowBook(book, true);
                },
                {.relative = true});
  return time;
}
