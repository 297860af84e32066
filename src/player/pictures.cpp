/*
 * Keeps finished textures from frame to frame, so that loading, painting and writing are done only
 * when something has changed. `Begin` opens each frame: it counts it, clears the counters and the
 * list of movements, and drops what has not been shown for long. After that each kind of picture
 * writes all that shapes it into the shared `key_` and hands `Get` a function that makes it. `Get`
 * calls this function at most once a frame for an entry, and only while the picture is still to be
 * made. The function either ends in `Keep`, which turns the pixels into a texture, or sets
 * `is_coming` to be called again in the next frame.
 */
#include "player/pictures.h"

#include <utility>

#include "player/living.h"
#include "player/sitting.h"

namespace player {
namespace {

// Without being shown; and how long what lives in them goes on living.
constexpr long frames_kept = 300, frames_lived = 30;
// Counted in frames, like all the times here, not in seconds.
constexpr long frames_faded = 40;  // from a picture that stands to one that lives
constexpr long frames_grown = 10;  // what has kept its size for so long will keep it

// Keys are asked for in each frame, so they are put together in one string that is used again.
void Add(std::string& key, const std::string& text) { (key += text) += '\0'; }
// The bytes as they are, so that the slightest difference gives another key. Their number is
// fixed, so they need no mark at the end, as texts do: without it "ab", "c" and "a", "bc" would be
// the same.
void Add(std::string& key, double number) { key.append((const char*)&number, sizeof number); }

// A part of a texture, as large as it is shown. It belongs to that texture.
struct Resized {
  SDL_Rect part;
  int w, h;
  Texture texture;  // none: perhaps it is growing
  // The frame in which this size was first asked for, and the last one in which it was.
  long came, shown;
  bool is_current = false;  // what lives in the picture has not moved since
};
using AllResized = std::vector<Resized>;

// Null until `Resize` has noted a first size. The cast checks nothing, so nothing else may be put
// into the user data of these textures.
AllResized* ResizedFrom(SDL_Texture* texture) { return (AllResized*)SDL_GetTextureUserData(texture); }

}  // namespace

void DestroyTexture::operator()(SDL_Texture* texture) const {
  // First the list, since its address can be read only while the texture exists.
  delete ResizedFrom(texture);
  SDL_DestroyTexture(texture);
}

Pictures::Pictures(SDL_Renderer* renderer, Platform& platform, Drawer& drawer)
    : renderer_(renderer),
      platform_(platform),
      strings_(platform.strings),
      fonts_([&platform](const std::string& line) { platform.Log(line); }),
      drawer_(drawer) {}

void Pictures::Begin(double pixels_per_unit) {
  ++frame_;
  being_drawn_ = being_loaded_ = beginning_to_live_ = 0;
  moved_.clear();
  scale_ = pixels_per_unit;
  std::erase_if(kept_, [&](const auto& entry) {
    const Kept& kept = entry.second;
    // Brief ones shown in frame 100 go in frame 102, others in frame 401. Those still loading
    // stay, because the end of a future from `std::async` waits for its thread, and the frame
    // would wait with it.
    return kept.shown + (kept.is_brief ? 1 : frames_kept) < frame_ && !IsUnderWay(kept.loaded);
  });
  if (frame_ % frames_lived != 0) return;
  for (auto& [key, kept] : kept_)
    if (!kept.parts.empty() && kept.shown + frames_lived >= frame_) {
      // `has_parts` also tells `Keep` not to wait for the same parts a second time.
      kept.has_parts = !drawer_.IsToCome(kept.parts);
      if (kept.has_parts) kept.scale = 0;  // it is loaded anew
    } else if (kept.living && std::max(kept.shown * (kept.lived == 0), kept.lived) + frames_lived < frame_) {
      // What was never seen alive counts from when it was last shown: lived 0 and shown 50 give
      // 50, but lived 40 and shown 70 give 40. The texture stays; `rests` lets `FromFile` load the
      // picture anew when it is seen again.
      kept.living.reset();
      kept.rests = true;
    }
}

template <class Make>
Picture Pictures::Get(Make make, bool is_finer) {
  // Makes an empty entry for a new key. `key_` must have been written just before.
  Kept& kept = kept_[key_];
  // Once a frame: what this one shows already must stay until it is drawn.
  if (std::exchange(kept.shown, frame_) != frame_) {
    const bool is_too_coarse = is_finer && !kept.is_finer;
    // While a load is under way a new scale has to wait: the load is taken first, and the next
    // frame finds that the scale still differs.
    if ((kept.scale != scale_ || is_too_coarse) && !kept.loaded.valid()) {
      kept.scale = scale_;
      // Once finer, it stays so. Otherwise two places that show the same file would have it loaded
      // by turns.
      kept.is_finer |= is_finer;
      kept.is_coming = true;
      // It was begun for the old scale.
      kept.sitting.reset();
    }
    // Cleared before the call, so that a maker that gives up is not asked again until the scale
    // changes. One that needs another frame sets it again.
    if (std::exchange(kept.is_coming, false)) make(kept);
    if (frame_ - kept.began >= frames_faded) kept.before.reset();
    beginning_to_live_ += !kept.parts.empty() || kept.before;
  }
  // An old texture goes on being shown while a new one is made, so `is_coming` is told only when
  // there is none. `fading` falls from 1 to 0.5 after 20 frames; it means something only together
  // with `before`.
  return {.texture = kept.texture.get(),
          .area = kept.area,
          .margin = kept.margin,
          .is_coming = kept.is_coming && !kept.texture,
          .living = kept.living.get(),
          .before = kept.before.get(),
          .fading = 1 - double(frame_ - kept.began) / frames_faded};
}

void Pictures::Keep(Kept& kept, const SDL_Surface& painted, const Rect& area, bool is_opaque) {
  // A picture that lets nothing through is shown several times faster when it says so.
  const Uint32 format = is_opaque ? SDL_PIXELFORMAT_RGB888 : SDL_PIXELFORMAT_ARGB8888;
  // This surface only borrows the pixels, so `painted` must outlive it. The texture then has its
  // own.
  const Surface surface(
      SDL_CreateRGBSurfaceWithFormatFrom(painted.pixels, painted.w, painted.h, 32, painted.pitch, format));
  // Destroys the texture that was there, so a pointer to it from an earlier frame no longer holds.
  kept.texture.reset(SDL_CreateTextureFromSurface(renderer_, surface.get()));
  kept.area = area;
  SDL_SetTextureScaleMode(kept.texture.get(), SDL_ScaleModeLinear);
  if (!kept.texture) LogOnce(std::string("no room for a picture: ") + SDL_GetError());
}

void Pictures::Keep(Kept& kept, const Canvas& canvas) {
  Keep(kept, *canvas.surface, canvas.area, canvas.IsOpaque());
}

// Exchanges all three arguments for a copy in the size of the screen, if there is one. Until then
// they stay as they are and the caller draws from the large texture.
void Pictures::Resize(SDL_Texture*& texture, SDL_Rect& part, SDL_FRect& place) {
  const int w = int(std::lround(place.w)), h = int(std::lround(place.h));
  AllResized* all = ResizedFrom(texture);
  if (!all) SDL_SetTextureUserData(texture, all = new AllResized);
  // Asked for in frame 7, a size is still there in frame 8 and gone in frame 9.
  std::erase_if(*all, [&](const Resized& each) { return each.shown + 1 < frame_; });
  const auto found = std::ranges::find_if(*all, [&](const Resized& each) {
    return each.w == w && each.h == h && SDL_RectEquals(&each.part, &part);
  });
  // A new size is only noted. A picture that grows asks for another one each frame, and a texture
  // for each would be wasted.
  if (found == all->end()) return void(all->push_back({part, w, h, nullptr, frame_, frame_}));
  found->shown = frame_;
  // Noted in frame 100, it gets its texture in frame 110.
  if (!found->texture && frame_ - found->came >= frames_grown) {
    Uint32 format;
    SDL_QueryTexture(texture, &format, nullptr, nullptr, nullptr);
    found->texture.reset(SDL_CreateTexture(renderer_, format, SDL_TEXTUREACCESS_TARGET, w, h));
  }
  if (!found->texture) return;  // without one, the next lines would draw on the screen
  if (!std::exchange(found->is_current, true)) {
    // The painter may be drawing into a layer of its own, so its target is put back afterwards.
    SDL_Texture* const target = SDL_GetRenderTarget(renderer_);
    SDL_SetRenderTarget(renderer_, found->texture.get());
    // Colour and alpha left from the last drawing would otherwise be drawn into the copy, and
    // again when that is shown. Without blending, alpha is copied as it is.
    SDL_SetTextureColorMod(texture, 255, 255, 255);
    SDL_SetTextureAlphaMod(texture, 255);
    SDL_SetTextureBlendMode(texture, SDL_BLENDMODE_NONE);
    SDL_RenderCopy(renderer_, texture, &part, nullptr);
    SDL_SetRenderTarget(renderer_, target);
  }
  texture = found->texture.get();
  part = {0, 0, w, h};
  place = {std::round(place.x), std::round(place.y), float(w), float(h)};
}

// Null if nothing in it has moved in this frame. Use the result at once: the next picture that
// moves may shift the list, and `Begin` clears it.
const std::vector<SDL_Rect>* Pictures::MovedIn(SDL_Texture* texture) const {
  const auto found = std::ranges::find(moved_, texture, &decltype(moved_)::value_type::first);
  return found == moved_.end() ? nullptr : &found->second;
}

void Pictures::LogOnce(const std::string& line) {
  if (logged_.insert(line).second) platform_.Log(line);
}

void Pictures::Keep(Kept& kept, const std::string& path, const Image& image) {
  kept.is_coming = !image.surface && IsToCome(path, drawer_);  // its drawing has changed just now
  if (kept.is_coming) return;
  const bool was_over = std::exchange(kept.is_over, false);
  if (!image.surface) return LogOnce("no picture " + path + ": " + image.fault);
  // The first time that it lives, the still texture is set aside to fade out. After `is_over` it
  // was not being shown, so there is nothing to fade from.
  if (image.living && !kept.living && !was_over) {
    // This has to come before the other `Keep`, which would destroy the old texture.
    kept.before = std::move(kept.texture);
    kept.began = frame_;
  }
  Keep(kept, *image.surface, Rect::Around(image.size), image.is_opaque);
  kept.margin = image.margin;
  kept.living = image.living;
  kept.parts = std::exchange(kept.has_parts, false) ? "" : image.parts;  // or it has none after all
}

void Pictures::FindKey(const std::string& path, Size size) {
  // Files asked for with and without living time have entries of their own, so neither gets the
  // other's picture.
  key_ = platform_.LivingTime() > 0 ? 'f' : 'p';
  Add(key_, path);
  Add(key_, size.w);
  Add(key_, size.h);
}

Picture Pictures::FromFilm(const std::string& path, Size size, bool is_seen, double acted) {
  const Picture picture = FromFile(path, size, is_seen, acted, true);
  // `key_` is still the one that `FromFile` has written.
  kept_[key_].is_brief = true;
  return picture;
}

Picture Pictures::FromFile(const std::string& path, Size size, bool is_seen, double acted, bool is_finer) {
  FindKey(path, size);
  const auto make = [&](Kept& kept) {
    if (!kept.loaded.valid()) {
      if ((kept.is_coming = IsToCome(path, drawer_))) return void(++being_drawn_);
      const double scale = kept.is_finer ? drawn_pixels * scale_ : scale_;
      // Holds copies only, as it may run on another thread while this object goes on changing.
      const auto load = [path, size, scale, time = platform_.LivingTime(), acted] {
        return LoadImage(path, size, scale, time, std::max(0.0, acted));
      };
      // With a coarser texture to show meanwhile, even a small file can load in the background.
      // Without one, only large files do; small ones are there in the same frame.
      const bool is_seen_meanwhile = kept.is_finer && kept.texture;
      if (!is_seen_meanwhile && !IsLargeImage(path)) return Keep(kept, path, load());
      kept.loaded = std::async(std::launch::async, load);
    }
    // Once it is ready, `get` leaves the future empty, and only then can `Get` start another load.
    kept.is_coming = IsUnderWay(kept.loaded);
    if (kept.is_coming)
      ++being_loaded_;
    else
      Keep(kept, path, kept.loaded.get());
  };
  const Picture picture = Get(make, is_finer);
  // Pictures that are merely loaded ahead, and those that have to stand still, are not moved and
  // do not count as lived.
  if (!is_seen || std::ranges::count(standing_, picture.texture) > 0) return picture;
  Kept& kept = kept_[key_];
  kept.lived = frame_;
  if (std::exchange(kept.rests, false)) {
    // No scale equals 0, so `Get` makes it again in the next frame.
    kept.scale = 0;  // it stands until it is loaded anew
    kept.is_over = acted != when_done;
  }
  // Gives no texture, even if an old one is kept, until `Keep` has the new one.
  if (kept.is_over) return {.is_coming = true};
  if (!picture.living) return picture;
  if (auto moved = picture.living->Show(platform_.LivingTime(), acted, look_, picture.texture);
      !moved.empty()) {
    moved_.emplace_back(picture.texture, std::move(moved));
    // The copies made by `Resize` still show the old state; each is drawn anew when it is next
    // asked for.
    if (AllResized* all = ResizedFrom(picture.texture))
      for (Resized& resized : *all) resized.is_current = false;
  }
  return picture;
}

Picture Pictures::FromLight(const std::string& light, int turn, const std::string& on, Size size) {
  constexpr int faintest = 170;  // below that it is the shadow that a thing casts
  key_ = 's';
  Add(key_, light);
  Add(key_, on);
  for (const double number : {double(turn), size.w, size.h}) Add(key_, number);
  return Get([&](Kept& kept) {
    kept.is_coming = IsToCome(light, drawer_) || IsToCome(on, drawer_);
    if (kept.is_coming) return void(++being_drawn_);
    const Image shape = LoadImage(on, size, scale_), source = LoadImage(light, {}, scale_);
    // Leaves the entry without a texture.
    if (!shape.surface || !source.surface) return;
    // A copy with pixels of its own: it gives the shape and then takes the result.
    const Surface lit(SDL_ConvertSurfaceFormat(shape.surface.get(), SDL_PIXELFORMAT_ARGB8888, 0));
    const auto pixel = [](const Surface& of, int x, int y) {
      return (Uint32*)((Uint8*)of->pixels + y * of->pitch) + x;
    };
    // What is larger than the light gets it side by side.
    const int w = source.surface->w, h = source.surface->h, x_shift = turn * w / 3, y_shift = turn * h / 2;
    // Each turn starts elsewhere in the light. For one of 300 by 200, turn 1 shifts it by 100 and
    // 100, turn 2 by 200 and 200, which wraps to 0 downwards.
    for (int y = 0; y < lit->h; ++y)
      for (int x = 0; x < lit->w; ++x) {
        Uint32& there = *pixel(lit, x, y);
        const Uint32 ray = *pixel(source.surface, (x + x_shift) % w, (y + y_shift) % h);
        const int seen = std::max(0, int(there >> 24) - faintest);
        // Colour comes from the light, alpha from both. With a ray of 200, a solid pixel (255)
        // gives 200 * 85 / 85 = 200, one of 212 gives 200 * 42 / 85 = 98, and 170 or less gives 0.
        there = (ray & 0xffffff) | (ray >> 24) * Uint32(seen) / (255 - faintest) << 24;
      }
    Keep(kept, *lit, Rect::Around(shape.size), false);
    kept.margin = shape.margin;
  });
}

// One after the other, so that the game goes on meanwhile.
Picture Pictures::FromMoment(const std::string& picture, Size size) {
  key_ = 'm';
  Add(key_, picture);
  Add(key_, size.w);
  Add(key_, size.h);
  return Get([&](Kept& kept) {
    // At most one is begun in a frame; the others count as loading and try again in the next.
    if (!kept.sitting && last_sitting_ != frame_ && platform_.take_to) {
      last_sitting_ = frame_;
      try {
        kept.sitting = std::make_shared<Sitting>(platform_.take_to(picture), size, scale_, drawer_);
      } catch (const std::runtime_error& fault) {
        // `is_coming` is already cleared, so this is not tried again in each frame.
        return LogOnce("no picture " + picture + ": " + fault.what());
      }
    }
    // One step for each frame; null until the last one is done.
    Surface painted = kept.sitting ? kept.sitting->Paint() : nullptr;
    kept.is_coming = !painted;
    if (kept.is_coming) return void(++being_loaded_);
    Keep(kept, *painted, Rect::Around(size), false);
    kept.sitting.reset();
  });
}

Picture Pictures::FromText(const Properties& text) {
  key_ = 't';
  // The words themselves, not their id, so that a changed translation gets a new picture. What a
  // player types is never looked up.
  Add(key_, text.disprawtext || text.kind == Kind::entry ? text.text : strings_[text.text]);
  for (const std::string& param : text.param) Add(key_, param);
  Add(key_, text.res);
  Add(key_, text.look);
  for (const double number :
       {text.fontsize, text.maxwidth, double(text.align), double(text.valign), text.font.r, text.font.g,
        text.font.b, text.outline, text.edge.r, text.edge.g, text.edge.b, double(text.shadow), text.shade.r,
        text.shade.g, text.shade.b, text.shadow_at.x, text.shadow_at.y})
    Add(key_, number);
  return Get([&](Kept& kept) {
    const TextLayout layout = LayOutText(text, strings_);
    // An empty text has no texture, and isn't coming either.
    if (layout.size.w <= 0) return;
    // Letters, their outline and shadow reach a little beyond the layout.
    const double margin = text.fontsize / 4 + text.outline;
    // With size 40 and outline 2 the margin is 12, so the canvas is 24 wider and higher. Its
    // corner moves back by 12, and the letters stay where the layout has them.
    Canvas canvas({layout.corner.x - margin, layout.corner.y - margin, layout.size.w + 2 * margin,
                   layout.size.h + 2 * margin},
                  scale_);
    fonts_.Write(canvas, text, layout);
    Keep(kept, canvas);
  });
}

Picture Pictures::FromLook(const std::string& name, const std::string& title, Size size, bool lit) {
  const std::string& text = strings_[title];
  // A look that does not answer has the same key lit or not, and is painted once.
  lit = lit && LookAnswers(name);
  key_ = 'l';
  Add(key_, name);
  Add(key_, text);
  for (const double number : {size.w, size.h, double(lit)}) Add(key_, number);
  return Get([&](Kept& kept) {
    if (!LookExists(name)) LogOnce("no look " + name);
    // Players are never shown an id, only its own word: "gloves" for "inv_gloves".
    const size_t underscore = text == title ? title.find('_') : std::string::npos;
    // Without an underscore, a title that comes back unchanged is taken as its own text. Only the
    // first underscore counts.
    const bool missing = underscore != std::string::npos;
    if (missing) LogOnce("no text " + title);
    const Look look{name, missing ? title.substr(underscore + 1) : text, size, lit};
    Canvas canvas(LookArea(look), scale_);
    PaintLook(look, canvas, fonts_);
    Keep(kept, canvas);
  });
}

}  // namespace player
