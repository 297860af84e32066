#include "sleeve.h"

#include <map>
#include <sstream>
#include <stdexcept>

enum class Weave { none, tweed, twill, wool };

// From where to where it grows dark, which colour, and how strong.
struct Dusk {
  float from, to;
  V colour;
  float strong;
};

// In units of the portrait: where that joint is, the outline of the body there, and the seam. Of an upper arm
// one sees what lies between these two; a free one lies before the body, and has an edge of its own.
struct Shoulder {
  V at;
  const char *outline, *seam;
  bool is_free = false;
};

struct Coat {
  const char* dye;
  Dusk dusk;
  Weave weave;
  std::map<std::string, Shoulder> shoulders;
};

namespace {

constexpr Dusk night{210, 400, {12, 16, 32}, .5f}, evening{220, 420, {21, 20, 31}, .66f};

const std::map<std::string, Coat> coats = {
    {"selvane",
     {"3f2d1b 6e5535 a08253 c4a673 e6cd9c",
      evening,
      Weave::none,
      {{"near",
        {{380, 440, 0},
         "M342,452 C362,452 380,464 396,482 L405,476 L409,492 L414,560 L418,640",
         "M342,452 Q352,474 356,500 Q360,540 350,640"}},
       {"far",
        {{112, 466, 0},
         "M146,440 C92,464 72,500 70,560 L66,640",
         "M146,440 Q122,478 114,520 Q108,560 110,640"}}}}},
    {"selvane_front",
     {"3f2d1b 6e5535 a08253 c4a673 e6cd9c",
      evening,
      Weave::none,
      {{"left",
        {{104, 460, 0},
         "M164,394 C84,424 48,478 44,560 L40,640",
         "M150,402 Q122,440 112,490 Q108,540 112,640"}}}}},
    {"rivoru",
     {"10151a 242d37 3b4652 586472 87909b",
      night,
      Weave::none,
      {{"near",
        {{50, 440, 0}, "M96,387 C26,402 0,470 4,560 L0,700", "M92,404 Q72,450 66,500 Q58,540 60,640"}},
       {"lying", {{196, 506, 0}, "M20,440 L20,620 L400,620", "M20,440 L400,440 L400,620", true}},
       {"forward",
        {{48, 444, 0},
         "M96,387 C26,402 0,470 4,560 L0,700",
         "M92,404 Q120,440 160,480 Q220,520 230,640",
         true}},
       {"far",
        {{300, 448, 0},
         "M250,416 C298,430 322,456 332,498 L342,560 L356,700",
         "M288,428 Q292,470 290,510 Q288,550 292,640"}}}}},
    {"rizidur",
     {"161e25 32414d 4e6271 6c8294 97a7b6",
      night,
      Weave::tweed,
      {{"near", {{62, 470, 0}, "M120,416 C44,446 4,490 2,600", "M104,426 Q72,464 62,510 L60,640"}},
       {"far",
        {{316, 462, 0},
         "M246,404 C300,416 338,440 350,486 L364,600",
         "M296,422 Q308,470 312,520 L316,640"}}}}},
    {"tobrin",
     {"1e1222 452842 683e5e 8c577e b086a4",
      night,
      Weave::none,
      {{"near", {{70, 484, 0}, "M128,424 C58,452 28,498 22,600", "M112,436 Q86,470 78,510 Q72,560 76,640"}},
       {"far",
        {{306, 462, 0},
         "M240,408 C290,420 326,444 340,492 L354,600",
         "M284,424 Q296,470 300,520 Q302,560 304,640"}}}}},
    {"tobrin_front",
     {"1e1222 452842 683e5e 8c577e b086a4",
      night,
      Weave::none,
      {{"right",
        {{342, 478, 0}, "M256,404 C340,436 388,490 392,600", "M316,440 Q334,480 338,530 L340,640"}}}}},
    {"vira",
     {"4c251b 955735 c7824e e8aa69 f4c794",
      night,
      Weave::wool,
      {{"near", {{56, 470, 0}, "M112,404 C56,416 10,470 2,560 L4,640", "M98,412 Q64,450 58,510 L56,640"}},
       {"out", {{330, 456, 0}, "M296,412 L500,412 L500,640", "M304,420 Q322,470 326,520 L328,640", true}}}}},
    {"dorozu",
     {"0e1e18 214334 35644c 4a8262 7ba78e",
      night,
      Weave::none,
      {{"forward",
        {{56, 452, 0}, "M116,388 C36,418 -6,480 2,600", "M108,396 Q150,430 200,480 Q250,530 250,640", true}},
       {"far",
        {{358, 450, 0},
         "M292,380 C350,396 384,438 390,500 L394,600",
         "M336,404 Q342,460 340,510 L334,640"}}}}},
    {"kathleen",
     {"131b25 2b3b4a 42586b 5d788c 8ba0af",
      night,
      Weave::none,
      {{"near", {{86, 466, 0}, "M130,414 C70,446 44,492 44,560 L44,640", "M118,424 Q96,460 88,510 L86,640"}},
       {"far",
        {{276, 450, 0},
         "M214,398 C264,408 298,440 306,488 L312,560 L316,640",
         "M258,414 Q272,460 276,510 L280,640"}}}}},
    {"russell",
     {"161e1d 354240 536360 738480 9ca9a6",
      night,
      Weave::twill,
      {{"near", {{48, 470, 0}, "M108,400 C32,430 0,484 0,560 L0,640", "M92,410 Q58,450 50,510 L46,640"}},
       {"far",
        {{360, 456, 0},
         "M284,392 C350,412 390,450 398,500 L406,560 L412,640",
         "M330,410 Q346,460 350,520 L352,640"}}}}},
    {"hester",
     {"261016 55252d 7d3a41 a05057 be8085",
      night,
      Weave::none,
      {{"far",
        {{318, 470, 0},
         "M248,404 C304,420 340,458 348,520 L354,600",
         "M298,424 Q314,470 316,520 L316,640"}}}}},
    {"oscar",
     {"666366 b1ada9 ddd7ce f5f0e4 fcf8ef",
      {260, 430, {26, 28, 44}, 0.3f},
      Weave::none,
      {{"near", {{346, 480, 0}, "M276,412 C344,432 378,484 384,600", "M318,430 Q336,480 338,540 L340,640"}},
       {"far", {{104, 490, 0}, "M160,426 C88,448 58,500 56,600", "M146,436 Q108,470 98,520 L92,640"}}}}}};

// Points along a path of M, L, C and Q, all absolute.
std::vector<V> Curve(std::string path, float unit) {
  std::replace(path.begin(), path.end(), ',', ' ');
  std::istringstream words(path);
  std::vector<V> points;
  V at;
  const auto next = [&] {
    V corner;
    words >> corner.x >> corner.y;
    return V{corner.x / unit, -corner.y / unit, 0};
  };
  for (char kind = 'M'; words >> std::ws, words.good();) {
    if (std::isalpha(words.peek())) words >> kind;
    std::vector<V> corners{at};
    for (int i = 0; i < (kind == 'C' ? 3 : kind == 'Q' ? 2 : 1); ++i) corners.push_back(next());
    for (int step = 1; step <= 10; ++step) {
      std::vector<V> line = corners.size() > 2 ? corners : std::vector<V>{corners.back()};
      for (; line.size() > 1; line.pop_back())
        for (size_t i = 0; i + 1 < line.size(); ++i) line[i] = Mixed(line[i], line[i + 1], float(step) / 10);
      if (corners.size() > 2 || step == 10) points.push_back(line[0]);
    }
    at = corners.back();
  }
  return points;
}

bool IsWithin(const std::vector<V>& corners, V p) {
  bool is_within = false;
  for (size_t i = 0, j = corners.size() - 1; i < corners.size(); j = i++) {
    const V a = corners[i], b = corners[j];
    if ((a.y > p.y) != (b.y > p.y) && p.x < a.x + (b.x - a.x) * (p.y - a.y) / (b.y - a.y))
      is_within = !is_within;
  }
  return is_within;
}

float FarFromLine(const std::vector<V>& line, V p) {
  float found = 1e9f;
  p.z = 0;
  for (size_t i = 1; i < line.size(); ++i) {
    const V way = line[i] - line[i - 1], away = p - line[i - 1];
    found = std::min(found, Length(away - way * Clamp(Dot(away, way) / (Dot(way, way) + 1e-6f))));
  }
  return found;
}

// Lines that lie in the cloth as on the body's own drawing; x and y are units of the portrait.
float Woven(Weave weave, float x, float y) {
  const auto near = [](float place, float wide) {
    return Clamp(1.3f - std::abs(place - std::round(place)) * wide);
  };
  if (weave == Weave::tweed) return .16f * std::max(near(x / 9 - y / 12, 16), near(x / 9 + y / 12, 16));
  if (weave == Weave::twill) return -.09f * near((x + y) / 7, 8);
  const float u = x / 4.5f - std::floor(x / 4.5f);
  return weave == Weave::wool ? -.12f * near((y - 1 - 14 * u * (1 - u)) / 8, 10) : 0;
}

}  // namespace

float Fold::Raised(float along, float c, float s) const {
  const float facing = c * cos_ + s * sin_, across = s * cos_ - c * sin_;
  if (facing <= -.2f || std::abs(along - at_) > 9 * broad_) return 0;
  const float off = (along - at_) / broad_ - 2.4f * across - .8f * facing;
  return deep_ * Soft((facing + .2f) * 1.1f) * broad_ * (.34f * Bell(off - 1) - .42f * Bell(off * 1.7f));
}

Tube::Tube(V from, V to, float first, float last, std::vector<Fold> folds)
    : from(from),
      way(Unit(to - from)),
      length(Length(to - from)),
      first_(first),
      last_(last),
      folds_(std::move(folds)) {
  side_ = Unit(Cross(way, {.3f, .2f, 1})), other_ = Cross(way, side_);
}

float Tube::Far(V p) const {
  const V away = p - from;
  const float along = Dot(away, way), t = Clamp(along / length);
  const V out = away - way * (t * length);
  const float round = Length(out), c = Dot(out, side_) / (round + .01f),
              s = Dot(out, other_) / (round + .01f);
  float wide = Mixed(first_, last_, t);
  if (round > wide + 30) return round - wide - 5;
  for (const Fold& fold : folds_) wide += fold.Raised(along, c, s);
  return round - wide;
}

namespace {
const Coat& CoatOf(const std::string& who) {
  const auto found = coats.find(who);
  if (found == coats.end()) throw std::runtime_error("no sleeve knows " + who);
  return found->second;
}
}  // namespace

Sleeve::Sleeve(const SleeveSaid& said)
    : unit_(2 * said.size),
      is_upper_(said.is_upper),
      dye_(Dyes(CoatOf(said.who).dye)),
      coat_(CoatOf(said.who)) {
  const auto real = [&](V p) { return V{p.x, -p.y, p.z} * (1 / unit_); };
  V shoulder{said.elbow.x + (said.elbow.x > said.wrist.x ? 20.f : -20.f), said.elbow.y - 90, 0};
  has_outline_ = true;
  if (!said.shoulder.empty()) {
    const Shoulder& own = coat_.shoulders.at(said.shoulder);
    shoulder = own.at;
    kept_ = Curve(own.outline, unit_), seam_ = Curve(own.seam, unit_),
    has_outline_ = own.is_free || !is_upper_;
    kept_.insert(kept_.end(), seam_.rbegin(), seam_.rend());
  }
  wrist_ = real(said.wrist), elbow_ = real(said.elbow), shoulder_ = real(shoulder);
  for (int i = 0; i < 3; ++i) thick_[i] = said.thick[i] / unit_;
  const float fore = Length(elbow_ - wrist_), upper = Length(shoulder_ - elbow_);
  fore_ = Tube(wrist_, elbow_, thick_[0], thick_[1],
               {{.2f * fore, 50, .2f * thick_[0], 1.5f},
                {.38f * fore, 250, .18f * thick_[0], 1.3f},
                {.54f * fore, 150, .26f * thick_[0], 1.7f},
                {.8f * fore, 330, .22f * thick_[0], 1.5f}});
  upper_ = Tube(elbow_, shoulder_, thick_[1], thick_[2],
                {{.3f * upper, 100, .2f * thick_[1], 1.4f},
                 {.46f * upper, 20, .22f * thick_[1], 1.6f},
                 {.7f * upper, 230, .24f * thick_[1], 1.5f}});
  // Where it bends, folds lead away from the inner side of the elbow
  const V down = Unit(wrist_ - elbow_), up = Unit(shoulder_ - elbow_);
  const float half = std::acos(Clamp(Dot(down, up), -1, 1)) / 2;
  inner_ = half < 1.5f ? Unit(down + up) : V{0, 0, 1};
  across_ = Cross(half < 1.5f ? Unit(Cross(down, up)) : V{0, 1, 0}, inner_);
  crook_ = elbow_ + inner_ * (thick_[1] / std::max(std::sin(half), .35f) * .9f);
  bent_ = Clamp((2.6f - 2 * half) / 1.2f);
  if (!said.cuff.empty())
    cuff_ = Dyes(said.cuff + " " + said.cuff + " " + said.cuff + " " + said.cuff + " " + said.cuff);
  const Dusk& dusk = coat_.dusk;
  dusk_from_ = dusk.from, dusk_to_ = dusk.to, dusk_ = dusk.strong;
  if (is_upper_ && said.elbow.x > 250 && said.who != "oscar")  // on that side the coat lies in the dusk
    dusk_from_ -= 20, dusk_to_ -= 30,
        dusk_ = std::min(.84f, dusk_ + (said.who.rfind("selvane", 0) == 0 ? .04f : .22f));
}

float Sleeve::Crook(V p) const {
  if (bent_ <= 0) return 0;
  const V away = p - crook_;
  const float x = Dot(away, inner_), y = Dot(away, across_), far = std::sqrt(x * x + y * y) + .01f;
  const float seen = bent_ * Clamp(1.5f - far / (1.6f * thick_[1])) * Clamp(far / 12);
  if (seen <= 0) return 0;
  constexpr float rays[][3] = {{-.31f, -.95f, 1}, {-.85f, -.53f, .8f}, {-.96f, .28f, .7f}, {-.42f, .91f, 1}};
  float folds = 0;
  for (const auto& ray : rays) {
    if (x * ray[0] + y * ray[1] <= 0) continue;
    const float off = y * ray[0] - x * ray[1];
    folds += ray[2] * (2 * Bell((off - 9) / 7) - 3.2f * Bell(off / 5));
  }
  return seen * folds;
}

float Sleeve::Far(V p, int* part) const {
  const float folds = Crook(p), above = upper_.Far(p) - folds;
  if (is_upper_) {
    if (part) *part = upper;
    return above * .8f;
  }
  const float along = Dot(p - wrist_, fore_.way);
  const float below = fore_.Far(p) - folds + 1.6f * Bell((along - 12) / 1.3f);  // the seam of its hem
  // One looks into its end, which the cuff fills
  const float out = below + 2.5f, past = 2.5f - along, a = std::max(out, 0.f), b = std::max(past, 0.f);
  const float fore_arm = std::min(std::max(out, past), 0.f) + std::sqrt(a * a + b * b) - 2.5f;
  if (part) *part = above < fore_arm ? upper : along < .8f ? end : fore;
  return Joined(fore_arm, above, 3) * .8f;
}

Finish Sleeve::Look(V p, V, int part) const {
  Finish look;
  look.dye = part == end && cuff_[0].x + cuff_[0].y + cuff_[0].z > 0 ? &cuff_ : &dye_;
  const float x = p.x * unit_, y = -p.y * unit_;
  look.light = Woven(coat_.weave, x, y) + .04f * Noise(p * .9f);
  look.ink = coat_.dusk.colour, look.line = dusk_ * Clamp((x - dusk_from_) / (dusk_to_ - dusk_from_));
  if (part == upper && !kept_.empty()) look.seen = IsWithin(kept_, p) ? 1 : 0;
  if (is_upper_) {
    if (!has_outline_ && FarFromLine(seam_, p) < 1.2f) look.ink = {43, 26, 20}, look.line = 1;
  } else if (part == upper) {  // that lies in a drawing of its own, and looks alike there
    look.seen *= 1 - Soft(fore_.Far(p) / 7);
  }
  return look;
}
