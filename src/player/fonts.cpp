#include "player/fonts.h"

#include <fontconfig/fontconfig.h>

#include "platform/files.h"

namespace player {
namespace {

constexpr char usual_font[] = "build/Caladea-Regular.ttf";

// Sizes in fractions of a pixel, so that letters are as wide as the layout takes them to be: one point at
// that many dots an inch.
void SetSize(TTF_Font* font, double pixels) {
  const unsigned dots = unsigned(std::max(72.0, std::round(pixels * 72)));
  TTF_SetFontSizeDPI(font, 1, dots, dots);
}

// The first letter that the font doesn't have; 0: none.
FcChar32 MissingIn(TTF_Font* font, const TextLayout& layout) {
  for (const TextLine& line : layout.lines)
    for (const TextRun& run : line.runs) {
      const auto* at = (const FcChar8*)run.letters.data();
      for (int left = int(run.letters.size()), length; left > 0; at += length, left -= length) {
        FcChar32 letter = 0;
        length = std::max(1, FcUtf8ToUcs4(at, &letter, left));
        if (letter > ' ' && !TTF_GlyphIsProvided32(font, letter)) return letter;
      }
    }
  return 0;
}

// One of the system's fonts that has the letter.
std::string SystemFontWith(FcChar32 letter) {
  FcCharSet* letters = FcCharSetCreate();
  FcCharSetAddChar(letters, letter);
  FcPattern* wanted = FcPatternCreate();
  FcPatternAddCharSet(wanted, FC_CHARSET, letters);
  FcPatternAddBool(wanted, FC_SCALABLE, FcTrue);
  FcPatternAddString(wanted, FC_FAMILY, (const FcChar8*)"serif");
  FcConfigSubstitute(nullptr, wanted, FcMatchPattern);
  FcDefaultSubstitute(wanted);
  FcResult result;
  FcPattern* found = FcFontMatch(nullptr, wanted, &result);
  FcChar8* file = nullptr;
  std::string path;
  if (found && FcPatternGetString(found, FC_FILE, 0, &file) == FcResultMatch) path = (const char*)file;
  if (found) FcPatternDestroy(found);
  FcPatternDestroy(wanted);
  FcCharSetDestroy(letters);
  return path;
}

}  // namespace

Fonts::Fonts(Log log) : log_(std::move(log)) { TTF_Init(); }

Fonts::~Fonts() {
  fonts_.clear();
  TTF_Quit();
}

TTF_Font* Fonts::Open(const std::string& file) {
  const auto [found, is_new] = fonts_.try_emplace(file);
  if (is_new) {
    found->second.reset(TTF_OpenFont(file.c_str(), 20));
    if (!found->second) log_("no font " + file + ": " + TTF_GetError());
  }
  return found->second.get();
}

void Fonts::Write(Canvas& canvas, const Properties& text, const TextLayout& layout, double opacity) {
  const std::string own_font = text.res + ".ttf";
  TTF_Font* font = Open(!text.res.empty() && FileExists(own_font) ? own_font : usual_font);
  if (!font) return;
  // Players write their names in any language.
  if (const FcChar32 missing = MissingIn(font, layout))
    if (TTF_Font* other = Open(SystemFontWith(missing))) font = other;
  TTF_SetFontHinting(font, TTF_HINTING_LIGHT_SUBPIXEL);
  TTF_SetFontKerning(font, 0);
  TTF_SetFontOutline(font, 0);
  SetSize(font, text.fontsize * canvas.scale);
  // The layout knows the widths of the usual font's common letters; others may need more than they got.
  // Serifs reach beyond a letter's width: an X alone would otherwise be made smaller than its neighbours.
  const double serifs = text.fontsize * canvas.scale * 0.12;
  // Handwriting has small letters, and fills its lines all the same.
  double fits = text.res.starts_with("build/hand") ? 2 : 1;
  for (const TextLine& line : layout.lines) {
    int width = 0;
    for (const TextRun& run : line.runs) {
      int letters = 0;
      TTF_SizeUTF8(font, run.letters.c_str(), &letters, nullptr);
      width += letters - 1;  // each is rounded up
    }
    fits = std::min(fits, (line.width * canvas.scale + 1 + serifs) / std::max(1, width));
  }
  if (fits != 1) SetSize(font, text.fontsize * canvas.scale * fits);

  const auto write = [&](const TextRun& run, Point corner, int outline, Ink ink) {
    TTF_SetFontOutline(font, outline);
    const Surface letters(TTF_RenderUTF8_Blended(font, run.letters.c_str(), {255, 255, 255, 255}));
    corner.x -= outline / canvas.scale;
    corner.y -= outline / canvas.scale;
    if (letters) canvas.Stamp(*letters, corner, ink.Faint(opacity));
  };
  const int outline = text.outline > 0 ? std::max(1, int(std::lround(text.outline * canvas.scale))) : 0;
  const double depth = text.fontsize / 14;
  const Point shadow = text.shadow_at.x == 0 && text.shadow_at.y == 0 ? Point{depth, depth} : text.shadow_at;
  const auto ink = [](const Colour& colour) {
    return Ink{float(colour.r), float(colour.g), float(colour.b)};
  };
  Point corner{0, layout.corner.y + (layout.line_height - TTF_FontHeight(font) / canvas.scale) / 2};
  for (const TextLine& line : layout.lines) {
    corner.x = layout.corner.x + (layout.size.w - line.width) * text.align / 2;
    for (const TextRun& run : line.runs) {
      if (text.shadow)
        write(run, {corner.x + shadow.x, corner.y + shadow.y}, outline, ink(text.shade).Faint(0.6));
      if (outline) write(run, corner, outline, ink(text.edge));
      write(run, corner, 0, ink(run.colour));
      // Hinted letters stand closer than the layout takes them to; the next colour follows them without a
      // gap.
      int width = 0;
      TTF_SetFontOutline(font, 0);
      TTF_SizeUTF8(font, run.letters.c_str(), &width, nullptr);
      corner.x += std::min(run.width, width / canvas.scale);
    }
    corner.y += layout.line_height;
  }
}

}  // namespace player
