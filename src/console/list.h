// The list in which the console shows everything: rooms, events, tools, the log. Its rows stand in columns,
// and arrows lead to those that don't fit on the screen.
#pragma once

#include <vector>

#include "console/plate.h"
#include "rules/application.h"

struct ListRow {
  std::string text;
  Action press = {};
  Colour colour = {1, 1, 1};
  std::string picture = {};       // shown while the pointer is there
  std::string title = {};         // written below that picture
  std::vector<size_t> with = {};  // rows that the press concerns, too: darker meanwhile
  bool is_framed = false;
};

class List {
 public:
  explicit List(Application& game) : game_(game) {}

  void Show(std::vector<ListRow> rows, int columns = 5);
  void ShowLast(const std::string& beginning = "");  // row that begins so, and what follows
  // Rows without these letters are dimmed, unless all are, and the first that has them comes into sight.
  // Answers how many have them.
  int Search(const std::string& letters);

  Rect area{0, 80, 1024, 688};
  double row_height = 22;

 private:
  size_t RowsInColumn() const { return size_t(area.h / row_height); }
  size_t RowsShown() const { return columns_ * RowsInColumn(); }
  bool IsFound(const ListRow& row) const { return row.text.find(letters_) != row.text.npos; }
  void Preview(const ListRow& row);
  void Scroll(size_t first);
  void Draw();
  void DrawArrow(const std::string& name, double x, size_t to);
  void Light(size_t row, double light);
  void PointAt(size_t row, bool is_there);

  Application& game_;
  Platform& platform_ = game_.platform;
  std::vector<ListRow> rows_;
  size_t columns_ = 5, first_ = 0;  // row that is shown
  std::string letters_;
  int found_ = 0;  // rows that have them
};
