/*
 * Paints the moving parts of a picture over its still rest, and repaints only tiles that change.
 * Load comes first, then Still, which sets the drawn size, then Fit, which scales the rest into
 * below_, then Show again and again. Show collects what the painter's thread has finished, lets
 * LookAhead unpack pictures in another thread, has FindChanges move the parts and list tiles, and
 * has Paint lay the parts over below_ into fresh_. While the painter runs, poses, tiles, pieces_
 * and fresh_ belong to it. From unpacking until Plain, colours are multiplied by their alpha.
 */
#include "player/living.h"

#include <SDL_image.h>
#include <malloc.h>

#include <algorithm>
#include <cstring>
#include <sstream>
#include <utility>

#include "platform/files.h"
#include "player/images.h"

namespace player {
namespace {

constexpr int whole = 1 << 16;         // a pixel, for what lies between two
constexpr int tile = 32, high = 16;    // pixels: only tiles in which something has changed are painted anew
constexpr double times_a_second = 30;  // as clips and films

// Four pixels are painted in one step.
using Pixels = Uint32 __attribute__((vector_size(16)));
using Halves = Uint16 __attribute__((vector_size(16)));
using Bytes = Uint8 __attribute__((vector_size(16)));
// Clear, and also a way to spread one number: `none + number` adds it in each of the four.
constexpr Pixels none{};

// Mixes two colours, with so much of the second one: from 0 to 256.
Pixels Mix(Pixels a, Pixels b, Pixels part) {
  constexpr Uint32 two = 0xff00ff;  // red and blue; then the others
  // Both halves of a pixel get the same factor. 255 * 256 + 128 = 65408 still fits into 16 bits,
  // so no colour runs into its neighbour; a part above 256 would break that. Half of 200 over 0 is
  // (200 * 128 + 128) >> 8 = 100.
  const Halves more = Halves(part | part << 16), less = 256 - more;
  const Halves first = Halves(a & two) * less + Halves(b & two) * more + 128;
  const Halves second = Halves(a >> 8 & two) * less + Halves(b >> 8 & two) * more + 128;
  // The second pair is already in the upper byte of each half, where it came from, so only the
  // first is moved down.
  return Pixels(first >> 8) | (Pixels(second) & ~two);
}

Pixels Four(const Uint32* from) {
  Pixels pixels;
  std::memcpy(&pixels, from, sizeof pixels);
  return pixels;
}

// Alpha as a part for Mix: 255 has to become 256, or something opaque would let a little of what
// is below through. 127 stays 127, and 128 becomes 129.
Pixels Strength(Pixels ink) { return (ink >> 24) + (ink >> 31); }

// Colours as they are seen.
void Strengthen(Uint32* pixels, int count) {
  Pixels four{};
  for (int i = 0, now; i < count; i += now) {
    // The last step may have fewer than four pixels; the rest of `four` is then left over from
    // before and isn't copied back.
    now = std::min(4, count - i);
    std::memcpy(&four, pixels + i, size_t(now) * sizeof *pixels);
    // Alpha is set to 255 before it is multiplied, so it comes out as it was: 128 gives (255 * 129
    // + 128) >> 8 = 128. No colour ends larger than its alpha, which the sum in Lay relies on.
    four = Mix(none, four | 0xff000000, Strength(four));
    std::memcpy(pixels + i, &four, size_t(now) * sizeof *pixels);
  }
}

// The largest difference between their colours.
Bytes Difference(Pixels a, Pixels b) {
  const Bytes first = Bytes(a), second = Bytes(b);
  // The bytes have no sign, so the smaller one must be taken from the larger: 3 - 5 would be 254.
  return first > second ? first - second : second - first;
}

int Largest(Bytes of) {
  int largest = 0;
  for (int i = 0; i < 16; ++i) largest = std::max(largest, int(of[i]));
  return largest;
}

Uint32 Plain(Uint32 strong) {  // as textures want it
  const Uint32 a = strong >> 24;
  if (a == 255 || a == 0) return strong;
  // Divides by alpha again: 100 at alpha 128 gives 100 * 255 / 128 = 199. The limit keeps a colour
  // from running into the next byte.
  const auto byte = [&](int shift) { return std::min(255u, (strong >> shift & 255) * 255 / a) << shift; };
  return a << 24 | byte(16) | byte(8) | byte(0);
}

// Where an area lies for somebody else, with a pixel to spare.
template <class Map>
SDL_Rect Around(const SDL_Rect& area, Map map) {
  // Inside out at first, so that the first corner sets all four sides. Once turned, any corner can
  // be the outermost.
  double left = 1e9, top = 1e9, right = -1e9, bottom = -1e9;
  for (const int x : {area.x, area.x + area.w})
    for (const int y : {area.y, area.y + area.h}) {
      const Point there = map({double(x), double(y)});
      left = std::min(left, there.x), right = std::max(right, there.x);
      top = std::min(top, there.y), bottom = std::max(bottom, there.y);
    }
  // From 3.2 to 7.5 this gives x = 2 and a width of 8 + 1 - 2 = 7.
  const int x = int(std::floor(left)) - 1, y = int(std::floor(top)) - 1;
  return {x, y, int(std::ceil(right)) + 1 - x, int(std::ceil(bottom)) + 1 - y};
}

// A place or a way in a picture, in parts of `whole`. With 16 bits for the fraction, an int
// reaches about 32767 pixels to either side.
struct Step {
  int x, y;
};

// Its pixels along a line. Between them it takes a part of each, so that what moves slowly doesn't jump.
// False: nothing is there.
bool Read(const Mosaic<Uint32>& picture, Step at, Step step, Uint32* inks) {
  // The upper eight bits of the fraction, as Mix wants them: 1.5 pixels are 0x18000, which gives
  // 128.
  const auto part_of = [](Pixels number) { return number >> 8 & 255; };
  if (step.x == whole && step.y == 0) {  // it is neither turned nor as large as otherwise
    const int x = at.x >> 16, y = at.y >> 16;
    const bool is_between = (at.x | at.y) & (whole - 1);
    static constexpr Mosaic<Uint32>::Room nothing{};
    Mosaic<Uint32>::Room rooms[2];
    const Uint32* first = picture.Line(x, y, rooms[0]);
    const Uint32* second = is_between ? picture.Line(x, y + 1, rooms[1]) : nullptr;
    if (!first && !second) return false;
    // The line is there, or it would have returned above; memcpy gives back `inks`, which counts
    // as true.
    if (!is_between) return std::memcpy(inks, first, tile * sizeof *inks);
    // Beyond the upper or lower edge one line is missing. It counts as clear, so that the edge
    // fades into nothing.
    if (!first) first = nothing.pixels;
    if (!second) second = nothing.pixels;
    const Pixels right = part_of(none + Uint32(at.x)), down = part_of(none + Uint32(at.y));
    // The last step also reads the pixel after its four, so tile + 1 pixels of each line are used.
    for (int i = 0; i < tile; i += 4) {
      const Pixels ink = Mix(Mix(Four(first + i), Four(second + i), down),
                             Mix(Four(first + i + 1), Four(second + i + 1), down), right);
      std::memcpy(inks + i, &ink, sizeof ink);
    }
    return true;
  }
  constexpr int pitch = Mosaic<Uint32>::pitch;
  static constexpr Uint32 beside[pitch + 2]{};
  // One less than the size, since each pixel is mixed with its neighbours to the right and below.
  // An empty picture gives 0, and then every place is beside it.
  const unsigned wide = unsigned(std::max(0, picture.W() - 1)), deep = unsigned(std::max(0, picture.H() - 1));
  Pixels is_there{};
  for (int i = 0; i < tile; i += 4) {
    const Uint32* near[4];
    Pixels x{}, y{};
    for (int one = 0; one < 4; ++one, at.x += step.x, at.y += step.y) {
      // Without a sign, a place left of the picture or above it becomes huge, so one comparison
      // covers both sides. `beside` is long enough for the farthest neighbour, at pitch + 1.
      const unsigned left = unsigned(at.x >> 16), top = unsigned(at.y >> 16);
      near[one] = left < wide && top < deep ? picture.At(left, top) : beside;
      x[one] = Uint32(at.x), y[one] = Uint32(at.y);
    }
    const auto all = [&](int next) {
      return Pixels{near[0][next], near[1][next], near[2][next], near[3][next]};
    };
    const Pixels ink =
        Mix(Mix(all(0), all(1), part_of(x)), Mix(all(pitch), all(pitch + 1), part_of(x)), part_of(y));
    std::memcpy(inks + i, &ink, sizeof ink);
    is_there |= ink;
  }
  return (is_there[0] | is_there[1] | is_there[2] | is_there[3]) != 0;
}

// Whether anything of a rectangle moves by so many pixels.
bool IsFar(const Matrix& from, const Matrix& to, const SDL_Rect& box, double step) {
  // The corners are enough: the way between two such maps is longest at a corner of the rectangle.
  for (const int x : {box.x, box.x + box.w})
    for (const int y : {box.y, box.y + box.h}) {
      const Point a = from.Map({double(x), double(y)}), b = to.Map({double(x), double(y)});
      if (std::hypot(a.x - b.x, a.y - b.y) >= step) return true;
    }
  return false;
}

// Holds a pointer into the surface, which must therefore outlive it. The pitch is in bytes, so the
// row is found before the cast.
auto PixelsOf(const SDL_Surface& fitted) {
  return [pixels = (const Uint8*)fitted.pixels, pitch = fitted.pitch](int x, int y) {
    return ((const Uint32*)(pixels + y * pitch))[x];
  };
}

// SDL reads the bytes where they lie, and the 1 has SDL_image close the reader. Without data, or
// with data that can't be read, the surface is empty.
Surface Unpacked(std::string_view data) {
  return Surface(data.empty() ? nullptr : IMG_Load_RW(SDL_RWFromConstMem(data.data(), int(data.size())), 1));
}

}  // namespace

std::shared_ptr<Living> Living::Load(const std::string& file) {
  const auto living = std::make_shared<Living>();
  living->data_ = TextOf(file);
  // A head of text ends at the first empty line. After it the pictures lie without gaps, in the
  // order in which the head gives their sizes. They are kept as views into data_, which must not
  // change from here on.
  size_t at = living->data_.find("\n\n");
  if (at == living->data_.npos) return nullptr;
  std::istringstream lines(living->data_.substr(0, at));
  at += 2;
  // With `at` at 500, sizes of 300 and 200 give the bytes from 500 and from 800. If the file is
  // too short, the start is held at its end, where substr gives an empty view instead of throwing.
  const auto next = [&](std::istream& words) {
    size_t size = 0;
    words >> size;
    return std::string_view(living->data_)
        .substr(std::min(std::exchange(at, at + size), living->data_.size()), size);
  };
  const auto read = [&](std::istream& words, Layer& layer) {
    words >> layer.place.x >> layer.place.y >> layer.place.w >> layer.place.h;
    layer.drawn = next(words);
  };
  living->still_ = next(lines);
  size_t covers = 0;
  lines >> covers;
  living->covers_.resize(covers);
  for (Cover& cover : living->covers_) read(lines, cover.layer), lines >> cover.carrier;
  // Parts are read line by line, unlike covers, because only the end of the line tells that there
  // are no more movements.
  for (std::string line; std::getline(lines >> std::ws, line);) {
    std::istringstream words(line);
    Part part;
    read(words, part.picture);
    words >> part.covers[0] >> part.covers[1] >> part.carrier >> part.around.x >> part.around.y >> part.phase;
    // A count, a name, and so many numbers, such as `1 depth 12`.
    for (size_t count; words >> count;) {
      Movement& each = part.movements.emplace_back(Movement{.numbers = std::vector<double>(count)});
      words >> each.name;
      for (double& number : each.numbers) words >> number;
    }
    living->parts_.push_back(std::move(part));
  }
  return living;
}

// Has to succeed before Fit and Camera, which divide by drawn_.
Surface Living::Still() {
  Surface still = Unpacked(still_);
  if (still) drawn_ = {double(still->w), double(still->h)};
  return still;
}

void Living::Fit(const SDL_Surface& still, double seconds, double acted) {
  scale_ = {still.w / drawn_.w, still.h / drawn_.h};
  w_ = still.w;
  h_ = still.h;
  // Rounded up: a width of 1000 takes 32 tiles, so below_ has 1024 pixels in a row. Those past the
  // edge stay 0, and tiles there can be painted whole.
  across_ = (w_ + tile - 1) / tile;
  down_ = (h_ + high - 1) / high;
  below_.resize(size_t(across_ * down_ * tile * high));
  for (int y = 0; y < h_; ++y) {
    const Uint32* row = (const Uint32*)((const Uint8*)still.pixels + y * still.pitch);
    is_opaque_ &= std::all_of(row, row + w_, [](Uint32 colour) { return colour >> 24 == 255; });
    Uint32* const below = &below_[size_t(y * across_ * tile)];
    std::copy_n(row, w_, below);
    // Rows before the first that isn't opaque are right as they are: Strengthen wouldn't change
    // them.
    if (!is_opaque_) Strengthen(below, w_);
  }
  for (Cover& cover : covers_)
    if (const auto [picture, box, space] = Fit(cover.layer, false); picture) {
      cover.box = box;
      // Only alpha is kept, since a cover isn't painted: it takes away from the parts behind it.
      cover.hidden = Mosaic<Uint8>(picture->w, picture->h,
                                   [at = PixelsOf(*picture)](int x, int y) { return Uint8(at(x, y) >> 24); });
    }
  // Not before scale_, below_ and the tile counts are set, because LookOf reads them in the other
  // thread. The wait is there so that its memory has been given back before the trim.
  LookAhead(seconds, acted);
  if (unpacker_.valid()) unpacker_.wait();
  malloc_trim(0);  // what that needed is several times as large as what is kept
}

// On the pixels of the whole, with one more on each side where it ends softly; or on its own, if that is
// wanted and they are larger.
Living::Fitted Living::Fit(const Layer& layer, bool can_be_larger) const {
  const Surface drawn = Unpacked(layer.drawn);
  if (!drawn) return {};
  // Here `high` is the height of the layer, not of a tile.
  const auto& [x, y, wide, high] = layer.place;
  const Size own{wide / drawn->w, high / drawn->h};  // each of its pixels
  // own.w * scale_.w is how many shown pixels one of its own covers. If that is clearly more than
  // one, it keeps its own size and is enlarged while it is laid, which takes less memory.
  const bool is_larger = can_be_larger && own.w * scale_.w > 1.05;
  const int more = is_larger ? int(std::ceil(own.w * scale_.w)) : 1;
  const int left = int(std::floor(x * scale_.w)) - more, top = int(std::floor(y * scale_.h)) - more;
  const int w = int(std::ceil((x + wide) * scale_.w)) + more - left;
  const int h = int(std::ceil((y + high) * scale_.h)) + more - top;
  const SDL_Rect box{left, top, w, h};
  if (is_larger) {
    Matrix space{.a = own.w * scale_.w, .d = own.h * scale_.h};
    // Its first own pixel is the clear margin, so it starts one enlarged pixel earlier: at x =
    // 100, with a scale of 0.5 and space.a = 2, that is 50 - 2 = 48.
    space.x = x * scale_.w - space.a, space.y = y * scale_.h - space.d;
    return {Shrink(*drawn, {-1, -1, drawn->w + 2.0, drawn->h + 2.0}, drawn->w + 2, drawn->h + 2), box, space};
  }
  // The box in its own pixels. With x = 10, a scale of 0.5 and own.w = 1, left is 4, and the part
  // begins at 4 / 0.5 - 10 = -2, outside the picture, which gives the clear margin.
  const Rect part{(left / scale_.w - x) / own.w, (top / scale_.h - y) / own.h, w / scale_.w / own.w,
                  h / scale_.h / own.h};
  return {Shrink(*drawn, part, w, h), box, {.x = double(left), .y = double(top)}};
}

std::unique_ptr<Living::Look> Living::LookOf(const Layer& layer) const {
  const auto [picture, box, space] = Fit(layer, true);
  auto look = std::make_unique<Look>(Look{.box = box, .space = space});
  // Still a look, so that LookAhead doesn't ask for it again. Its step stays 0, so IsFar always
  // holds and a group without a picture passes each new pose on to what it carries.
  if (!picture) return look;
  for (int y = 0; y < picture->h; ++y)
    Strengthen((Uint32*)((Uint8*)picture->pixels + y * picture->pitch), picture->w);
  look->inks = Mosaic<Uint32>(picture->w, picture->h, PixelsOf(*picture));

  // A glow that is hardly seen, or a cloud without edges, needn't be painted as often as others.
  constexpr int side = Mosaic<Uint32>::side, across = side / 4;
  const bool is_larger = space.a != 1;
  Bytes steepest{};
  for (int row = 0; row * side < picture->h; ++row)
    for (int column = 0; column * side < picture->w; ++column) {
      // One entry for each square, row by row, even if the square is empty: LightIn counts on that
      // order.
      Uint8& light = look->light.emplace_back();
      if (look->inks.IsEmpty(column, row)) continue;
      Bytes strongest{};
      for (int i = 0; i < side * across; ++i) {
        const int right = i % across * 4, down = i / across;
        const int x = box.x + column * side + right, y = box.y + row * side + down;
        const Uint32* const at =
            look->inks.At(column * side, row * side) + down * Mosaic<Uint32>::pitch + right;
        const Pixels inks = Four(at);
        // Four pixels are read at once, so all of them must lie on the tiles; elsewhere the part
        // is compared with nothing.
        const bool is_within = x >= 0 && y >= 0 && x + 4 <= across_ * tile && y < down_ * high;
        const Pixels below = is_within ? Four(&below_[size_t(y * across_ * tile + x)]) : none;
        // Laying gives ink + below - below * strength, so this is by how much a colour changes.
        // Ink of 100 at alpha 128 over 60 takes away 30 and changes it by 70, to 130.
        const Bytes change = Difference(inks, Mix(none, below, Strength(inks)));
        const Bytes right_edge = Difference(inks, Four(at + 1));
        const Bytes lower_edge = Difference(inks, Four(at + Mosaic<Uint32>::pitch));
        strongest = change > strongest ? change : strongest;
        steepest = right_edge > steepest ? right_edge : steepest;
        steepest = lower_edge > steepest ? lower_edge : steepest;
      }
      // At least 1, since 0 means that nothing is there. Enlarged pictures don't lie pixel on
      // pixel with what is below, so they count as the strongest.
      light = Uint8(is_larger ? 255 : std::max(1, Largest(strongest)));
    }
  // The way after which a colour changes by about 1.5: with a steepest difference of 3 that is
  // half a pixel. Hard edges end at 0.25, flat clouds at 1.
  look->step = std::clamp(1.5 / (Largest(steepest) + 0.01), 0.25, 1.0);
  return look;
}

bool Living::LookAhead(double seconds, double acted) {
  constexpr double ahead = 0.3, kept = 1;  // seconds; a flame's pictures come again and again
  // The unpacker has ended, so what is coming can be taken over; get() also passes on an exception
  // and makes room for the next run.
  if (unpacker_.valid() && !IsUnderWay(unpacker_)) {
    unpacker_.get();
    for (Part& part : parts_)
      if (part.coming) part.look = std::move(part.coming);
  }
  std::vector<Part*> missing;
  bool are_there = true;
  for (const double soon : {0.0, ahead}) {
    std::vector<bool> are_seen;
    for (Part& part : parts_) {
      // Looks up the carrier in the same pass, so a carrier must come before what it carries.
      // FindChanges needs that order too.
      const bool is_carried = part.carrier < 0 || are_seen[size_t(part.carrier)];
      are_seen.push_back(is_carried &&
                         PoseAt(seconds + soon, acted + soon, part.movements, {}, part.phase).alp > 0);
      if (!are_seen.back()) continue;
      part.expected = seconds + soon;
      if (part.look) continue;
      missing.push_back(&part);
      // Only what is missing now counts; what is missing 0.3 seconds ahead is merely asked for.
      are_there &= soon > 0;
    }
  }
  for (Part& part : parts_)
    if (part.pose.alp == 0 && part.expected + kept < seconds) part.look = {};
  // One unpacker at a time; what is missing meanwhile is found again by a later call. It holds
  // pointers to parts, so parts_ must not grow. A part can be listed for both moments, hence the
  // look at `coming`.
  if (!missing.empty() && !unpacker_.valid())
    unpacker_ = std::async(std::launch::async, [this, missing] {
      for (Part* part : missing)
        if (!part->coming) part->coming = LookOf(part->picture);
    });
  return are_there;
}

// Nearly the largest change that it makes in a piece of its picture; 0: nothing of it is there.
int Living::LightIn(const Look& look, SDL_Rect where) {
  // The place is given as if the part hadn't moved; it is cut to the box and then brought to the
  // picture's own pixels to find its squares.
  constexpr int side = Mosaic<Uint32>::side;
  if (!SDL_IntersectRect(&where, &look.box, &where)) return 0;
  const auto [left, top] = look.space.Unmap({double(where.x), double(where.y)});
  const auto [right, bottom] = look.space.Unmap({double(where.x + where.w), double(where.y + where.h)});
  const int across = (look.inks.W() + side - 1) / side, last = (look.inks.H() - 1) / side;
  int light = 0;
  for (int y = std::max(0, int(top) / side); y * side < bottom && y <= last; ++y)
    for (int x = std::max(0, int(left) / side); x * side < right && x < across; ++x)
      light = std::max(light, int(look.light[size_t(y * across + x)]));
  return light;
}

void Living::FindTiles(Part& part) const {
  const Matrix& space = part.pose.space;
  part.reach = {};
  part.tiles.clear();
  // A pose that squeezes everything to almost nothing can't be undone by Unmap. The part then has
  // no tiles and isn't painted.
  if (part.look->light.empty() || std::abs(space.a * space.d - space.b * space.c) < 1e-4) return;
  const SDL_Rect all{0, 0, w_, h_};
  SDL_Rect reach = Around(part.look->box, [&](Point corner) { return space.Map(corner); });
  if (!SDL_IntersectRect(&reach, &all, &reach)) return;
  // A reach from 40 to 99 begins in tile 1 and ends in tile 99 / 32 = 3, so it is 3 tiles wide.
  const int left = reach.x / tile, top = reach.y / high;
  part.reach = {left, top, (reach.x + reach.w - 1) / tile + 1 - left,
                (reach.y + reach.h - 1) / high + 1 - top};
  for (int y = top; y < top + part.reach.h; ++y)
    for (int x = left; x < left + part.reach.w; ++x) {
      const SDL_Rect there =
          Around({x * tile, y * high, tile, high}, [&](Point corner) { return space.Unmap(corner); });
      part.tiles.push_back({Uint8(LightIn(*part.look, there))});
    }
}

const Uint8* Living::HiddenBy(const Cover& cover, int x, int y, Mosaic<Uint8>::Room& room) const {
  if (cover.carrier < 0) return cover.hidden.Line(x - cover.box.x, y - cover.box.y, room);
  // Goes back through the carrier's pose and mixes the four nearest values; 0.5 leads from the
  // middle of a pixel to its number. The last column and row are left out, as they have no
  // neighbours to mix with.
  const int wide = cover.hidden.W() - 1, deep = cover.hidden.H() - 1;
  const Matrix& space = parts_[size_t(cover.carrier)].pose.space;
  const Point first = space.Unmap({x + 0.5, y + 0.5}), next = space.Unmap({x + 1.5, y + 0.5});
  for (int i = 0; i < tile; ++i) {
    const double right = first.x + i * (next.x - first.x) - 0.5 - cover.box.x;
    const double down = first.y + i * (next.y - first.y) - 0.5 - cover.box.y;
    room.pixels[i] = 0;
    if (right < 0 || down < 0 || right >= wide || down >= deep) continue;
    const Uint8* const near = cover.hidden.At(unsigned(right), unsigned(down));
    const double part = right - int(right), lower = down - int(down);
    const double above = near[0] + (near[1] - near[0]) * part;
    const Uint8* const below = near + Mosaic<Uint8>::pitch;
    room.pixels[i] = Uint8(above + (below[0] + (below[1] - below[0]) * part - above) * lower);
  }
  return room.pixels;
}

// Lays it over a tile.
void Living::Lay(const Part& part, int x, int y, Uint32* to, int pitch) const {
  // From a pixel shown back to one of the picture: first the pose is undone, then the look's own
  // space. Both maps are even, so three points give the steps for the whole tile.
  const auto drawn_at = [&](double right, double down) {
    const Point at = part.look->space.Unmap(part.pose.space.Unmap({x + right, y + down}));
    return Step{int(std::lround((at.x - 0.5) * whole)), int(std::lround((at.y - 0.5) * whole))};
  };
  const Step first = drawn_at(0.5, 0.5), next = drawn_at(1.5, 0.5), below = drawn_at(0.5, 1.5);
  const Step right{next.x - first.x, next.y - first.y}, down{below.x - first.x, below.y - first.y};
  const Pixels strength = none + Uint32(std::lround(part.pose.alp * 256));
  alignas(Pixels) Uint32 inks[tile];
  Mosaic<Uint8>::Room room;
  for (int row = 0; row < high; ++row, to += pitch) {
    if (!Read(part.look->inks, {first.x + row * down.x, first.y + row * down.y}, right, inks)) continue;
    // Each cover takes its share of what the one before has left. by + (by >> 7) turns 255 into
    // 256, so that a full cover hides everything.
    for (const int cover : part.covers) {
      const Uint8* const hidden = cover < 0 ? nullptr : HiddenBy(covers_[size_t(cover)], x, y + row, room);
      for (int i = 0; hidden && i < tile; i += 4) {
        const Pixels by{hidden[i], hidden[i + 1], hidden[i + 2], hidden[i + 3]};
        const Pixels ink = Mix(Four(inks + i), none, by + (by >> 7));
        std::memcpy(inks + i, &ink, sizeof ink);
      }
    }
    for (int i = 0; i < tile; i += 4) {
      const Pixels ink = Mix(none, Four(inks + i), strength);
      // No colour is larger than its alpha, so the sum stays in its byte: alpha 128 over 255 gives
      // 128 + 127 = 255.
      const Pixels shown = ink + Mix(Four(to + i), none, Strength(ink));
      std::memcpy(to + i, &shown, sizeof shown);
    }
  }
}

std::vector<SDL_Rect> Living::Show(double seconds, double acted, double look, SDL_Texture* texture) {
  // Rounded down to a thirtieth, so that calls within the same one ask for nothing new: 1.05
  // becomes 31 / 30.
  seconds = std::floor(seconds * times_a_second) / times_a_second;
  std::vector<SDL_Rect> changed;
  const auto show = [&] {
    for (const auto& [place, from] : pieces_) {
      // Tiles can reach past the picture, but the texture ends with it. The rows in fresh_ keep
      // the full width, as the pitch says.
      changed.push_back({place.x, place.y, std::min(place.w, w_ - place.x), std::min(place.h, h_ - place.y)});
      SDL_UpdateTexture(texture, &changed.back(), &fresh_[from], place.w * int(sizeof(Uint32)));
    }
    pieces_.clear();
  };
  const bool is_first = painted_ < 0 || acted < acted_;  // a clip that plays again doesn't begin with its end
  // Nothing that the painter uses may be touched before it has ended. At the start of a clip,
  // get() below waits for it instead.
  if (IsUnderWay(painter_) && !is_first) return {};
  if (painter_.valid()) {
    painter_.get();
    show();
  }
  if (painted_ == seconds && !is_first) return changed;
  // painted_ isn't set yet, so the next call tries again. False means that something is missing,
  // so there is an unpacker to wait for; if it was busy with other parts, the loop asks once more.
  while (!LookAhead(seconds, acted)) {
    if (!is_first) return changed;  // it stands for a moment, and the game goes on
    unpacker_.wait();
  }
  painted_ = seconds;
  acted_ = acted;
  constexpr size_t few = 400 * tile * high;  // no other processor is asked for so little
  // Larger changes are painted in the other thread and reach the texture in a later call, smaller
  // ones in this call.
  if (FindChanges(seconds, acted, look) > few && !is_first) {
    painter_ = std::async(std::launch::async, [this] { PaintAll(); });
  } else {
    PaintAll();
    show();
    if (is_first) fresh_ = {};  // never again so much at once
  }
  return changed;
}

// Reads only what stays the same after Load and Still, so it may be called while the painter
// works. A shift of 96 in a drawing 1920 wide becomes 0.05.
Matrix Living::Camera(double acted) const {
  for (int i = 0; i < int(parts_.size()); ++i) {
    const Part& part = parts_[size_t(i)];
    if (part.picture.place.w > 0 ||
        std::ranges::any_of(parts_, [i](const Part& other) { return other.carrier == i; }))
      continue;
    Matrix space = PoseAt(0, acted, part.movements, part.around, 0).space;
    space.x /= drawn_.w;
    space.y /= drawn_.h;
    return space;
  }
  return {};
}

void Living::PaintAll() {
  for (const Piece& piece : pieces_) Paint(piece);
}

size_t Living::FindChanges(double seconds, double acted, double look) {
  std::vector<Uint8> changed(size_t(across_ * down_));
  for (Part& part : parts_) {
    Pose pose = PoseAt(seconds, acted, part.movements, part.around, part.phase);
    for (const Movement& each : part.movements)
      if (each.name == "depth") pose.space.x -= each.numbers[0] * look;
    pose.space.x *= scale_.w;
    pose.space.y *= scale_.h;
    if (part.carrier >= 0) {
      const Pose& carrier = parts_[size_t(part.carrier)].pose;
      pose = {carrier.space * pose.space, carrier.alp * pose.alp};
    }
    const bool was_seen = std::exchange(part.pose.alp, std::max(0.0, pose.alp)) > 0;
    if (part.pose.alp == 0 && !was_seen) continue;
    const auto each_tile = [&](auto has_changed) {
      auto at = part.tiles.begin();
      for (int y = part.reach.y; y < part.reach.y + part.reach.h; ++y)
        for (int x = part.reach.x; x < part.reach.x + part.reach.w; ++x, ++at)
          changed[size_t(y * across_ + x)] |= has_changed(*at);
    };
    // What it leaves must be marked before FindTiles, which forgets the old tiles. A smaller move
    // isn't taken over, so that it adds up with later ones until it is seen.
    if (part.pose.alp > 0 &&
        (!was_seen || IsFar(part.pose.space, pose.space, part.look->box, part.look->step))) {
      each_tile([](const Tile& before) { return before.light && before.shown; });
      part.pose.space = pose.space;
      FindTiles(part);
      each_tile([](const Tile& now) { return now.light > 0; });
    } else {
      const int alp = int(std::lround(part.pose.alp * 255));
      // By a whole step between two colours.
      each_tile([alp](const Tile& now) { return std::abs(alp - now.shown) * now.light >= 255; });
    }
  }
  size_t size = 0;
  for (int y = 0; y < down_; ++y)
    for (int x = 0; x < across_; ++x) {
      // Changed tiles side by side become one piece: 3, 4 and 5 give x = 96 and a width of 96, and
      // take 96 * 16 = 1536 pixels of fresh_.
      const int first = x;
      while (x < across_ && changed[size_t(y * across_ + x)]) ++x;
      if (x == first) continue;
      pieces_.push_back({{first * tile, y * high, (x - first) * tile, high}, size});
      size += size_t((x - first) * tile * high);
    }
  if (fresh_.size() < size) fresh_.resize(size);
  return size;
}

void Living::Paint(const Piece& piece) {
  const auto& [place, from] = piece;
  const auto begin = fresh_.begin() + long(from), end = begin + place.w * high;
  for (int row = 0; row < high; ++row)
    std::copy_n(&below_[size_t((place.y + row) * across_ * tile + place.x)], place.w, begin + row * place.w);
  // Each tile is built anew from the still picture, with every part that touches it in the order
  // of parts_, so later ones lie on top.
  for (int x = 0; x < place.w; x += tile)
    for (Part& part : parts_) {
      const int right = (place.x + x) / tile - part.reach.x, down = place.y / high - part.reach.y;
      if (right < 0 || right >= part.reach.w || down < 0 || down >= part.reach.h) continue;
      Tile& here = part.tiles[size_t(down * part.reach.w + right)];
      if (here.light == 0) continue;
      // Noted even at 0, so that FindChanges knows that the part has gone from this tile.
      here.shown = Uint8(std::lround(part.pose.alp * 255));
      if (part.pose.alp > 0) Lay(part, place.x + x, place.y, &begin[x], place.w);
    }
  if (!is_opaque_) std::transform(begin, end, begin, Plain);
}

}  // namespace player
