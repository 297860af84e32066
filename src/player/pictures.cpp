#include "player/pictures.h"

#include <SDL_image.h>

#include <utility>

namespace player {
namespace {

constexpr long frames_kept = 300;  // without being shown
constexpr char file_mark = 'f';

// Keys are asked for in each frame, so they are put together in one string that is used again.
void Add(std::string& key, const std::string& text) { (key += text) += '\0'; }
void Add(std::string& key, double number) { key.append((const char*)&number, sizeof number); }

}  // namespace

Pictures::Pictures(SDL_Renderer* renderer, const Strings& strings, Log log)
    : renderer_(renderer), strings_(strings), log_(log), fonts_(log) {}

void Pictures::Begin(double pixels_per_unit) {
  ++frame_;
  const bool other_size = std::exchange(scale_, pixels_per_unit) != pixels_per_unit;
  if (!other_size && frame_ % 60 != 0) return;
  std::erase_if(kept_, [&](const auto& entry) {
    return entry.second.shown + frames_kept < frame_ || (other_size && entry.first[0] != file_mark);
  });
}

template <class Make>
Picture Pictures::Get(Make make) {
  const auto [found, is_new] = kept_.try_emplace(key_);
  Kept& kept = found->second;
  if (is_new) make(kept);
  kept.shown = frame_;
  return {kept.texture.get(), kept.area};
}

void Pictures::Keep(Kept& kept, SDL_Surface& surface, const Rect& area) {
  kept.texture.reset(SDL_CreateTextureFromSurface(renderer_, &surface));
  kept.area = area;
  SDL_SetTextureScaleMode(kept.texture.get(), SDL_ScaleModeLinear);
  if (!kept.texture) LogOnce(std::string("no room for a picture: ") + SDL_GetError());
}

void Pictures::Keep(Kept& kept, const Canvas& canvas) {
  // A picture that lets nothing through is shown several times faster when it says so.
  const SDL_Surface& painted = *canvas.surface;
  const Uint32 format = canvas.IsOpaque() ? SDL_PIXELFORMAT_RGB888 : SDL_PIXELFORMAT_ARGB8888;
  const Surface surface(
      SDL_CreateRGBSurfaceWithFormatFrom(painted.pixels, painted.w, painted.h, 32, painted.pitch, format));
  Keep(kept, *surface, canvas.area);
}

void Pictures::LogOnce(const std::string& line) {
  if (logged_.insert(line).second) log_(line);
}

Picture Pictures::FromFile(const std::string& path) {
  key_ = file_mark;
  Add(key_, path);
  return Get([&](Kept& kept) {
    const Surface surface(IMG_Load((path + ".png").c_str()));
    if (!surface) return LogOnce("no picture " + path + ".png: " + IMG_GetError());
    Keep(kept, *surface, Rect::Around({double(surface->w), double(surface->h)}));
  });
}

Picture Pictures::FromText(const Properties& text) {
  key_ = 't';
  Add(key_, text.disprawtext || text.kind == Kind::entry ? text.text : strings_[text.text]);
  for (const std::string& param : text.param) Add(key_, param);
  Add(key_, text.res);
  for (const double number : {text.fontsize, text.maxwidth, double(text.align), double(text.valign),
                              text.font.r, text.font.g, text.font.b, text.outline, double(text.shadow)})
    Add(key_, number);
  return Get([&](Kept& kept) {
    const TextLayout layout = LayOutText(text, strings_);
    if (layout.size.w <= 0) return;
    // Letters, their outline and shadow reach a little beyond the layout.
    const double margin = text.fontsize / 4 + text.outline;
    Canvas canvas({layout.corner.x - margin, layout.corner.y - margin, layout.size.w + 2 * margin,
                   layout.size.h + 2 * margin},
                  scale_);
    fonts_.Write(canvas, text, layout);
    Keep(kept, canvas);
  });
}

Picture Pictures::FromLook(const std::string& name, const std::string& title, Size size, bool lit) {
  const std::string& text = strings_[title];
  lit = lit && LookAnswers(name);
  key_ = 'l';
  Add(key_, name);
  Add(key_, text);
  for (const double number : {size.w, size.h, double(lit)}) Add(key_, number);
  return Get([&](Kept& kept) {
    if (!LookExists(name)) LogOnce("no look " + name);
    // Players are never shown an id, only its own word: "gloves" for "inv_gloves".
    const size_t underscore = text == title ? title.find('_') : std::string::npos;
    const bool missing = underscore != std::string::npos;
    if (missing) LogOnce("no text " + title);
    const Look look{name, missing ? title.substr(underscore + 1) : text, size, lit};
    Canvas canvas(LookArea(look), scale_);
    PaintLook(look, canvas, fonts_);
    Keep(kept, canvas);
  });
}

}  // namespace player
