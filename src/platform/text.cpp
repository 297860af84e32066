/*
 * Turns a text object into lines of coloured runs with their widths and a corner to draw from. The
 * text is looked up, its placeholders are filled, and its colour tags cut it into runs. A
 * Typesetter then fills lines with them, and centred texts of several lines are balanced by
 * setting them again at smaller widths. Widths come from the tables here, so no font has to be
 * loaded, and the tables have to fit the fonts that are drawn.
 */
#include "platform/text.h"

#include <algorithm>
#include <array>
#include <cstdlib>

namespace {

// The widths of a font's letters from the blank on, in thousandths of the font size.
using Widths = std::array<int, 95>;

// The index is the letter's code less that of the blank: "A" is 65 - 32 = 33 and has 599.
constexpr Widths caladea = {
    220, 286, 393, 619, 506, 890, 687, 237, 382, 382, 427, 554, 205, 329, 206, 490,  //
    517, 362, 472, 461, 492, 475, 470, 470, 485, 478, 264, 264, 554, 554, 554, 422,  //
    885, 599, 579, 519, 625, 540, 509, 539, 696, 343, 304, 630, 501, 888, 693, 599,  //
    533, 599, 613, 453, 557, 687, 598, 889, 571, 557, 507, 350, 490, 350, 554, 371,  //
    151, 470, 520, 421, 520, 441, 313, 459, 554, 277, 255, 525, 271, 813, 558, 480,  //
    520, 501, 396, 392, 325, 546, 470, 720, 483, 482, 428, 387, 316, 387, 712};
// The bride's hand has wide blanks and capitals, and is written a little smaller.
constexpr Widths ghostly_hand = {
    544, 355, 195, 577, 496, 475, 575, 106, 266, 375, 341, 342, 198, 378, 158, 282,  //
    528, 273, 473, 578, 535, 543, 508, 507, 617, 452, 160, 199, 491, 365, 416, 745,  //
    587, 456, 641, 604, 840, 744, 687, 508, 547, 297, 333, 586, 736, 715, 551, 643,  //
    575, 664, 766, 636, 648, 669, 655, 968, 626, 552, 734, 356, 586, 352, 319, 299,  //
    204, 411, 313, 419, 375, 412, 359, 439, 346, 205, 380, 365, 249, 468, 343, 337,  //
    392, 306, 375, 438, 290, 363, 401, 462, 358, 308, 351, 372, 335, 299, 454};
constexpr int other_letter_width = 520, east_asian_letter_width = 1000;
constexpr double line_height = 1.15;

// Replaces {0} to {4}. Anything else in braces stays, such as {7}; a character below "0" turns
// into a huge number and is left out by the same check.
std::string FillPlaceholders(std::string text, const std::array<std::string, 5>& param) {
  for (size_t at = 0; (at = text.find('{', at)) != std::string::npos; ++at) {
    const size_t number =
        at + 2 < text.size() && text[at + 2] == '}' ? size_t(text[at + 1] - '0') : param.size();
    if (number >= param.size()) continue;
    text.replace(at, 3, param[number]);
    at += param[number].size() - 1;  // what was filled in stands as it is
  }
  return text;
}

// A channel that the tag doesn't name is at full strength, 1.
double Channel(const std::string& tag, const std::string& name) {
  const size_t at = tag.find(name + "='");
  return at == std::string::npos ? 1 : std::atof(tag.c_str() + at + name.size() + 2);
}

// Cuts "plain <color r='1' g='0' b='0'>red</color> plain" into runs.
std::vector<TextRun> Colours(const std::string& text, Colour plain) {
  std::vector<TextRun> runs;
  Colour colour = plain;
  for (size_t at = 0; at < text.size();) {
    // What isn't found is npos, the largest value, so the smallest of the three is the next tag or
    // the end of the text.
    const size_t tag = std::min({text.find("<color", at), text.find("</color>", at), text.size()});
    if (tag > at) runs.push_back({text.substr(at, tag - at), colour});
    if (tag == text.size()) break;
    const size_t end = text.find('>', tag);
    // A tag that isn't closed ends the text; the rest isn't shown.
    if (end == std::string::npos) break;
    const std::string inside = text.substr(tag, end - tag);
    // Colours don't nest: a closing tag goes back to the plain colour, not to that of a tag around
    // it.
    colour =
        inside[1] == '/' ? plain : Colour{Channel(inside, "r"), Channel(inside, "g"), Channel(inside, "b")};
    at = end + 1;
  }
  return runs;
}

std::string Dots(const std::string& secret) {
  std::string dots;
  // Counted in letters, so that "é" gives one dot and not two.
  for (int letters = LetterCount(secret); letters > 0; --letters) dots += "•";
  return dots;
}

double Width(std::string_view letters, const Widths& widths, double fontsize) {
  int width = 0;
  for (size_t at = 0; at < letters.size(); at += LetterLength(letters, at)) {
    // Unsigned, so a code below the blank wraps to a huge index and gets the width for other
    // letters.
    const unsigned index = (unsigned char)letters[at] - ' ';
    // In UTF-8 a first byte of 0xE3 or more means U+3000 and above, which is taken as wide. "Hi"
    // at size 20 is (696 + 277) * 20 / 1000 = 19.46.
    width += index < widths.size()                ? widths[index]
             : (unsigned char)letters[at] >= 0xE3 ? east_asian_letter_width
                                                  : other_letter_width;
  }
  return width * fontsize / 1000;
}

// Fills lines word by word.
class Typesetter {
 public:
  Typesetter(const Properties& text, double maxwidth)
      : widths_(text.res == "build/hand-ghost" ? ghostly_hand : caladea),
        fontsize_(text.fontsize),
        maxwidth_(maxwidth) {}

  // A word can go on in the next run, in another colour.
  void Add(const TextRun& run) {
    for (size_t at = 0; at < run.letters.size(); ++at) {
      const size_t end = std::min(run.letters.find_first_of(" \n", at), run.letters.size());
      if (end > at) word_.push_back({run.letters.substr(at, end - at), run.colour});
      at = end;
      // The word stays open at the end of a run. The next blank or line end closes it, or the last
      // EndWord in Typeset.
      if (at == run.letters.size()) return;
      if (run.letters[at] == '\n' || !word_.empty()) EndWord();
      if (run.letters[at] == '\n')
        lines.emplace_back();
      else
        blanks_ += ' ';
    }
  }

  // Sets the word with the blanks before it, or on a new line without them if both don't fit. At a
  // width of 100, a line of 70, a blank of 5 and a word of 30 make 105, so the word begins the
  // next line. A word wider than the limit isn't split, and a limit of 0 means no wrapping.
  void EndWord() {
    double width = WidthOf(blanks_);
    for (const TextRun& part : word_) width += WidthOf(part.letters);
    if (maxwidth_ > 0 && lines.back().width > 0 && lines.back().width + width > maxwidth_ && !word_.empty()) {
      lines.emplace_back();
      blanks_.clear();
    }
    // Blanks take the colour of the word after them, so that they can join its run.
    if (!blanks_.empty()) Append(blanks_, word_.empty() ? Colour() : word_.front().colour);
    for (const TextRun& part : word_) Append(part.letters, part.colour);
    blanks_.clear();
    word_.clear();
  }

  // There is one line from the start, since the methods here rely on a last line.
  std::vector<TextLine> lines = std::vector<TextLine>(1);

 private:
  void Append(const std::string& word, Colour colour) {
    const double width = WidthOf(word);
    TextLine& line = lines.back();
    const bool goes_on = !line.runs.empty() && line.runs.back().colour.r == colour.r &&
                         line.runs.back().colour.g == colour.g && line.runs.back().colour.b == colour.b;
    if (goes_on) {
      line.runs.back().letters += word;
      line.runs.back().width += width;
    } else {
      // The line's width so far is where the run begins.
      line.runs.push_back({word, colour, line.width, width});
    }
    line.width += width;
  }

  double WidthOf(const std::string& letters) const { return Width(letters, widths_, fontsize_); }

  const Widths& widths_;
  double fontsize_, maxwidth_;
  std::string blanks_;  // before the word
  std::vector<TextRun> word_;
};

std::vector<TextLine> Typeset(const std::vector<TextRun>& runs, const Properties& text, double maxwidth) {
  Typesetter typesetter(text, maxwidth);
  for (const TextRun& run : runs) typesetter.Add(run);
  // Nothing after the last word has closed it, so without this it would be missing.
  typesetter.EndWord();
  return std::move(typesetter.lines);
}

// In no more lines than needed, and those of about one length, so that no last word stands there alone.
std::vector<TextLine> Balance(std::vector<TextLine> lines, const std::vector<TextRun>& runs,
                              const Properties& text) {
  const double count = double(lines.size());
  // Halves the span between a width that is too narrow and one that serves, until they are within
  // one font size. Three lines at 300 start with 200 and 300, and 250 is tried first. `lines` is
  // what was set at `width`, so the result keeps to the number of lines.
  double too_narrow = text.maxwidth * (count - 1) / count, width = text.maxwidth;
  while (width - too_narrow > text.fontsize) {
    const double between = (too_narrow + width) / 2;
    std::vector<TextLine> narrower = Typeset(runs, text, between);
    if (narrower.size() > lines.size()) {
      too_narrow = between;
    } else {
      width = between;
      lines = std::move(narrower);
    }
  }
  return lines;
}

}  // namespace

// For the plain font only; the widths of the hand aren't used here.
double TextWidth(std::string_view letters, double fontsize) { return Width(letters, caladea, fontsize); }

TextLayout LayOutText(const Properties& text, const Strings& strings) {
  std::vector<TextRun> runs;
  if (text.kind == Kind::entry) {  // what the player types stands as it is, unless others shouldn't read it
    runs = {{text.look == "secret" ? Dots(text.text) : text.text, text.font}};
  } else {
    const std::string pattern = text.disprawtext ? text.text : strings[text.text];
    // The placeholders are filled before the colours are cut, so a parameter may bring colour tags
    // of its own.
    runs = Colours(FillPlaceholders(pattern, text.param), text.font);
  }

  TextLayout layout;
  layout.lines = Typeset(runs, text, text.maxwidth);
  const bool is_centred = text.align == 1;
  // Balancing moves the line ends, so the size is measured only after it.
  if (is_centred && layout.lines.size() > 1) layout.lines = Balance(std::move(layout.lines), runs, text);
  layout.line_height = text.fontsize * line_height;
  layout.size.h = layout.line_height * layout.lines.size();
  for (const TextLine& line : layout.lines) layout.size.w = std::max(layout.size.w, line.width);
  // The corner is relative to the object's place: 0 puts the text's left or top edge there, 1 its
  // middle. A text 200 wide with align 1 begins at -100.
  layout.corner = {-layout.size.w * text.align / 2, -layout.size.h * text.valign / 2};
  return layout;
}
