#include "large_hand.h"

#include <sstream>
#include <stdexcept>

namespace {

constexpr V knuckles[] = {{88, 29, 2}, {93, 9, 5}, {87, -12, 3}, {77, -32, -3}};
constexpr float bones[][3] = {{44, 27, 21}, {49, 31, 22}, {45, 29, 22}, {35, 21, 19}}, drops[] = {0, 1, 4, 9};
constexpr float thick[][4] = {
    {10.6f, 9.8f, 8.8f, 7.5f}, {11, 10.1f, 9.1f, 7.7f}, {10.5f, 9.6f, 8.6f, 7.3f}, {9.6f, 8.5f, 7.7f, 6.7f}};
constexpr V thumb_root{20, 22, -8};
constexpr float thumb_bones[] = {46, 33, 26}, thumb_thick[] = {14, 12, 10.8f, 8.8f};
constexpr std::array names{"index", "middle", "ring", "little"};

// How far each joint of the fingers is bent, and how far they are spread. The thumb either leads somewhere by
// itself (each bone aside in the plane of the palm, and below it), or lies on a finger's bone.
struct Lies {
  int finger, bone;
  float part;
  bool is_on_back;
};
struct Posture {
  float fingers[4][4];
  std::array<std::array<float, 2>, 3> thumb;
  std::optional<Lies> lies;
  float fold = 0;            // how far the knuckles of a fist sink
  bool reaches_out = false;  // with its fingertips, not with its thumb
};
const std::map<std::string, Posture> postures = {
    {"rests",
     {{{18, 26, 14, 4}, {22, 30, 16, 1}, {27, 34, 18, -3}, {32, 36, 18, -8}},
      {{{46, 34}, {30, 28}, {20, 22}}},
      {}}},
    {"lies",
     {{{2, 10, 5, 6}, {3, 12, 6, 1}, {5, 13, 6, -4}, {7, 15, 7, -11}},
      {{{52, 26}, {42, 16}, {34, 8}}},
      {},
      0,
      true}},
    {"lays",
     {{{4, 10, 5, 2}, {4, 11, 5, 0}, {6, 12, 5, -2}, {8, 14, 6, -5}},
      {{{50, 28}, {34, 20}, {20, 12}}},
      {},
      0,
      true}},
    {"spread",
     {{{-4, 8, 4, 13}, {-6, 8, 4, 3}, {-4, 10, 5, -7}, {-2, 12, 6, -20}},
      {{{56, 22}, {54, 14}, {48, 4}}},
      {}}},
    {"offers",
     {{{14, 12, 6, 5}, {18, 14, 8, 1}, {22, 16, 8, -3}, {26, 20, 10, -8}},
      {{{52, 28}, {46, 16}, {42, 6}}},
      {}}},
    {"points",
     {{{2, 6, 3, 2}, {70, 94, 50, 0}, {76, 98, 52, -1}, {80, 96, 52, -3}}, {}, Lies{1, 1, .6f, true}, .8f}},
    {"crosses",
     {{{16, 10, 4, -17}, {0, 14, 8, 12}, {74, 96, 50, -2}, {80, 98, 50, -4}},
      {},
      Lies{2, 1, .5f, true},
      .5f}},
    {"fist",
     {{{82, 108, 68, 1}, {85, 108, 66, 0}, {87, 106, 64, -1}, {88, 104, 62, -3}},
      {},
      Lies{1, 1, .6f, true},
      1}},
    {"grips",
     {{{70, 86, 44, 2}, {74, 88, 46, 0}, {77, 88, 46, -2}, {80, 88, 46, -5}},
      {},
      Lies{1, 1, .6f, true},
      .9f}},
    {"pinches",
     {{{46, 48, 18, 3}, {34, 40, 20, 0}, {26, 36, 20, -4}, {18, 32, 18, -11}},
      {},
      Lies{0, 2, .55f, false},
      .4f}},
    {"holds",
     {{{36, 22, 12, 3}, {38, 24, 12, 1}, {41, 26, 14, -2}, {44, 28, 14, -6}},
      {},
      Lies{0, 1, .6f, false},
      .3f}},
    {"pulls",  // a trigger
     {{{10, 58, 30, 2}, {72, 86, 46, 0}, {75, 88, 46, -2}, {78, 88, 46, -5}},
      {},
      Lies{1, 1, .6f, true},
      .9f}},
    {"covers",
     {{{24, 34, 20, 8}, {26, 36, 20, 2}, {28, 38, 20, -5}, {30, 40, 20, -13}},
      {{{48, 46}, {34, 46}, {24, 44}}},
      {}}},
    {"cuts",
     {{{30, 56, 30, 4}, {34, 62, 32, 0}, {40, 66, 34, -2}, {52, 70, 36, -6}},
      {{{46, 44}, {28, 40}, {16, 34}}},
      {},
      .3f}}};

struct Skin {
  const char *ramp, *nail;  // no nail: a glove
  V ink;
};
constexpr Skin fair{"7a3f34 b9705a e6aa88 fad0b0 fff0de", "fbe3d6", {58, 28, 22}};
constexpr Skin rosy{"7e3a34 c27062 edac92 fdd2ba fff2e4", "fde6dc", {60, 28, 24}};
constexpr Skin old{"74453a b07a66 dcae94 f2d2ba fff0e0", "f6e2d4", {58, 31, 24}};
constexpr Skin pale{"7a4a3a bd7f66 e8b494 fad6b8 fff2e0", "fbe6d6", {58, 31, 24}};
constexpr Skin weathered{"4c271b 86503a bd7f5e dca27c ffd8b0", "e6bb9c", {42, 20, 14}};
constexpr Skin brown{"2e1710 5c3524 8d5a3e b07a58 e0ab82", "c9967a", {28, 13, 9}};
constexpr Skin moonlit{"123a44 3f8288 93c9c2 d3f1e7 ffffff", "ffffff", {18, 58, 68}};
constexpr Skin leather{"1c0d0a 3a1d16 5c3124 8a5138 dfa87c", nullptr, {28, 12, 8}};
constexpr Skin black{"0e0c14 1f1b2a 37324a 575070 9a93b8", nullptr, {7, 6, 11}};
constexpr Skin white{"5c6278 a0a6ba d6d9e2 f3f2f1 ffffff", nullptr, {35, 34, 46}};
constexpr Skin rubber{"642b12 a24d1d d47a32 f0a24c ffdca0", nullptr, {43, 26, 20}};
constexpr Skin canvas{"553017 8f5c32 c0874e e4b076 ffe0b0", nullptr, {43, 26, 20}};
constexpr const char *linen = "6c6a7a a8a6b2 dcd8d6 f7f4ee ffffff",
                     *tan_coat = "4a3722 7c6039 b59463 d6b986 f5e0b4",
                     *orange = "5e2c14 8f4a22 c47438 e39a58 ffd09a",
                     *overall = "1e2a52 33457c 5069a6 7890c8 b8c8ee",
                     *dark_suit = "17181f 2a2c38 434658 646880 a6aac4";

struct Owner {
  Skin skin;
  const char *cuff, *sleeve;
  float plump, length;  // of the fingers
};
const std::map<std::string, Owner> people = {
    {"selvane", {leather, "3f2a1b 6f4f30 a37a4c cda26e f0cf9c", tan_coat, 1.06f, .98f}},
    {"rubber",
     {rubber, "5a260f 904217 bd6826 dd8b3d ffcb8a", tan_coat, 1.22f, .96f}},  // Selvane's for a fuse box
    {"gardener",
     {canvas, "16382c 245845 387a62 58a084 a6d8c0", tan_coat, 1.2f, .96f}},  // Selvane's for thorns
    {"rizidur", {rosy, linen, "1c2b3d 35506a 55769a 7c9cbb bcd3e6", 1.2f, .94f}},
    {"gentleman",
     {rosy, linen, "101925 1f2d3d 33475c 4d647d 93a9bd", 1.2f, .94f}},  // Rizidur in his dark suit
    {"rivoru", {white, linen, "10161f 232f3e 3b4c60 5b7088 9fb4c8", .92f, 1.1f}},
    {"butler",
     {white, linen, "0a0e15 161e29 25303e 3a4858 8497ab", .92f, 1.1f}},  // Rivoru in his black tailcoat
    {"tobrin", {fair, linen, "2a1433 4b2556 70407c 93609c cfa0d2", .92f, 1.08f}},
    {"caretaker", {weathered, overall, overall, 1.16f, .98f}},
    {"dorozu",
     {rosy, "7a5418 b58430 e0b04c f6d27c fff0c0", "0e3a26 1c5c3c 2f8458 56a87a a4dcb8", 1.2f, .88f}},
    {"vira", {old, linen, orange, .98f, .96f}},
    {"landlady", {pale, linen, orange, .98f, .96f}},  // Vira where she talks
    {"kathleen", {rosy, linen, dark_suit, .94f, .94f}},
    {"russell", {brown, linen, "1c2f2b 33504a 4f756c 759a90 b8d6cc", 1.14f, 1}},
    {"oscar", {rosy, linen, dark_suit, .94f, 1}},
    {"hester", {fair, linen, "2c1a2e 4a2d4c 6e4870 946c94 d0aecc", .92f, 1.02f}},
    {"adela", {rosy, linen, "4a1820 782c38 a84a56 cc7680 f4b4b8", .92f, 1}},
    {"masked",
     {black, "1c1228 32213f 4e365e 6f5484 b096c4", "1c1228 32213f 4e365e 6f5484 b096c4", 1.02f, 1.04f}},
    {"driver",
     {fair, "6b4a1c 9a7030 c99a48 e6bd6c fff0c0", "12221b 1d3a2f 2f5a49 447660 9cc8a8", 1.16f, .92f}},
    {"bride",
     {moonlit, "1c4d56 4f9296 a4d4cb dcf5ec ffffff", "123a44 3a7c82 86bfb9 c6e9df f6fffb", .84f, 1.14f}}};

template <typename Kind>
const Kind& Find(const std::map<std::string, Kind>& all, const std::string& name) {
  const auto found = all.find(name);
  if (found == all.end()) throw std::runtime_error("no hand knows " + name);
  return found->second;
}

V Direction(float aside, float below) {
  const float a = Rad(aside), b = Rad(below);
  return {std::cos(a) * std::cos(b), std::sin(a) * std::cos(b), -std::sin(b)};
}

// Finds the angles of the thumb's bones with the least strain, from a few beginnings.
template <typename Strains>
std::array<float, 6> Relaxed(const std::array<float, 6>& easy, const Strains& strains) {
  std::array<float, 6> best = easy;
  float least = 1e9f;
  for (const float shift : {0.f, 12.f, -12.f}) {
    std::array<float, 6> at = easy;
    for (float& angle : at) angle += shift;
    const auto sum = [&](const std::array<float, 6>& angles) {
      float all = 0;
      for (const float one : strains(angles)) all += one * one;
      return all;
    };
    float now = sum(at), damped = 1e-2f;
    for (int i = 0; i < 200 && damped < 1e6f; ++i) {
      const auto here = strains(at);
      std::array<std::array<float, 11>, 6> slopes;
      for (int j = 0; j < 6; ++j) {
        auto moved = at;
        moved[j] += .05f;
        const auto there = strains(moved);
        for (size_t k = 0; k < here.size(); ++k) slopes[j][k] = (there[k] - here[k]) / .05f;
      }
      float m[6][7];
      for (int a = 0; a < 6; ++a) {
        for (int b = 0; b < 6; ++b) {
          m[a][b] = 0;
          for (size_t k = 0; k < here.size(); ++k) m[a][b] += slopes[a][k] * slopes[b][k];
        }
        m[a][6] = 0;
        for (size_t k = 0; k < here.size(); ++k) m[a][6] -= slopes[a][k] * here[k];
        m[a][a] *= 1 + damped;
      }
      for (int a = 0; a < 6; ++a)
        for (int b = 0; b < 6; ++b)
          if (b != a) {
            const float part = m[b][a] / m[a][a];
            for (int c = a; c < 7; ++c) m[b][c] -= part * m[a][c];
          }
      auto next = at;
      for (int a = 0; a < 6; ++a) next[a] += m[a][6] / m[a][a];
      const float then = sum(next);
      if (then < now)
        at = next, now = then, damped *= .3f;
      else
        damped *= 4;
    }
    if (now < least) least = now, best = at;
  }
  return best;
}

}  // namespace

LargeHand::Cones::Cones(const std::vector<Cone>& all) {
  for (size_t i = 0; i < most; ++i) {
    const Cone& one = all[std::min(i, all.size() - 1)];
    x[i] = one.start.x, y[i] = one.start.y, z[i] = one.start.z, along[i] = one.way.x, aside[i] = one.way.y,
    up[i] = one.way.z, part[i] = one.part, first[i] = one.first, more[i] = one.more;
  }
}

LargeHand::LargeHand(const HandSaid& said) {
  const Posture& pose = Find(postures, said.pose);
  const Owner& person = Find(people, said.who);
  const float plump = person.plump;
  arm_ = said("sleeve", 0) / 2, wide_ = 27 * std::max(plump, .95f);
  skin_ = Dyes(person.skin.ramp), cuff_ = Dyes(person.cuff), sleeve_ = Dyes(person.sleeve),
  ink_ = person.skin.ink;
  is_glove_ = !person.skin.nail,
  is_leather_ = person.skin.ramp == leather.ramp || person.skin.ramp == black.ramp;
  if (!is_glove_) nail_ = Dyes(std::string(person.skin.nail) + " 0 0 0 0")[0];
  for (int f = 0; f < 4; ++f) {
    const float drop = pose.fold * drops[f];
    V at = knuckles[f] + V{-.3f * drop, .3f * drop, -drop};
    whole_.emplace_back(V{10, at.y * .42f, -1}, at - V{4, 0, 1}, 13.5f * plump,
                        (f == 3 ? 11.6f : 12.6f) * plump);
    const auto bend = [&](size_t joint) { return said(names[f], pose.fingers[f][joint], joint); };
    V along = Direction(bend(3), 0), back{0, 0, 1};
    for (int bone = 0; bone < 3; ++bone) {
      const float c = std::cos(Rad(bend(bone))), s = std::sin(Rad(bend(bone)));
      const V next = along * c - back * s;
      back = back * c + along * s, along = next;
      const float length = bones[f][bone] * person.length;
      bones_.push_back({at, along, back, length, thick[f][bone] * plump, thick[f][bone + 1] * plump});
      at = at + along * length;
    }
  }
  const Thumb bent = Bend(said, plump, person.length);
  V at = thumb_root;
  for (int bone = 0; bone < 3; ++bone) {
    const V way = bent.ways[bone], end = at + way * (thumb_bones[bone] * (bone ? person.length : 1));
    const float first = thumb_thick[bone] * plump, last = thumb_thick[bone + 1] * plump;
    if (bone) {
      bones_.push_back({at, way, Unit(bent.nail - way * Dot(bent.nail, way)), Length(end - at), first, last});
    } else {
      whole_.emplace_back(at, end - way * 4, 15 * plump, 12.4f * plump);
      whole_.emplace_back(V{22, 16, -10}, end * .55f + V{50, 22, -8} * .45f, 15 * plump, 11 * plump);
    }
    at = end;
  }
  for (const Bone& bone : bones_)
    fingers_.push_back(
        {{bone.start, bone.start + bone.along * bone.length, bone.first, bone.last}, bone.back});
  for (int f = 0; f < 5; ++f) {
    const int last = f == 4 ? 13 : f * 3 + 2;
    const V tip = bones_[last].start + bones_[last].along * bones_[last].length, root = bones_[f * 3].start;
    middles_[f] = Mixed(root, tip, .5f), reaches_[f] = 0;
    for (int i = f * 3; i <= last; ++i)
      for (const V end : {bones_[i].start, bones_[i].start + bones_[i].along * bones_[i].length})
        reaches_[f] = std::max(reaches_[f], Length(end - middles_[f]) + bones_[i].first);
  }
  if (!pose.lies) held_ = (Tip(1) + Tip(pose.reaches_out ? 1 : 4)) * .5f;
  whole_.emplace_back(V{14, -22, -8}, V{62, -32, -9}, 12.5f * plump, 11 * plump);
  back_ = Direction(180 - said("wrist", 0, 1), said("wrist", 0)), beside_ = Unit(Cross({0, 0, 1}, back_)),
  above_ = Cross(back_, beside_);
  for (const float y : {-9.f, 9.f})
    whole_.emplace_back(V{4, y, 0}, V{4, y, 0} + back_ * 62, 15 * plump, 15.5f * plump);
  flesh_ = Cones(whole_);
}

V LargeHand::Tip(int finger) const {
  const Bone& last = bones_[finger == 4 ? 13 : finger * 3 + 2];
  return last.start + last.along * last.length;
}

std::array<float, LargeHand::Cones::most> LargeHand::Cones::Far(V p) const {
  std::array<float, most> far;
  for (size_t i = 0; i < most; ++i) {
    const float a = p.x - x[i], b = p.y - y[i], c = p.z - z[i];
    float t = (a * along[i] + b * aside[i] + c * up[i]) * part[i];
    t = t < 0 ? 0 : t;
    t = t > 1 ? 1 : t;
    const float d = a - t * along[i], e = b - t * aside[i], f = c - t * up[i];
    far[i] = std::sqrt(d * d + e * e + f * f) - first[i] - more[i] * t;
  }
  return far;
}

// Each bone has flesh on its inner side, and is lean on its back.
float LargeHand::Finger::Far(V p) const {
  const V away = p - bone.start;
  const float t = Clamp(Dot(away, bone.way) * bone.part);
  const V out = away - bone.way * t;
  const float far = Length(out), middle = 4 * t * (1 - t), wide = bone.first + bone.more * t;
  return far - wide * (1.02f + middle * (.02f - .075f * Dot(out, back) / (far + .1f)));
}

std::vector<V> LargeHand::Ends() const {
  std::vector<V> ends;
  for (const Cone& cone : whole_) ends.push_back(cone.start), ends.push_back(cone.start + cone.way);
  for (const Bone& bone : bones_)
    ends.push_back(bone.start), ends.push_back(bone.start + bone.along * bone.length);
  if (arm_ > 0)
    for (const V side : {beside_, -beside_, above_, -above_})
      ends.push_back(back_ * arm_ + side * (wide_ + .1f * arm_));
  return ends;
}

// Where the thumb's bones lead, and where its nail looks.
LargeHand::Thumb LargeHand::Bend(const HandSaid& said, float plump, float length) {
  const Posture& pose = Find(postures, said.pose);
  if (!pose.lies)
    return {{Direction(pose.thumb[0][0], pose.thumb[0][1]), Direction(pose.thumb[1][0], pose.thumb[1][1]),
             Direction(pose.thumb[2][0], pose.thumb[2][1])},
            Unit({0, .75f, .65f})};
  const Lies& lies = *pose.lies;
  const Bone& bone = bones_[lies.finger * 3 + lies.bone];
  const V on = bone.start + bone.along * (bone.length * lies.part),
          away = lies.is_on_back ? bone.back : -bone.back;
  float gap = said("gap", 4) / 2;
  held_ = on + away * (bone.last + gap / 2);
  if (lies.is_on_back)  // its fingers close round what it holds
    gap = 0, held_ = (bones_[3].start + bones_[4].start + bones_[5].start) * (1 / 3.f);
  const V wanted = on + away * (bone.last + gap + 9.6f * plump);
  const std::array<float, 6> easy = {42, 44, 14, 46, -2, 40};
  const auto ways = [](const std::array<float, 6>& angles) {
    return std::array{Direction(angles[0], angles[1]), Direction(angles[2], angles[3]),
                      Direction(angles[4], angles[5])};
  };
  const auto found = ways(Relaxed(easy, [&](const std::array<float, 6>& angles) {
    const auto bent = ways(angles);
    const V off = thumb_root + bent[0] * thumb_bones[0] + bent[1] * (thumb_bones[1] * length) +
                  bent[2] * (thumb_bones[2] * length * .62f) - wanted;
    std::array<float, 11> all = {off.x, off.y, off.z};
    for (int i = 0; i < 6; ++i) all[3 + i] = .10954f * (angles[i] - easy[i]);
    for (int i = 0; i < 2; ++i)
      all[9 + i] = std::max(0.f, std::acos(Clamp(Dot(bent[i], bent[i + 1]), -1, 1)) * 57.29578f - 62);
    return all;
  }));
  return {{found[0], found[1], found[2]}, away};
}

float LargeHand::Far(V p, int* part) const {
  int piece = cuff;
  const float cloth = arm_ > 0 ? Cloth(p, part ? &piece : nullptr) : 1e9f;
  if (Length(p - V{45, 0, -10}) - 150 > cloth) {  // far up the sleeve
    if (part) *part = piece;
    return cloth;
  }
  const auto away = flesh_.Far(p);
  float whole = away[0];
  for (size_t i = 1; i < whole_.size(); ++i)
    if (away[i] < whole + 17) whole = Joined(whole, away[i], 17);
  float found = whole;
  int is = palm;
  for (int f = 0; f < 5; ++f) {
    if (Length(p - middles_[f]) - reaches_[f] > found + 10) continue;
    const int first = f * 3, count = f == 4 ? 2 : 3;
    const float root = fingers_[first].Far(p);
    float shape = root, nearest = root;
    int bone = 0;
    for (int i = 1; i < count; ++i) {
      const float own = fingers_[first + i].Far(p);
      shape = Joined(shape, own, 4);
      if (own < nearest) nearest = own, bone = i;
    }
    const float rooted = std::min(Joined(whole, root, f == 4 ? 9 : 7), shape);
    if (rooted >= found) continue;
    found = rooted;
    if (shape < whole + 1.5f) is = (f + 1) * 10 + bone;
  }
  if (cloth < found) found = cloth, is = piece;
  if (part) *part = is;
  return found;
}

// The cuff, and the sleeve with a few large folds: each lies on one side, bends round the arm and runs out.
float LargeHand::Cloth(V p, int* part) const {
  const float along = Dot(p, back_), beside = Dot(p, beside_) / 1.12f, above = Dot(p, above_);
  const float round = std::sqrt(beside * beside + above * above) + 1e-3f;
  const auto ring = [&](float start, float end, float radius, float soft) {
    const float out = round - radius + soft, past = std::max(start - along, along - end) + soft;
    const float a = std::max(out, 0.f), b = std::max(past, 0.f);
    return std::min(std::max(out, past), 0.f) + std::sqrt(a * a + b * b) - soft;
  };
  const float own = ring(16, 48, wide_ + 1.5f, 2.5f);
  float wide = wide_ + 6 + .1f * std::max(along - 40, 0.f);
  const float c = beside / round, s = above / round;
  static const std::array folds{Fold(74, 50, 10, 1.1f),  Fold(122, 170, 12, 1.1f), Fold(180, 290, 14, 1.1f),
                                Fold(252, 50, 17, 1.1f), Fold(335, 170, 19, 1.1f), Fold(430, 290, 22, 1.1f)};
  for (const Fold& fold : folds) wide += fold.Raised(along, c, s);
  const float outer = ring(38, arm_ + 60, wide, 4) * .8f;
  if (part) *part = outer < own ? sleeve : cuff;
  return std::min(own, outer);
}

Finish LargeHand::LookAtCloth(V p, V, int part) const {
  Finish look;
  look.ink = {38, 24, 20}, look.dye = part == cuff ? &cuff_ : &sleeve_;
  const float along = Dot(p, back_);
  if (part == sleeve) {  // a hem, and the cloth's thread
    look.line = .45f * Line((along - 50) * 1.6f, .3f);
    look.light = .05f * Noise(p * 1.4f) + .04f * Noise(p * .25f);
  } else {
    look.line = .3f * Line((along - 20) * 1.6f, .2f);
  }
  return look;
}

// Sinews fan out under the skin to his knuckles, which are red, with a few wrinkles.
void LargeHand::LookAtBack(Finish& look, V p, float seen) const {
  if (seen <= 0) return;
  for (int finger = 0; finger < 4; ++finger) {
    const V knuckle = bones_[finger * 3].start, away = p - knuckle;
    const float along = (p.x - 10) / (knuckle.x - 10), off = p.y - knuckle.y * Mixed(.42f, 1.f, along);
    const float taut = seen * Soft((along - .2f) / .5f) * Soft((1 - along) / .2f);
    look.light += taut * (.11f * Bell(off / 2.4f) - .1f * Bell((off + 5) / 2.6f));
    const float near = Bell(away.x / 9) * Bell(away.y / 7);
    look.flush += .5f * seen * near, look.light += .1f * seen * near;
    for (const float at : {-3.2f, 0.f, 3.f})
      look.line = std::max(look.line, .4f * seen * Clamp(1.6f - std::abs(away.y) / 3.6f) *
                                          Line((away.x - at + .02f * at * away.y * away.y) * 2.2f, .1f));
  }
}

Finish LargeHand::Look(V p, V normal, int part) const {
  if (part >= cuff) return LookAtCloth(p, normal, part);
  Finish look;
  look.dye = &skin_, look.ink = ink_;
  look.light = is_leather_ ? -.1f : is_glove_ ? 0 : .11f;
  look.gloss = is_leather_ ? .8f : is_glove_ ? .06f : .2f;
  if (!is_glove_) look.flush = .04f + .2f * Noise(p * .06f);
  if (part == palm) {
    if (is_glove_) {  // three darts on its back, each between two rows of stitches, and a hem
      if (p.z > 4 && p.x > 26 && p.x < 74) {
        float off = 99;
        for (const float middle : {19.f, -1.f, -22.f})
          off = std::min(off, std::abs(p.y - middle * (.55f + .45f * p.x / 80)));
        const float ends = Clamp(std::min(p.x - 26, 74 - p.x) / 3);
        look.line = .8f * ends * Clamp(1.3f - off * 1.2f);
        look.light += ends * .14f * Bell((off - 1.8f) * 1.4f);
        if (std::fmod(p.x, 5.2f) < 3) look.light += .5f * ends * Clamp(1 - std::abs(off - 2.9f) * 2);
      }
      look.line = std::max(look.line, .7f * Line((p.x - 4) * 2, .3f));
      if (std::fmod(std::atan2(p.z, p.y) * 24 + 200, 5.2f) < 3)
        look.light += .5f * Line((p.x - 7.5f) * 2, .3f);
    } else if (Dot(normal, {0, 0, -1}) > .3f) {  // three lines in its palm
      const float x = p.x / 90, ball = std::hypot((p.x - 22) / 62, (p.y - 44) / 38);
      const float lines =
          std::max({.32f * Clamp(1.2f - std::abs(ball - 1) * 60) * Clamp((p.x - 12) / 30),
                    .34f * Line((p.y - 24 + 46 * (1 - x) * (1.2f - x)) * 1.5f, .2f) * Clamp((p.x - 40) / 24) *
                        Clamp((84 - p.x) / 6),
                    .34f * Line((p.x - 76 + .006f * (p.y + 34) * (p.y + 34) * -.5f) * 1.5f, .2f) *
                        Clamp((p.y + 42) / 8) * Clamp((14 - p.y) / 10)});
      look.line = lines;
    } else {
      LookAtBack(look, p, Clamp(normal.z * 2 - .5f));
    }
  } else {
    const int finger = part / 10 - 1, own = part % 10, bone = own + (finger == 4);
    const Bone& b = bones_[finger * 3 + own];
    const V away = p - b.start;
    const float wide = Mixed(b.first, b.last, Clamp(Dot(away, b.along) / b.length));
    const float x = Dot(away, b.along), y = Dot(away, Cross(b.back, b.along)) / wide,
                z = Dot(away, b.back) / wide;
    if (bone == 2 && !is_glove_) {
      look.flush += .35f * Soft(x / b.length);
      const float u = (x - b.length * .86f) / (b.last * 1.22f), v = y / .74f;
      const float edge = 1 - std::pow(std::abs(u), 2.6f) - std::pow(std::abs(v), 2.6f);
      if (z > 0 && edge > -.1f) {
        const float seen = Clamp(edge * 7);
        look.ink = Mixed(ink_, nail_, seen), look.line = Mixed(.55f, .55f, seen) * Clamp((edge + .1f) * 12);
        look.gloss = Mixed(look.gloss, .6f, seen);
        return look;
      }
    }
    if (own || finger == 4) {  // wrinkles over each joint, deeper on the inner side
      for (const float off : {-3.4f, -.9f, 1.7f}) {
        const float bow = off * (1 - .5f * y * y), strong = z > 0 ? (off == -.9f ? .7f : .42f) : .45f;
        look.line = std::max(look.line, strong * Clamp(1.15f - std::abs(y)) * Clamp(std::abs(z) * 2 - .5f) *
                                            Line((x - bow) * 2.4f, .1f));
        look.light += .1f * Clamp(1 - std::abs(y)) * Bell((x - bow - .9f) * 1.6f);
      }
      if (!is_glove_) look.flush += .35f * Bell(x / 7) * Clamp(z);
    }
    if (is_glove_) {  // a seam along each side
      look.line = std::max(look.line, .4f * Line((z + .12f) * wide * 2, .2f));
      look.light += .12f * Bell(((z + .12f) * wide - 1.2f) * 1.5f);
    }
  }
  if (is_leather_) look.light += .06f * Noise(p * 1.3f) + .05f * Noise(p * .5f);
  return look;
}
