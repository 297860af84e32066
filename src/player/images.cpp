/*
 * Finds the file for a picture's path, loads it and brings it to ARGB8888 in about the pixels it
 * is shown in. LoadImage takes the file from FileOf, works out the size of the thing without its
 * shadow, and then either has Shrink average the pixels or only converts them. If parts of the
 * picture are to move, a Living supplies the surface without them and is fitted to the result.
 */
#include "player/images.h"

#include <SDL_image.h>

#include <filesystem>
#include <utility>
#include <vector>

#include "platform/files.h"
#include "player/living.h"

namespace player {
namespace {

// A thing that is lit for its place casts a shadow that reaches beyond it, by this part of its longer side.
constexpr double lit_margin = 0.25;

struct File {
  std::string path;   // "": there is none
  double pixels = 1;  // for a unit
  // The shadow's room on each side, as a part of the thing's longer side without that room.
  double margin = 0;
};

// The first that exists wins: lit, then whole, then plain. A plain file under the path itself has
// one pixel for a unit, one found elsewhere counts as drawn.
File FileOf(const std::string& path) {
  const std::string drawn = DrawnPath(path);
  if (const std::string lit = PictureFile(drawn + ".lit"); !lit.empty())
    return {lit, drawn_pixels, lit_margin};
  // A scene with all its things.
  if (const std::string whole = PictureFile(drawn + ".whole"); !whole.empty()) return {whole, drawn_pixels};
  const std::string plain = PictureFile(path);
  return {plain, plain.starts_with(path) ? 1 : drawn_pixels};
}

}  // namespace

Surface Shrink(const SDL_Surface& from, const Rect& part, int width, int height) {
  Surface to(SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_ARGB8888));
  if (!to) return to;
  using Colour = float __attribute__((vector_size(16)));  // blue, green, red, and what they count
  const double x_step = part.w / width, y_step = part.h / height;
  // Divides by the full area of a new pixel, even where the part reaches beyond the picture, so
  // what is missing there counts as clear.
  const float each = float(1 / (x_step * y_step));
  // For each column the first pixel that it covers, and how much of that and the next ones.
  std::vector<std::pair<int, int>> columns;
  // The shares of all columns, one after another. From 5 pixels to 2, the first column takes 1, 1
  // and 0.5 of a pixel, the second 0.5, 1 and 1, each times the factor above.
  std::vector<float> shares;
  for (int x = 0; x < width; ++x) {
    const double begin = part.x + x * x_step, end = std::min(begin + x_step, double(from.w));
    const int first = std::max(0, int(begin));
    int count = 0;
    for (int i = first; i < end; ++i, ++count)
      shares.push_back(each * float(std::min(end, i + 1.0) - std::max(begin, double(i))));
    columns.emplace_back(first, count);
  }
  std::vector<Uint32> read(size_t(from.w));
  std::vector<Colour> line(size_t(from.w)), row;
  int last_read = -1;
  const auto add_line = [&](int y, float weight) {
    // A line on the border of two new rows is needed by both, one right after the other, so
    // keeping the last one saves reading it again.
    if (std::exchange(last_read, y) != y) {
      const Uint8* const there = (const Uint8*)from.pixels + y * from.pitch;
      const Uint32* pixels = (const Uint32*)there;
      if (from.format->format != SDL_PIXELFORMAT_ARGB8888) {
        SDL_ConvertPixels(from.w, 1, from.format->format, there, from.pitch, SDL_PIXELFORMAT_ARGB8888,
                          read.data(), from.w * int(sizeof(Uint32)));
        pixels = read.data();
      }
      for (int i = 0; i < from.w; ++i) {
        const Uint32 pixel = pixels[i];
        const Colour colour{float(pixel & 255), float(pixel >> 8 & 255), float(pixel >> 16 & 255), 1};
        // Weighted by opacity; the fourth number, 1 before, becomes the opacity itself.
        line[size_t(i)] = colour * float(pixel >> 24);
      }
    }
    const float* share = shares.data();
    for (int x = 0; x < width; ++x) {
      const auto [first, count] = columns[size_t(x)];
      Colour sum{};
      for (int i = 0; i < count; ++i) sum += line[size_t(first + i)] * *share++;
      row[size_t(x)] += sum * weight;
    }
  };
  for (int y = 0; y < height; ++y) {
    row.assign(size_t(width), Colour{});
    const double top = part.y + y * y_step, bottom = std::min(top + y_step, double(from.h));
    for (int i = std::max(0, int(top)); i < bottom; ++i)
      add_line(i, float(std::min(bottom, i + 1.0) - std::max(top, double(i))));
    Uint32* out = (Uint32*)((Uint8*)to->pixels + y * to->pitch);
    for (int x = 0; x < width; ++x) {
      const Colour& sum = row[size_t(x)];
      // Takes the weight out again. A full red pixel and a clear one give opacity 128 and still
      // red 255, not a darker red. Where all is clear there is nothing to divide by.
      const Colour colour = sum * (sum[3] > 0 ? 1 / sum[3] : 0);
      const auto byte = [](float value) { return Uint32(std::min(value + 0.5f, 255.f)); };
      out[x] = byte(sum[3]) << 24 | byte(colour[2]) << 16 | byte(colour[1]) << 8 | byte(colour[0]);
    }
  }
  return to;
}

// Asks for the very file that LoadImage would choose.
bool IsToCome(const std::string& path, Drawer& drawer) { return drawer.IsToCome(FileOf(path).path); }

bool IsLargeImage(const std::string& path) {
  const Rect box = PictureBox(path);
  return box.w * box.h > 130'000;
}

Image LoadImage(const std::string& path, Size wanted, double pixels_per_unit, double living_time,
                double acted) {
  const bool lives = living_time > 0;
  const File file = FileOf(path);
  const std::string parts = file.path.substr(0, file.path.rfind('.')) + ".living";
  const std::shared_ptr<Living> living = lives ? Living::Load(parts) : nullptr;
  Surface loaded = living ? living->Still() : Surface(IMG_Load(file.path.c_str()));
  if (!loaded) return {.fault = IMG_GetError()};
  std::error_code missing;
  // An empty file stands for parts still to be made; without a file nothing will ever be announced
  // as coming.
  const bool lives_later = lives && !living && std::filesystem::file_size(parts, missing) == 0 && !missing;
  // Must be asked before the conversion, since ARGB8888 has an alpha channel in any case. A
  // picture with such a channel doesn't count as opaque, even if no pixel is clear.
  const bool is_opaque = !SDL_ISPIXELFORMAT_ALPHA(loaded->format->format);
  Size size = wanted;
  if (size.w <= 0) {
    // Here in the file's pixels, worked back from the whole: a thing of 200 by 100 with margin
    // 0.25 fills 300 by 200, and 300 * 0.25 / 1.5 gives the 50 on each side.
    const double shadow = std::max(loaded->w, loaded->h) * file.margin / (1 + 2 * file.margin);
    size = {(loaded->w - 2 * shadow) / file.pixels, (loaded->h - 2 * shadow) / file.pixels};
  }
  // The same room again, now in units and from the size that is shown.
  const double shadow = std::max(size.w, size.h) * file.margin;
  const int width = std::max(1, int(std::lround((size.w + 2 * shadow) * pixels_per_unit)));
  const int height = std::max(1, int(std::lround((size.h + 2 * shadow) * pixels_per_unit)));
  // Unless both sides get smaller, the picture keeps its own pixels, so the surface may differ
  // from width and height. One with a palette isn't shrunk either: Shrink converts lines by their
  // format alone, which doesn't carry the palette.
  const bool is_smaller =
      width < loaded->w && height < loaded->h && !SDL_ISPIXELFORMAT_INDEXED(loaded->format->format);
  Surface surface = is_smaller ? Shrink(*loaded, {0, 0, double(loaded->w), double(loaded->h)}, width, height)
                               : Surface(SDL_ConvertSurfaceFormat(loaded.get(), SDL_PIXELFORMAT_ARGB8888, 0));
  if (!surface) return {.fault = SDL_GetError()};
  loaded.reset();
  // Needs the surface in its final size, so it comes after the shrinking.
  if (living) living->Fit(*surface, living_time, acted);
  return {std::move(surface),      size, {shadow / size.w, shadow / size.h}, "", living, is_opaque,
          lives_later ? parts : ""};
}

}  // namespace player
