#include "console/list.h"

#include <algorithm>

namespace {

constexpr char list[] = "cheater_list";
constexpr double arrow_width = 22;

}  // namespace

void List::Show(std::vector<ListRow> rows, int columns) {
  rows_ = std::move(rows);
  columns_ = size_t(columns);
  letters_.clear();
  Scroll(0);
}

void List::ShowLast() { Scroll(Columns()); }

int List::Search(const std::string& letters) {
  letters_ = letters;
  const auto found = std::ranges::find_if(rows_, [this](const ListRow& row) { return IsFound(row); });
  const size_t column = size_t(found - rows_.begin()) / RowsInColumn();
  const bool is_shown = column >= first_column_ && column < first_column_ + columns_;
  Scroll(is_shown || found == rows_.end() ? first_column_ : column);
  return int(std::ranges::count_if(rows_, [this](const ListRow& row) { return IsFound(row); }));
}

void List::Scroll(size_t first_column) {
  first_column_ = std::min(first_column, Columns() - std::min(Columns(), columns_));
  Draw();
}

void List::Draw() {
  Scene& scene = platform_.scene();
  scene.Create(Kind::plain, list);
  scene.Attach(list, "cheater");
  const double width = (area.w - 2 * arrow_width) / double(columns_);
  const size_t first = first_column_ * RowsInColumn();
  const size_t end = std::min(rows_.size(), first + columns_ * RowsInColumn());
  for (size_t i = first; i < end; ++i) {
    const ListRow& row = rows_[i];
    const size_t column = (i - first) / RowsInColumn(), line = (i - first) % RowsInColumn();
    const std::string name = "row_" + std::to_string(i);
    PutPlate(scene, list,
             {.name = name,
              .area = {area.x + arrow_width + double(column) * width, area.y + double(line) * row_height,
                       width, row_height},
              .text = row.text,
              .press = row.press,
              .colour = row.colour,
              .enter = [this, picture = row.picture] { ShowPicture(picture); },
              .leave = [this] { ShowPicture(""); }});
    if (IsFound(row)) continue;
    Object& plate = scene["spr_cheater_" + name];
    plate.color_r = plate.color_g = plate.color_b = 0.3;
  }
  if (first_column_ > 0) DrawArrow("<", area.x, first_column_ - 1);
  if (end < rows_.size()) DrawArrow(">", area.x + area.w - arrow_width, first_column_ + 1);
}

void List::DrawArrow(const std::string& name, double x, size_t to) {
  PutPlate(platform_.scene(), list,
           {.name = name, .area = {x, area.y, arrow_width, area.h}, .text = name, .press = [this, to] {
              Scroll(to);
            }});
}

void List::ShowPicture(const std::string& picture) {
  Scene& scene = platform_.scene();
  Object& shown = scene.Create(Kind::sprite, "spr_cheater_preview");
  shown.res = picture;
  shown.visible = !picture.empty();
  shown.draw_width = 1366 / 3.0;
  shown.draw_height = 768 / 3.0;
  shown.pos_x = area.x + area.w - shown.draw_width / 2;
  shown.pos_y = area.y + area.h - shown.draw_height / 2;
  shown.pos_z = 1;
  scene.Attach(shown.name, "cheater");
}
