/*
 * Lays rows of text out in columns, filled from top to bottom, and draws only the stretch that
 * begins at first_. Show takes the rows and clears the search; Search, ShowLast and the arrows all
 * go through Scroll, which limits first_ and draws everything again. Plates are named after the
 * index of their row in the whole list, not after their place on the screen, and Light finds them
 * again by that name. The area must be at least one row high, as the code divides by the rows in a
 * column.
 */
#include "console/list.h"

#include <algorithm>

namespace {

constexpr char list[] = "cheater_list", preview[] = "spr_cheater_preview";
constexpr double arrow_width = 22;

}  // namespace

void List::Show(std::vector<ListRow> rows, int columns) {
  rows_ = std::move(rows);
  columns_ = size_t(columns);
  Search("");
  Scroll(0);
}

void List::ShowLast(const std::string& beginning) {
  const auto last = std::find_if(rows_.rbegin(), rows_.rend(),
                                 [&](const ListRow& row) { return row.text.starts_with(beginning); });
  // Turns the reverse iterator into an index: for the last of 10 rows the distance to rend is 10,
  // so the index is 9. An empty beginning fits any row and so leads to the end of the list.
  if (last != rows_.rend()) Scroll(size_t(rows_.rend() - last) - 1);
}

int List::Search(const std::string& letters) {
  letters_ = letters;
  const auto is_found = [this](const ListRow& row) { return IsFound(row); };
  found_ = int(std::ranges::count_if(rows_, is_found));
  const size_t found = size_t(std::ranges::find_if(rows_, is_found) - rows_.begin());
  const bool is_shown = found >= first_ && found < first_ + RowsShown();
  // A hit out of sight is shown with its whole column: with 31 rows in a column, row 200 leads to
  // 200 - 14 = 186. Without a hit, or with one in sight, the list stays where it is but is still
  // drawn anew, since other rows are dimmed now.
  Scroll(is_shown || found == rows_.size() ? first_ : found - found % RowsInColumn());
  return found_;
}

// The last rows fill the screen, too.
void List::Scroll(size_t first) {
  // Of 200 rows with 155 shown, first_ can be 45 at most. The inner minimum keeps the unsigned
  // difference from wrapping round when there are fewer rows than places.
  first_ = std::min(first, rows_.size() - std::min(rows_.size(), RowsShown()));
  Draw();
}

void List::Draw() {
  Scene& scene = platform_.scene();
  scene.Create(Kind::plain, list);
  scene.Attach(list, "cheater");
  const double width = (area.w - 2 * arrow_width) / double(columns_);
  const size_t end = std::min(rows_.size(), first_ + RowsShown());
  for (size_t i = first_; i < end; ++i) {
    const ListRow& row = rows_[i];
    const size_t column = (i - first_) / RowsInColumn(), line = (i - first_) % RowsInColumn();
    PutPlate(game_, list,
             {.name = "row_" + std::to_string(i),
              .area = {area.x + arrow_width + double(column) * width, area.y + double(line) * row_height,
                       width, row_height},
              .text = row.text,
              .press = row.press,
              .colour = row.colour,
              .is_framed = row.is_framed,
              .enter = [this, i] { PointAt(i, true); },
              .leave = [this, i] { PointAt(i, false); }});
    Light(i, 1);
  }
  // An arrow moves by one column, not by a whole screen. The minimum stops at 0, while Scroll
  // limits the way to the right.
  if (first_ > 0) DrawArrow("<", area.x, first_ - std::min(first_, RowsInColumn()));
  if (end < rows_.size()) DrawArrow(">", area.x + area.w - arrow_width, first_ + RowsInColumn());
}

void List::DrawArrow(const std::string& name, double x, size_t to) {
  PutPlate(game_, list,
           {.name = name,
            .area = {x, area.y, arrow_width, area.h},
            .text = name,
            .press = [this, to] { Scroll(to); },
            .cursor = name == "<" ? CURSOR_LEFT : CURSOR_RIGHT});
}

void List::Light(size_t row, double light) {
  Object& plate = platform_.scene()["spr_cheater_row_" + std::to_string(row)];
  // The condition covers both tests: a row gets the light if it has the letters or if no row has
  // them. Others stay at 0.3, also while the pointer is on a row that concerns them.
  plate.color_r = plate.color_g = plate.color_b = IsFound(rows_[row]) || found_ == 0 ? light : 0.3;
}

void List::PointAt(size_t row, bool is_there) {
  for (const size_t other : rows_[row].with) Light(other, is_there ? 0.6 : 1);
  is_there && !rows_[row].picture.empty() ? Preview(rows_[row]) : platform_.scene().Delete(preview);
}

void List::Preview(const ListRow& row) {
  Scene& scene = platform_.scene();
  Object& shown = scene.Create(Kind::sprite, preview);
  shown.res = row.picture;
  shown.draw_width = 1366 / 3.0;
  shown.draw_height = 768 / 3.0;
  shown.pos_x = area.x + area.w - shown.draw_width / 2;
  shown.pos_y = area.y + area.h - shown.draw_height / 2;
  shown.pos_z = 1;
  scene.Attach(preview, "cheater");
  // The preview's own space has its origin in the middle, so these negative halves put the title
  // along the upper edge.
  PutPlate(game_, preview,
           {.name = "preview_name",
            .area = {-shown.draw_width / 2, -shown.draw_height / 2, shown.draw_width, row_height},
            .text = row.title});
}
