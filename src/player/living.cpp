#include "player/living.h"

#include <SDL_image.h>

#include <algorithm>
#include <chrono>
#include <cstring>
#include <sstream>
#include <utility>

#include "platform/files.h"
#include "player/images.h"

namespace player {
namespace {

constexpr int whole = 1 << 16;         // a pixel, for what lies between two
constexpr int tile = 32, cell = 16;    // pixels: only tiles in which something has moved are painted anew
constexpr double times_a_second = 30;  // as clips and films

// Four pixels are painted in one step.
using Pixels = Uint32 __attribute__((vector_size(16)));
using Halves = Uint16 __attribute__((vector_size(16)));
constexpr Pixels none{};

// Mixes two colours, with so much of the second one: from 0 to 256.
Pixels Mix(Pixels a, Pixels b, Pixels part) {
  constexpr Uint32 two = 0xff00ff;  // red and blue; then the others
  const Halves more = Halves(part | part << 16), less = 256 - more;
  const Halves first = Halves(a & two) * less + Halves(b & two) * more + 128;
  const Halves second = Halves(a >> 8 & two) * less + Halves(b >> 8 & two) * more + 128;
  return Pixels(first >> 8) | (Pixels(second) & ~two);
}

Pixels Four(const Uint32* from) {
  Pixels pixels;
  std::memcpy(&pixels, from, sizeof pixels);
  return pixels;
}

Pixels Strength(Pixels ink) { return (ink >> 24) + (ink >> 31); }

Uint32 Strong(Uint32 colour) {  // as it is seen
  const Pixels one{colour | 0xff000000};
  return Mix(none, one, Strength(Pixels{colour}))[0];
}

Uint32 Plain(Uint32 strong) {  // as textures want it
  const Uint32 a = strong >> 24;
  if (a == 255 || a == 0) return strong;
  const auto byte = [&](int shift) { return std::min(255u, (strong >> shift & 255) * 255 / a) << shift; };
  return a << 24 | byte(16) | byte(8) | byte(0);
}

// Where an area lies for somebody else, with a pixel to spare.
template <class Map>
SDL_Rect Around(const SDL_Rect& area, Map map) {
  double left = 1e9, top = 1e9, right = -1e9, bottom = -1e9;
  for (const int x : {area.x, area.x + area.w})
    for (const int y : {area.y, area.y + area.h}) {
      const Point there = map({double(x), double(y)});
      left = std::min(left, there.x), right = std::max(right, there.x);
      top = std::min(top, there.y), bottom = std::max(bottom, there.y);
    }
  const int x = int(std::floor(left)) - 1, y = int(std::floor(top)) - 1;
  return {x, y, int(std::ceil(right)) + 1 - x, int(std::ceil(bottom)) + 1 - y};
}

Surface Unpacked(std::string_view data) {
  return Surface(data.empty() ? nullptr : IMG_Load_RW(SDL_RWFromConstMem(data.data(), int(data.size())), 1));
}

}  // namespace

std::shared_ptr<Living> Living::Load(const std::string& file) {
  const auto living = std::make_shared<Living>();
  living->data_ = TextOf(file);
  size_t at = living->data_.find("\n\n");
  if (at == living->data_.npos) return nullptr;
  std::istringstream lines(living->data_.substr(0, at));
  at += 2;
  const auto next = [&](std::istream& words) {
    size_t size = 0;
    words >> size;
    return std::string_view(living->data_)
        .substr(std::min(std::exchange(at, at + size), living->data_.size()), size);
  };
  living->still_ = next(lines);
  for (std::string line; std::getline(lines >> std::ws, line);) {
    std::istringstream words(line);
    Part part;
    for (Layer* layer : {&part.picture, &part.cover}) {
      words >> layer->box.x >> layer->box.y >> layer->box.w >> layer->box.h;
      layer->drawn = next(words);
    }
    words >> part.carrier >> part.around.x >> part.around.y >> part.phase;
    for (Movement each; words >> each.name >> each.numbers[0] >> each.numbers[1] >> each.numbers[2];)
      part.movements.push_back(each);
    living->parts_.push_back(std::move(part));
  }
  return living;
}

Surface Living::Still() {
  Surface still = Unpacked(still_);
  if (still) drawn_ = {double(still->w), double(still->h)};
  return still;
}

void Living::Fit(const SDL_Surface& still) {
  scale_ = {still.w / drawn_.w, still.h / drawn_.h};
  w_ = still.w;
  h_ = still.h;
  across_ = (w_ + tile - 1) / tile;
  down_ = (h_ + tile - 1) / tile;
  below_.resize(size_t(across_ * down_ * tile * tile));
  for (int y = 0; y < h_; ++y) {
    const Uint32* row = (const Uint32*)((const Uint8*)still.pixels + y * still.pitch);
    std::transform(row, row + w_, &below_[size_t(y * across_ * tile)], Strong);
    is_opaque_ &= std::all_of(row, row + w_, [](Uint32 colour) { return colour >> 24 == 255; });
  }
  for (Part& part : parts_)
    for (Layer* layer : {&part.picture, &part.cover}) Fit(*layer);
  data_ = {};
}

// On the pixels of the whole, with one more on each side where it ends softly.
void Living::Fit(Layer& layer) const {
  SDL_Rect& box = layer.box;
  const Surface drawn = Unpacked(layer.drawn);
  if (!drawn) return void(box = {});
  const int left = int(std::floor(box.x * scale_.w)) - 1, top = int(std::floor(box.y * scale_.h)) - 1;
  const int w = int(std::ceil((box.x + box.w) * scale_.w)) + 1 - left;
  const int h = int(std::ceil((box.y + box.h) * scale_.h)) + 1 - top;
  const Surface plain(SDL_ConvertSurfaceFormat(drawn.get(), SDL_PIXELFORMAT_ARGB8888, 0));
  const Surface fitted =
      Shrink(*plain, {left / scale_.w - box.x, top / scale_.h - box.y, w / scale_.w, h / scale_.h}, w, h);
  box = {left, top, w, h};
  layer.pixels.resize(size_t(w * h));
  layer.cells.resize(size_t((w / cell + 1) * (h / cell + 1)));
  for (int y = 0; y < h; ++y)
    for (int x = 0; x < w; ++x) {
      const Uint32 ink = Strong(((const Uint32*)((const Uint8*)fitted->pixels + y * fitted->pitch))[x]);
      layer.pixels[size_t(y * w + x)] = ink;
      if (ink) layer.cells[size_t(y / cell * (w / cell + 1) + x / cell)] = 1;
    }
}

void Living::FindTiles(Part& part) const {
  const auto& [box, drawn, pixels, cells] = part.picture;
  const Matrix& space = part.pose.space;
  std::ranges::fill(part.tiles, 0);
  if (part.pose.alp <= 0 || pixels.empty() || std::abs(space.a * space.d - space.b * space.c) < 1e-4) return;
  const SDL_Rect all{0, 0, w_, h_};
  SDL_Rect reach = Around(box, [&](Point corner) { return space.Map(corner); });
  if (!SDL_IntersectRect(&reach, &all, &reach)) return;
  for (int y = reach.y / tile; y * tile < reach.y + reach.h; ++y)
    for (int x = reach.x / tile; x * tile < reach.x + reach.w; ++x)
      part.tiles[size_t(y * across_ + x)] = part.picture.HasInk(
          Around({x * tile, y * tile, tile, tile}, [&](Point corner) { return space.Unmap(corner); }));
}

bool Living::Layer::HasInk(SDL_Rect where) const {
  if (!SDL_IntersectRect(&where, &box, &where)) return false;
  const int left = where.x - box.x, top = where.y - box.y;
  for (int y = top / cell; y * cell < top + where.h; ++y)
    for (int x = left / cell; x * cell < left + where.w; ++x)
      if (cells[size_t(y * (box.w / cell + 1) + x)]) return true;
  return false;
}

// Lays it over a tile.
void Living::Lay(const Part& part, int x, int y, Uint32* to, int pitch) const {
  const SDL_Rect &box = part.picture.box, &cover = part.cover.box;
  const auto drawn_at = [&](double right, double down) {
    const Point at = part.pose.space.Unmap({x + right, y + down});
    return Step{int(std::lround((at.x - box.x - 0.5) * whole)),
                int(std::lround((at.y - box.y - 0.5) * whole))};
  };
  const Step first = drawn_at(0.5, 0.5), next = drawn_at(1.5, 0.5), below = drawn_at(0.5, 1.5);
  const Step right{next.x - first.x, next.y - first.y}, down{below.x - first.x, below.y - first.y};
  const Pixels strength = none + Uint32(std::lround(part.pose.alp * 256));
  const int begin = std::clamp(cover.x - x, 0, tile), end = std::clamp(cover.x + cover.w - x, begin, tile);
  alignas(Pixels) Uint32 inks[tile];
  for (int row = 0; row < tile; ++row, to += pitch) {
    part.picture.Read({first.x + row * down.x, first.y + row * down.y}, right, inks);
    const int cover_row = y + row - cover.y;
    if (begin < end && cover_row >= 0 && cover_row < cover.h)
      for (int i = begin; i < end; ++i) {
        const Uint32 hidden = part.cover.pixels[size_t(cover_row * cover.w + x + i - cover.x)] >> 24;
        if (hidden) inks[i] = Mix(Pixels{inks[i]}, none, none + hidden + (hidden >> 7))[0];
      }
    for (int i = 0; i < tile; i += 4) {
      const Pixels ink = Mix(none, Four(inks + i), strength);
      const Pixels shown = ink + Mix(Four(to + i), none, Strength(ink));
      std::memcpy(to + i, &shown, sizeof shown);
    }
  }
}

// Its pixels along a line. Between them it takes a part of each, so that what moves slowly doesn't jump.
void Living::Layer::Read(Step at, Step step, Uint32* inks) const {
  const auto part_of = [](int number) { return none + Uint32(number >> 8 & 255); };
  if (step.x == whole && step.y == 0) {  // it is neither turned nor as large as otherwise
    const int x = at.x >> 16, y = at.y >> 16;
    const int begin = std::clamp(-x, 0, tile + 1), end = std::clamp(box.w - x, begin, tile + 1);
    const bool is_between = (at.x | at.y) & (whole - 1);
    Uint32 copies[2][tile + 1];
    const Uint32* rows[2];
    for (int i = 0; i <= is_between; ++i) {
      const bool is_there = y + i >= 0 && y + i < box.h && begin < end;
      const Uint32* const first = is_there ? &pixels[size_t((y + i) * box.w + x + begin)] : nullptr;
      rows[i] = first;
      if (is_there && end - begin == tile + 1) continue;  // else there is nothing beside it
      std::ranges::fill(copies[i], 0);
      if (is_there) std::copy_n(first, end - begin, copies[i] + begin);
      rows[i] = copies[i];
    }
    const Pixels right = part_of(at.x), down = part_of(at.y);
    for (int i = 0; i < tile; i += 4) {
      Pixels ink = Four(rows[0] + i);
      if (is_between)
        ink = Mix(Mix(ink, Four(rows[0] + i + 1), right),
                  Mix(Four(rows[1] + i), Four(rows[1] + i + 1), right), down);
      std::memcpy(inks + i, &ink, sizeof ink);
    }
    return;
  }
  for (int i = 0; i < tile; ++i, at.x += step.x, at.y += step.y) {
    const int x = at.x >> 16, y = at.y >> 16;
    inks[i] = 0;
    if (x < 0 || y < 0 || x + 1 >= box.w || y + 1 >= box.h) continue;
    const Uint32* const near = &pixels[size_t(y * box.w + x)];
    const Pixels rows = Mix(Pixels{near[0], near[box.w]}, Pixels{near[1], near[box.w + 1]}, part_of(at.x));
    inks[i] = Mix(rows, Pixels{rows[1]}, part_of(at.y))[0];
  }
}

bool Living::Show(double seconds, SDL_Texture* texture) {
  seconds = std::floor(seconds * times_a_second) / times_a_second;
  const auto paint = [this, seconds](std::launch when) {
    return std::async(when, [this, seconds] { return Paint(seconds); });
  };
  const bool is_first = painted_ < 0;
  if (is_first)
    next_ = paint(std::launch::deferred);
  else if (next_.valid() && next_.wait_for(std::chrono::seconds(0)) != std::future_status::ready)
    return false;
  const std::vector<Piece> changed = next_.valid() ? next_.get() : std::vector<Piece>();
  for (const auto& [place, from] : changed) {
    const SDL_Rect seen{place.x, place.y, std::min(place.w, w_ - place.x), std::min(place.h, h_ - place.y)};
    SDL_UpdateTexture(texture, &seen, &fresh_[from], place.w * int(sizeof(Uint32)));
  }
  if (std::exchange(painted_, seconds) != seconds && !is_first) next_ = paint(std::launch::async);
  return !changed.empty();
}

std::vector<Living::Piece> Living::Paint(double seconds) {
  std::vector<Uint8> changed(size_t(across_ * down_));
  const auto change = [&](const Part& part) {
    for (size_t i = 0; i < part.tiles.size(); ++i) changed[i] |= part.tiles[i];
  };
  for (Part& part : parts_) {
    Pose pose = PoseAt(seconds, part.movements, part.around, part.phase);
    pose.space.x *= scale_.w;
    pose.space.y *= scale_.h;
    if (part.carrier >= 0) {
      const Pose& carrier = parts_[size_t(part.carrier)].pose;
      pose = {carrier.space * pose.space, carrier.alp * pose.alp};
    }
    if (pose == part.pose) continue;
    part.pose = pose;
    change(part);
    part.tiles.resize(changed.size());
    FindTiles(part);
    change(part);
  }
  std::vector<Piece> pieces;
  size_t size = 0;
  for (int y = 0; y < down_; ++y)
    for (int x = 0; x < across_; ++x) {
      const int first = x;
      while (x < across_ && changed[size_t(y * across_ + x)]) ++x;
      if (x == first) continue;
      pieces.push_back({{first * tile, y * tile, (x - first) * tile, tile}, size});
      size += size_t((x - first) * tile * tile);
    }
  if (fresh_.size() < size) fresh_.resize(size);
  for (const Piece& piece : pieces) Paint(piece);
  return pieces;
}

void Living::Paint(const Piece& piece) {
  const auto& [place, from] = piece;
  const auto begin = fresh_.begin() + long(from), end = begin + place.w * tile;
  for (int row = 0; row < tile; ++row)
    std::copy_n(&below_[size_t((place.y + row) * across_ * tile + place.x)], place.w, begin + row * place.w);
  for (int x = 0; x < place.w; x += tile)
    for (const Part& part : parts_)
      if (!part.tiles.empty() && part.tiles[size_t(place.y / tile * across_ + (place.x + x) / tile)])
        Lay(part, place.x + x, place.y, &begin[x], place.w);
  if (!is_opaque_) std::transform(begin, end, begin, Plain);
}

}  // namespace player
