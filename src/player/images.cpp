#include "player/images.h"

#include <SDL_image.h>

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
  double margin = 0;
};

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
  const double x_step = part.w / width, y_step = part.h / height;
  struct Sum {
    float a = 0, r = 0, g = 0, b = 0;
  };
  std::vector<Sum> row;
  const auto add_row = [&](int y, float weight) {
    const Uint32* pixels = (const Uint32*)((const Uint8*)from.pixels + y * from.pitch);
    for (int x = 0; x < width; ++x) {
      const double begin = part.x + x * x_step, end = std::min(begin + x_step, double(from.w));
      Sum sum;
      for (int i = std::max(0, int(begin)); i < end; ++i) {
        const float share = weight * float(std::min(end, i + 1.0) - std::max(begin, double(i)));
        const float a = float(pixels[i] >> 24) * share;
        sum.a += a;
        sum.r += float(pixels[i] >> 16 & 255) * a;
        sum.g += float(pixels[i] >> 8 & 255) * a;
        sum.b += float(pixels[i] & 255) * a;
      }
      row[size_t(x)].a += sum.a, row[size_t(x)].r += sum.r, row[size_t(x)].g += sum.g,
          row[size_t(x)].b += sum.b;
    }
  };
  for (int y = 0; y < height; ++y) {
    row.assign(size_t(width), {});
    const double top = part.y + y * y_step, bottom = std::min(top + y_step, double(from.h));
    for (int i = std::max(0, int(top)); i < bottom; ++i)
      add_row(i, float(std::min(bottom, i + 1.0) - std::max(top, double(i))));
    Uint32* out = (Uint32*)((Uint8*)to->pixels + y * to->pitch);
    const float covered = float(x_step * y_step);
    for (int x = 0; x < width; ++x) {
      const Sum& sum = row[size_t(x)];
      const float each = sum.a > 0 ? 1 / sum.a : 0;
      const auto byte = [](float value) { return Uint32(std::min(value + 0.5f, 255.f)); };
      out[x] = byte(sum.a / covered) << 24 | byte(sum.r * each) << 16 | byte(sum.g * each) << 8 |
               byte(sum.b * each);
    }
  }
  return to;
}

bool IsToCome(const std::string& path, Drawer& drawer) { return drawer.IsToCome(FileOf(path).path); }

bool IsLargeImage(const std::string& path) {
  const Rect box = PictureBox(path);
  return box.w * box.h > 130'000;
}

Image LoadImage(const std::string& path, Size wanted, double pixels_per_unit, bool lives) {
  const File file = FileOf(path);
  const std::string parts = file.path.substr(0, file.path.rfind('.')) + ".living";
  const std::shared_ptr<Living> living = lives ? Living::Load(parts) : nullptr;
  const Surface loaded = living ? living->Still() : Surface(IMG_Load(file.path.c_str()));
  if (!loaded) return {.fault = IMG_GetError()};
  const bool is_opaque = !SDL_ISPIXELFORMAT_ALPHA(loaded->format->format);
  Surface surface(SDL_ConvertSurfaceFormat(loaded.get(), SDL_PIXELFORMAT_ARGB8888, 0));
  if (!surface) return {.fault = SDL_GetError()};

  Size size = wanted;
  if (size.w <= 0) {
    const double shadow = std::max(surface->w, surface->h) * file.margin / (1 + 2 * file.margin);
    size = {(surface->w - 2 * shadow) / file.pixels, (surface->h - 2 * shadow) / file.pixels};
  }
  const double shadow = std::max(size.w, size.h) * file.margin;
  const int width = std::max(1, int(std::lround((size.w + 2 * shadow) * pixels_per_unit)));
  const int height = std::max(1, int(std::lround((size.h + 2 * shadow) * pixels_per_unit)));
  if (width < surface->w && height < surface->h)
    surface = Shrink(*surface, {0, 0, double(surface->w), double(surface->h)}, width, height);
  if (surface && living) living->Fit(*surface);
  // What lets nothing through is shown several times faster when it says so.
  if (surface && is_opaque) surface.reset(SDL_ConvertSurfaceFormat(surface.get(), SDL_PIXELFORMAT_RGB888, 0));
  return {std::move(surface), size, {shadow / size.w, shadow / size.h}, "", living};
}

}  // namespace player
