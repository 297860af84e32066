// Lays out the words of a text object, the same on every machine and without a window.
#pragma once

#include <string>
#include <vector>

#include "platform/object.h"
#include "platform/strings.h"

// Letters of one colour on one line.
struct TextRun {
  std::string letters;
  Colour colour;
  double x = 0;  // from the line's left end
  double width = 0;
};

struct TextLine {
  std::vector<TextRun> runs;
  double width = 0;
};

struct TextLayout {
  std::vector<TextLine> lines;
  Size size;
  double line_height = 0;
  Point corner;  // the top left, from the object's origin
};

TextLayout LayOutText(const Properties& text, const Strings& strings);
double TextWidth(std::string_view letters, double fontsize);
