/*
 * Sphere-marches a distance field through a window of pixels and shades what it meets into RGBA.
 * Draw leads: coarse beams per tile find where something may lie, squares are refined until their
 * corners agree, Ink turns jumps in depth into lines, and each pixel is then coloured by its
 * finish and the lamp. Samples are kept between calls of Draw, so a pixel once known is not looked
 * at again for another range of parts. Save and Outline read only the finished pixels, so Draw has
 * to come before them.
 */
#include "solid.h"

#include <fstream>
#include <map>
#include <sstream>

namespace {

// Draw cuts a tile into squares of 4, 8 or 16 pixels, so this must stay a multiple of 16.
constexpr int tile = 32;  // pixels
// The same as the depth a Sample starts with. It is compared by ==, so it must be handed on
// unchanged.
constexpr float nothing = -1e9f;
constexpr Ramp flame = {V{200, 116, 74}, V{232, 148, 90}, V{255, 186, 112}, V{255, 216, 148},
                        V{255, 243, 207}};

}  // namespace

// Gives each corner of a grid of unit cubes a fixed value and blends the eight around p, so the
// same point has the same noise in every run.
float Noise(V p) {
  const auto value = [](int x, int y, int z) {
    // Unsigned, so that negative coordinates and overflowing products wrap round in a defined way.
    uint32_t n = uint32_t(x) * 73856093u ^ uint32_t(y) * 19349663u ^ uint32_t(z) * 83492791u;
    n = (n ^ n >> 13) * 1274126177u;
    return float((n ^ n >> 16) & 65535) / 65535;
  };
  // A cast alone would round towards zero and make the cells around 0 twice as wide; with floor,
  // -.3 lies in cell -1, .7 along.
  const int x = int(std::floor(p.x)), y = int(std::floor(p.y)), z = int(std::floor(p.z));
  const float u = Soft(p.x - float(x)), v = Soft(p.y - float(y)), w = Soft(p.z - float(z));
  const auto row = [&](int j, int k) { return Mixed(value(x, y + j, z + k), value(x + 1, y + j, z + k), u); };
  return Mixed(Mixed(row(0, 0), row(1, 0), v), Mixed(row(0, 1), row(1, 1), v), w) - .5f;
}

// The solid is only referred to and must outlive this. The light set here lasts until Draw takes
// the lamp's.
Sight::Sight(const Solid& solid, const Eye& eye, float left, float top, int wide, int high, float fine,
             float reach)
    : solid_(solid),
      eye_(eye),
      light_(Unit(Lamp{}.way)),
      left_(left),
      top_(top),
      fine_(fine),
      reach_(reach),
      wide_(wide),
      high_(high),
      samples_(size_t(wide) * high) {}

// Where a beam of that width meets the form: nothing, if it passes.
float Sight::March(int x, int y, float from, float wide) const {
  const float touch = wide + .04f;
  for (int i = 0; i < 300 && from > -reach_; ++i) {
    // Nothing is nearer than far, so the beam may go almost that much deeper at once: 10 free
    // millimetres and no width give a step of 9.2. The least step of .1 keeps it from crawling
    // along a surface it just misses.
    const float far = solid_.Far(At(x, y, from));
    if (far < touch) return from;
    from -= std::max((far - wide) * .92f, .1f);
  }
  // A beam that has used up its 300 steps counts as a miss too.
  return nothing;
}

Sight::Sample Sight::Look(int x, int y, float from) const {
  Sample found;
  found.is_known = true;
  found.depth = March(x, y, from, 0);
  // The part stays -1, which is how all the others know an empty pixel.
  if (found.depth == nothing) return found;
  const V at = At(x, y, found.depth);
  int part = 0;
  solid_.Far(at, &part);
  found.part = int16_t(part);
  V normal;
  // The slope of the distance, from four corners of a cube instead of six neighbours. The corners
  // add up to zero, so the distance at the point itself cancels out.
  for (const V corner : {V{1, -1, -1}, V{-1, -1, 1}, V{-1, 1, -1}, V{1, 1, 1}})
    normal = normal + corner * solid_.Far(at + corner * .35f);
  normal = Unit(normal);
  found.normal = eye_.Seen(normal);
  // Less light comes into folds, and behind what stands before the lamp
  found.free = 0;
  // Over an open plane the form is as far off as the step taken, and the weights add up to 1. If
  // only 2 millimetres are free at the step of 4, that share gives .2 instead of .4.
  for (const auto [far, weight] : {std::array{4.f, .4f}, {11.f, .35f}, {25.f, .25f}})
    found.free += weight * Clamp(solid_.Far(at + normal * far) / far);
  const V lamp = eye_.Real(light_);
  float open = 1;
  // Goes towards the lamp, lifted off the surface so that it doesn't shade itself, and keeps the
  // tightest spot. At far 10 the measure is 5 wide: 2.5 free is full light, 0 is half, 2.5 inside
  // is dark.
  for (float far = 3; far < 50 && open > 0;) {
    const float free = solid_.Far(at + normal * 1.2f + lamp * far);
    open = std::min(open, .5f + free / (far * .3f + 2));
    far += std::max(free, 4.f);
  }
  found.shadow = 1 - Soft(open);
  return found;
}

// Where all four corners tell the same of a square, what lies between them is not looked at.
void Sight::LookClosely(int x, int y, int size, float from) {
  // Neighbouring squares share a border, so a square reaches onto the first row and column of the
  // next. At the picture's edge it is cut, and one without any width left has nothing to do.
  const int x2 = std::min(x + size, wide_ - 1), y2 = std::min(y + size, high_ - 1);
  if (x2 <= x || y2 <= y) return;
  const auto sample = [&](int X, int Y) -> Sample& {
    Sample& one = samples_[size_t(Y) * wide_ + X];
    if (!one.is_known) one = Look(X, Y, from);
    return one;
  };
  const Sample a = sample(x, y), b = sample(x2, y), c = sample(x, y2), d = sample(x2, y2);
  if (size == 1) return;
  const bool is_empty = a.part < 0 && b.part < 0 && c.part < 0 && d.part < 0;
  // In pixels: how far the corners are from lying in one plane, and how steep they are. Depths 0,
  // 1, 1, 4 at one pixel a millimetre twist by 2, just too much for a square of 4.
  const float twist = std::abs(a.depth + d.depth - b.depth - c.depth) * fine_,
              slope = std::max(std::abs(a.depth - d.depth), std::abs(b.depth - c.depth)) * fine_;
  const bool is_smooth = a.part >= 0 && a.part == b.part && a.part == c.part && a.part == d.part &&
                         twist < .5f * float(size) && slope < 5 * float(size) &&
                         std::min(Dot(a.normal, d.normal), Dot(b.normal, c.normal)) > .95f;
  // Four empty corners may still have something thin between them, so only squares of 4 or less
  // are believed to be empty.
  if (!is_smooth && (!is_empty || size > 4)) {
    const int half = size / 2;
    for (const auto [right, down] : {std::array{0, 0}, {half, 0}, {0, half}, {half, half}})
      LookClosely(x + right, y + down, half, from);
    return;
  }
  for (int Y = y; Y <= y2; ++Y)
    for (int X = x; X <= x2; ++X) {
      Sample& one = samples_[size_t(Y) * wide_ + X];
      // What was really looked at is never replaced by a blend.
      if (one.is_known) continue;
      one.is_known = true;
      if (is_empty) continue;
      const float u = float(X - x) / float(x2 - x), v = float(Y - y) / float(y2 - y);
      const auto mix = [&](auto part) {
        return Mixed(Mixed(a.*part, b.*part, u), Mixed(c.*part, d.*part, u), v);
      };
      one.depth = mix(&Sample::depth), one.free = mix(&Sample::free), one.shadow = mix(&Sample::shadow),
      one.normal = Unit(mix(&Sample::normal)), one.part = a.part;
    }
}

// A line stands wherever something ends before something else: the farther that is behind it, the broader. It
// lies on what is nearer, and round all; away from the lamp it is heavier.
void Sight::Ink(int first_part, int last_part, float line) {
  // Draw reads this for each pixel, so it has to be full size and zero even without lines.
  ink_.assign(samples_.size(), 0);
  if (line == 0) return;
  const auto is_shown = [&](const Sample& one) { return one.part >= first_part && one.part <= last_part; };
  const auto blot = [&](float x, float y, float wide, float strong, bool is_outside) {
    const int reach = int(wide) + 1;
    for (int Y = std::max(0, int(y) - reach); Y <= std::min(high_ - 1, int(y) + reach + 1); ++Y)
      for (int X = std::max(0, int(x) - reach); X <= std::min(wide_ - 1, int(x) + reach + 1); ++X) {
        const size_t i = size_t(Y) * wide_ + X;
        if (!is_outside && samples_[i].part < 0) continue;
        const float away = Length({float(X) - x, float(Y) - y, 0});
        // The strongest blot counts, not the sum, or the many that overlap along a line would
        // darken it.
        ink_[i] = std::max(ink_[i], strong * Clamp(wide - away + .5f));
      }
  };
  for (int y = 1; y < high_ - 1; ++y)
    for (int x = 1; x < wide_ - 1; ++x) {
      const Sample& one = samples_[size_t(y) * wide_ + x];
      if (!is_shown(one)) continue;
      for (const auto [across, down] : {std::array{1, 0}, {-1, 0}, {0, 1}, {0, -1}}) {
        const Sample& other = samples_[size_t(y + down) * wide_ + x + across];
        const float jump = other.part < 0 ? 1e3f : one.depth - other.depth;
        // Parts belong together by tens, and within one ten only a jump of 4.5 millimetres makes a
        // line. An empty pixel's -1 / 10 is 0 as well, but its jump of 1e3 passes either limit.
        const bool is_same = other.part / 10 == one.part / 10;
        if (jump < (is_same ? 4.5f : 1.6f)) continue;
        const float heavy = Mixed(.72f, 1.18f, Soft(.5f - .6f * Dot(one.normal, Unit({-.6f, .8f, 0}))));
        // With a line of 1, a jump of 3.3 gives .3 before the weight, and from about 6.8 on it
        // stays at .62.
        const float wide = other.part < 0 ? line * heavy : std::min(line * .62f, jump / 11) * heavy;
        blot(float(x) + .5f * float(across), float(y) + .5f * float(down), wide * fine_,
             solid_.Look(At(x, y, one.depth), eye_.Real(one.normal), one.part).seen, other.part < 0);
      }
    }
}

V Sight::Colour(const Sample& one, V at, const Finish& finish, const Lamp& lamp) const {
  const V n = one.normal;
  const float shadow = one.shadow * lamp.shadows;
  const float steep = 1 - Clamp(n.z), edge = steep * steep * steep, open = one.free * (1 - .55f * shadow);
  // Light reaches a little round the form: at contrast 1 a surface edge-on to the lamp still gets
  // .28.
  const float wrap = .28f / (lamp.contrast * lamp.contrast), hollow = std::pow(one.free, lamp.contrast);
  const float lit = Clamp(wrap + (1 - wrap) * Dot(n, light_)) * (1 - .62f * shadow) * (.45f + .55f * hollow);
  float tone = .06f + .16f * one.free * (.55f + .45f * n.y) + .66f * lit +
               .3f * edge * Clamp(Dot(n, Unit({-.7f, .7f, -.1f}))) * open +
               .12f * edge * Clamp(Dot(n, Unit({.8f, -.4f, 0}))) * one.free +
               finish.light * (.35f + .65f * open);
  // Spreads the tones around the middle: contrast 1 leaves them as they are, 1.5 makes .7 about
  // .81 and .3 about .21.
  tone = Clamp(.5f + (tone - .5f + .01f * (lamp.contrast - 1)) * lamp.contrast +
               lamp.behind * steep * steep * open);
  V colour = Lit(*finish.dye, tone);
  if (finish.flush > 0)  // where light ends, skin is red
    colour = colour + V{3, -10, -10} * (Bell((tone - .4f) * 4.5f) * .5f + finish.flush);
  if (finish.gloss > 0) {
    const float facing = Clamp(Dot(n, Unit(light_ + V{0, 0, 1})));
    const float shine = .55f * std::pow(facing, 12.f) + .45f * std::pow(facing, 70.f);
    colour = Mixed(colour, (*finish.dye)[4], Clamp(finish.gloss * shine * open));
  }
  colour = Mixed(colour, finish.ink, Clamp(finish.line));
  if (lamp.reach > 0) {
    const float glow = Candle(one, at, lamp);
    colour = Mixed(colour, Lit(flame, .75f * glow), .9f * glow);
  }
  const float aside = Dot(n, Unit({light_.x, .6f * light_.y, 0})), rim = Soft(steep * 1.6f);
  colour = Mixed(colour, {255, 223, 156}, lamp.warm * rim * Clamp(aside));
  return Mixed(colour, {156, 192, 228}, lamp.cool * rim * Clamp(-aside));
}

float Sight::Candle(const Sample& one, V at, const Lamp& lamp) const {
  const V off = eye_.Seen(at) - lamp.candle,
          way = Unit({lamp.candle.x / 260, std::max(lamp.candle.y / 260, -.6f), .6f});
  // Only the distance across the picture counts, not the depth. At reach from the candle this
  // leaves exp(-.5), about .61.
  const float far = (off.x * off.x + off.y * off.y) / (2 * lamp.reach * lamp.reach);
  return Clamp(2.4f * std::pow(Clamp(Dot(one.normal, way)) * one.free, 1.7f) * std::exp(-far));
}

void Sight::Draw(int first_part, int last_part, float line, V ink, const Lamp& lamp) {
  // Must come before any looking, since the shadows in the samples are cast from it.
  light_ = Unit(lamp.way);
  int square = 4;  // nothing is thinner than 4 millimetres
  while (square < 16 && float(square) < 2 * fine_) square *= 2;
  for (int y = 0; y < high_; y += tile)
    for (int x = 0; x < wide_; x += tile) {
      // Half a tile's diagonal is .71 of its side, so a beam this wide holds all its pixels and a
      // miss rules out the whole tile.
      const float half = .75f * tile / fine_;
      const float from = March(x + tile / 2, y + tile / 2, reach_, half);
      if (from == nothing) continue;
      for (int part = 0; part < tile * tile; part += square * square) {
        const int number = part / (square * square), across = tile / square;
        // Something may touch the beam's ball at its front, so the single rays begin that much
        // nearer to us.
        LookClosely(x + number % across * square, y + number / across * square, square, from + half);
      }
    }
  Ink(first_part, last_part, line);
  pixels_.assign(samples_.size() * 4, 0);
  const auto is_shown = [&](int x, int y) {
    // Beyond the window counts as shown, so a form that is cut by it doesn't fade there.
    if (x < 0 || y < 0 || x >= wide_ || y >= high_) return true;
    const Sample& one = samples_[size_t(y) * wide_ + x];
    return one.part >= first_part && one.part <= last_part;
  };
  for (int y = 0; y < high_; ++y)
    for (int x = 0; x < wide_; ++x) {
      const size_t i = size_t(y) * wide_ + x;
      if (!is_shown(x, y) && ink_[i] == 0) continue;
      V colour = ink;
      float seen = ink_[i];
      if (is_shown(x, y)) {
        const Sample& one = samples_[i];
        const V at = At(x, y, one.depth);
        const Finish finish = solid_.Look(at, eye_.Real(one.normal), one.part);
        colour = Mixed(Colour(one, at, finish, lamp), ink, ink_[i]), seen = finish.seen;
        // The same .75 and .9 as in Colour, with the glow now as opacity, so that laying it over
        // gives the same candlelight.
        if (lamp.is_alone) colour = Lit(flame, .75f * (seen = Candle(one, at, lamp))), seen *= .9f;
        if (line == 0)  // what has no outline ends softly
          seen *= .2f + .2f * float(is_shown(x - 1, y) + is_shown(x + 1, y) + is_shown(x, y - 1) +
                                    is_shown(x, y + 1));
      }
      uint8_t* to = &pixels_[i * 4];
      to[0] = uint8_t(Clamp(colour.x, 0, 255)), to[1] = uint8_t(Clamp(colour.y, 0, 255)),
      to[2] = uint8_t(Clamp(colour.z, 0, 255)), to[3] = uint8_t(255 * Clamp(seen));
    }
}

// Along the border of pixels, from the middle of one side to the next.
std::string Sight::Outline(float scale) const {
  const int coarse = std::max(1, int(fine_));
  const auto is_drawn = [&](int x, int y) {
    x *= coarse, y *= coarse;
    return x >= 0 && y >= 0 && x < wide_ && y < high_ && pixels_[(size_t(y) * wide_ + x) * 4 + 3] > 127;
  };
  using Corner = std::array<int, 2>;
  // Where two drawn squares touch only at a corner, two sides begin there.
  std::multimap<Corner, Corner> sides;  // with what is drawn on their right
  for (int y = 0; y <= high_ / coarse; ++y)
    for (int x = 0; x <= wide_ / coarse; ++x) {
      if (!is_drawn(x, y)) continue;
      if (!is_drawn(x, y - 1)) sides.insert({{x, y}, {x + 1, y}});
      if (!is_drawn(x + 1, y)) sides.insert({{x + 1, y}, {x + 1, y + 1}});
      if (!is_drawn(x, y + 1)) sides.insert({{x + 1, y + 1}, {x, y + 1}});
      if (!is_drawn(x - 1, y)) sides.insert({{x, y + 1}, {x, y}});
    }
  std::ostringstream path;
  while (!sides.empty()) {
    char kind = 'M';
    for (auto side = sides.begin(); side != sides.end();) {
      // A copy, since to is still needed after its side is erased.
      const auto [from, to] = *side;
      // Corners lie half a pixel before the pixel of their number: a side from 2 to 3 has its
      // middle at 2, one that stays at 2 lies at 1.5.
      const auto place = [&](int i) { return float(from[i] + to[i] - 1) * .5f * float(coarse) / fine_; };
      path << kind << std::round(10 * scale * (left_ + place(0))) / 10 << ','
           << std::round(10 * scale * (place(1) - top_)) / 10;
      kind = 'L';
      sides.erase(side);
      side = sides.find(to);
    }
    path << 'Z';
  }
  return path.str();
}

void Sight::Save(const std::string& file) const {
  std::ofstream picture(file, std::ios::binary);
  picture << "P7\nWIDTH " << wide_ << "\nHEIGHT " << high_
          << "\nDEPTH 4\nMAXVAL 255\nTUPLTYPE RGB_ALPHA\nENDHDR\n";
  picture.write(reinterpret_cast<const char*>(pixels_.data()), std::streamsize(pixels_.size()));
}
