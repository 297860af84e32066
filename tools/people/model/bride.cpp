/*
 * Describes a veiled figure by the distance from any point to her surface. The constructor works
 * out three tables once: the veil's outline row by row, its folds round her, and the roses of the
 * wreath; the const methods only read them. Far() turns the point into the head's own axes for the
 * face and the wreath, while Cloth() turns the same point by the body, so head and body can look
 * different ways. It then joins face and veil softly, takes the nearer of that and the wreath, and
 * reports which part it was. Look() adds dye, gloss and how far she has dissolved.
 */
#include "bride.h"

namespace {

// Height, half as wide, half as deep, its middle, and how deep its folds are
constexpr std::array<float, 5> outline[] = {
    {-1500, 330, 250, -40, 44}, {-1300, 290, 216, -36, 36}, {-1050, 246, 180, -30, 28},
    {-820, 204, 150, -20, 20},  {-640, 172, 128, -14, 14},  {-500, 182, 130, -14, 14},
    {-330, 190, 126, -18, 14},  {-260, 176, 115, -20, 12},  {-200, 138, 96, -30, 9},
    {-140, 104, 74, -44, 6.5f}, {-80, 90, 62, -56, 4.4f},   {-20, 86, 62, -56, 2.6f},
    {40, 84, 84, -30, 1.3f},    {80, 70, 78, -20, .6f},     {140, 40, 50, -20, 0}};
constexpr int corners = int(std::size(outline));
// These repeat the first and last height of the outline. The tables are spread evenly between
// them, and Waves() and Cloth() turn a height into a row with them, so they must change together.
constexpr float low = -1500, high = 140;

// How many there are round her, where they begin, how deep they are, and how they wander
constexpr struct {
  // `number` must be whole: the angle jumps from pi to -pi at one side of her, and a broken number
  // of folds would leave a step there.
  float number, begins, deep, lean, other;
} veil_folds[] = {{4, 5.92f, .8f, .02f, 6.13f}, {7, .51f, 1, .21f, 2.36f},    {10, 5.04f, .9f, -.65f, 5.47f},
                  {13, 3.42f, .9f, .8f, 3},     {17, 2.7f, .6f, .58f, 6.18f}, {22, 2.32f, .5f, .94f, 5.83f},
                  {29, 1.12f, .3f, .22f, 4.43f}};
// Over her face: where they begin, how they lean and bow, how high they are
constexpr std::array<float, 4> pleats[] = {{-46, .05f, .0012f, 2.2f}, {-30, .1f, .0016f, 1.4f},
                                           {-12, .06f, .0009f, 1.7f}, {9, -.05f, -.001f, 1.2f},
                                           {26, -.1f, -.0014f, 2},    {44, -.06f, -.0012f, 1.6f}};

// What a curve through all corners does between two of them, without a wave of its own.
float Between(int column, float y) {
  // Stops one short of the end so that i + 1 exists. For y = -700 it finds i = 3, the stretch from
  // -820 to -640, and t becomes 120 / 180 = .67.
  int i = 0;
  while (i < corners - 2 && outline[i + 1][0] < y) ++i;
  const auto slope = [&](int k) {
    return (outline[k + 1][column] - outline[k][column]) / (outline[k + 1][0] - outline[k][0]);
  };
  // The slope at a corner is the harmonic mean of its neighbours, and 0 where they differ in sign.
  // Her width at -640 falls at .18 before and grows at .07 after, so the curve is level there and
  // never dips below 172.
  const auto at = [&](int k) {
    if (k == 0 || k == corners - 1) return k ? slope(k - 1) : slope(0);
    const float a = slope(k - 1), b = slope(k);
    return a * b > 0 ? 2 * a * b / (a + b) : 0;
  };
  const float wide = outline[i + 1][0] - outline[i][0], t = Clamp((y - outline[i][0]) / wide), r = 1 - t;
  // The second term holds t * r, which is 0 at both ends, so the curve goes exactly through the
  // table and the slopes shape only what lies between.
  return Mixed(outline[i][column], outline[i + 1][column], t * t * (3 - 2 * t)) +
         wide * t * r * (at(i) * r - at(i + 1) * t);
}

// Cuts b out of a: a is turned inside out, joined with b and turned back, so the edge of the cut
// is as soft as a joint.
float Without(float a, float b, float soft) { return -Joined(-a, b, soft); }

// An estimate, exact for a sphere away from its middle: with sides of 10 and a point 20 away, far
// is 2 and 2 * 1 / .2 gives 10. The tiny addend keeps the middle from dividing by zero.
float Ball(V p, V middle, V sides) {
  const V q = {(p.x - middle.x) / sides.x, (p.y - middle.y) / sides.y, (p.z - middle.z) / sides.z};
  const float far = Length(q);
  return far * (far - 1) / (Length({q.x / sides.x, q.y / sides.y, q.z / sides.z}) + 1e-9f);
}

float Head(V p) {
  float d = Joined(Ball(p, {0, 24, -16}, {72, 84, 90}), Ball(p, {0, -34, 14}, {57, 80, 64}), 30);
  // The features below all sit on the front, so points far off or behind need only the two large
  // balls.
  if (d > 40 || p.z < 0) return d;
  d = Joined(d, Ball(p, {0, -95, 44}, {19, 17, 20}), 30);   // her chin
  const V q{std::abs(p.x), p.y, p.z};                       // both halves are alike
  d = Joined(d, Ball(q, {37, -28, 42}, {20, 17, 22}), 34);  // a cheekbone and a brow
  d = Joined(d, Cone({8, 19, 74}, {40, 23, 54}, 7, 6).Far(q), 18);
  // The socket has to be cut before the lid is put into it, or the cut would take the lid away
  // too.
  d = Without(d, Ball(q, {29, 0, 84}, {19, 13, 17}), 14);  // a shut eye in its socket, with lashes
  d = Joined(d, Ball(q, {29, -1, 58}, {15, 12.5f, 15}), 5);
  d = Joined(d, Cone({16, -8, 70}, {42, -7, 62}, 1.8f, 1.6f).Far(q), 3);
  d = Joined(Joined(d, Cone({0, 14, 73}, {0, -32, 90}, 4.8f, 5.6f).Far(p), 10),
             Ball(p, {0, -33, 91}, {7.5f, 6.5f, 8}), 6);  // her nose
  d = Joined(d, Ball(q, {8.5f, -35, 82}, {5, 5, 7}), 5);
  d = Joined(d, Ball(p, {0, -62, 62}, {22, 15, 18}), 14);  // her mouth
  d = Joined(d, Cone({3, -57.5f, 80}, {17, -61.5f, 71}, 3.6f, 1.6f).Far(q), 5);
  // The lower lip comes first and the thin groove between the lips last, so that nothing fills it
  // again.
  return Without(Joined(d, Ball(p, {0, -67.5f, 76}, {12, 4.6f, 6}), 6),
                 Cone({-17, -62.5f, 80}, {17, -62.5f, 80}, 1.2f, 1.2f).Far(p), 3);
}

// So that Seen() tells where a point lies in what is turned.
Eye TurnedBack(V looks) {
  const float a = Rad(looks.x), b = Rad(looks.y), c = Rad(looks.z);
  // Turns about y, then x, then z. Turns do not commute, so another order would give another pose
  // for the same three angles.
  const auto real = [&](V p) {
    p = {std::cos(a) * p.x + std::sin(a) * p.z, p.y, std::cos(a) * p.z - std::sin(a) * p.x};
    p = {p.x, std::cos(b) * p.y - std::sin(b) * p.z, std::sin(b) * p.y + std::cos(b) * p.z};
    return V{std::cos(c) * p.x - std::sin(c) * p.y, std::sin(c) * p.x + std::cos(c) * p.y, p.z};
  };
  return {real({1, 0, 0}), real({0, 1, 0}), real({0, 0, 1})};
}

}  // namespace

Bride::Bride(V looks, float stands, float blows, const Ramp& dye)
    : head_(TurnedBack(looks)), body_(TurnedBack({stands, 0, 0})), blows_(blows), dye_(dye) {
  for (int row = 0; row < rows; ++row) {
    const float y = Mixed(low, high, float(row) / (rows - 1));
    shapes_.push_back({Between(1, y), Between(2, y), Between(3, y), Between(4, y)});
    for (int column = 0; column < columns; ++column) {
      // From -pi up to one step short of pi: the last column is a neighbour of the first, and
      // Waves() wraps from one to the other.
      const float around = (float(column) / columns - .5f) * 6.2831853f;
      float waves = 0;
      for (const auto& fold : veil_folds) {
        // `lean` shifts a fold sideways with the height. The cube added below sharpens it: a wave
        // of 1 becomes 1.35, one of .5 only .54.
        const float wave = std::sin(fold.number * around + fold.begins +
                                    .6f * fold.lean * std::sin(y / 90 + fold.other) + fold.lean * y / 160);
        waves += fold.deep * (wave + .35f * wave * wave * wave) *
                 (.65f + .35f * std::sin(2 * around + y / 130 + fold.other));
      }
      waves_.push_back(waves);
    }
  }
  for (int i = 0; i < 13; ++i) {
    // Thirteen roses, 21 degrees apart, run from -32 to 220 degrees. The gap left is at negative
    // z, at the back of her head.
    const float angle = Rad(-32 + float(i) * 21), c = std::cos(angle), s = std::sin(angle),
                up = std::array{0.f, 4.f, -4.f, 2.f}[i % 4];
    const V out = Unit({c + .12f * std::sin(float(i) * 9), .22f, s}), aside = Unit(Cross({0, 1, 0}, out));
    roses_.push_back({{84 * c, 60 + 8 * s + up, 92 * s - 10},
                      out,
                      aside,
                      Cross(out, aside),
                      std::array{15.f, 20.f, 16.5f, 18.5f}[i % 4],
                      float(i)});
  }
}

float Bride::Waves(float around, float y) const {
  // The 1.001 holds the row below 399, so that the row above it is still in the table. The same is
  // done in Cloth().
  const float row = Clamp((y - low) / (high - low)) * (rows - 1.001f),
              column = (around / 6.2831853f + .5f) * columns;
  const int r = int(row), c = int(column) % columns, next = (c + 1) % columns;
  const float u = column - std::floor(column), v = row - float(r);
  const float *here = &waves_[size_t(r) * columns], *above = here + columns;
  return Mixed(Mixed(here[c], here[next], u), Mixed(above[c], above[next], u), v);
}

// Her veil, which hangs, and under it her folded hands.
float Bride::Cloth(V p) const {
  p = body_.Seen(p);
  const float row = Clamp((p.y - low) / (high - low)) * (rows - 1.001f), part = row - std::floor(row);
  const Shape &a = shapes_[size_t(row)], &b = shapes_[size_t(row) + 1];
  const float wide = Mixed(a.wide, b.wide, part), deep = Mixed(a.deep, b.deep, part),
              z = p.z - Mixed(a.middle, b.middle, part);
  const float below = std::max(40 - p.y, 0.f);
  // The point is shifted, not the veil. The shift is 0 from 40 upwards and grows with the square
  // of the depth below: 1000 below, the first term is 85.
  const float x = p.x + blows_ * (.000085f * below * below + 26 * std::sin(std::max(-p.y - 200, 0.f) / 420));
  const float round = std::sqrt(x * x / (wide * wide) + z * z / (deep * deep));
  // Going by the smaller half axis, this does not exceed the true distance to a level oval; it
  // falls short along the wider one.
  float d = (round - 1) * std::min(wide, deep);
  if (d < 90) d -= .42f * Mixed(a.fold, b.fold, part) * Waves(std::atan2(z / deep, x / wide), p.y);
  if (p.y < -120 && p.y > -880)
    for (const float side : {-1.f, 1.f})
      d = Joined(d, Cone({side * 122, -410, 20}, {side * 12, -548, 128}, 38, 24).Far(p), 74);
  // The body's cloth is cut off at 70, and the ball closes it over her head.
  return Joined(std::max(d, p.y - 70), Ball(p, {0, 26, -20}, {80, 84, 98}), 26);
}

float Bride::Wreath(V p) const {
  const float ring = std::abs(p.y - 60) - 34;
  if (ring > 12) return ring;
  float found = 1e3f;
  for (const Rose& rose : roses_) {
    const V away = p - rose.at;
    const float far = Length(away);
    // The largest rose reaches 20 * 1.06 and some 3 for its petals, all within 32, so from afar a
    // ball of that size is near enough and the petals are spared.
    if (far > 44) {
      found = std::min(found, far - 32);
      continue;
    }
    const float x = Dot(away, rose.aside), y = Dot(away, rose.up), z = Dot(away, rose.out),
                round = std::sqrt(x * x + y * y), turn = std::atan2(y, x);
    // The first term winds: one turn further round moves its crest about 10 outwards, as 6.28 /
    // .62. Towards the middle, where the angle means nothing, the petals are faded out below.
    const float petals =
        2.2f * std::sin(round * .62f - turn + .5f * std::sin(3 * turn + rose.turn) + rose.turn) +
        .9f * std::cos(5 * turn + rose.turn);
    found = std::min(
        found,
        (std::sqrt(round * round + 1.44f * z * z) - rose.size * 1.06f + petals * Clamp(round / 6)) * .7f);
  }
  return found;
}

float Bride::Far(V p, int* part) const {
  if (part) *part = veil;
  const V own = head_.Seen(p);
  const float cloth = Cloth(p);
  // Below her head only the veil is left. Its distance is shortened from .7 at -600 to .5 at
  // -1200.
  if (own.y < -260) return cloth * Mixed(.7f, .5f, Clamp((-600 - p.y) / 600));  // deep folds are steep
  const float around = std::atan2(own.z + 18, own.x);
  const float gathered =
      (1.5f * std::sin(15 * around + 1) + 1.1f * std::sin(23 * around)) * Clamp((own.y - 52) / 16);
  float over = 0;
  if (own.z > 0 && own.y < 62)
    for (const auto& [begins, lean, bow, raised] : pleats) {
      // How far the point lies beside the pleat, whose line is a parabola in the height. Each gets
      // a ridge and, 7 beside it, a shallow furrow.
      const float off = own.x - begins - lean * (own.y - 40) - bow * (own.y - 40) * (own.y - 40);
      over += .26f * raised * (Bell(off / 3.6f) - .5f * Bell((off - 7) / 5)) * Clamp((62 - own.y) / 70);
    }
  const float face = Head(own) - 1 - over - gathered * Clamp((118 - own.y) / 60);
  const float veiled = Joined(face, (cloth - .9f * gathered * Clamp((124 - own.y) / 60)) * .7f, 18),
              roses = Wreath(own);
  if (part && roses < veiled) *part = wreath;
  return std::min(veiled, roses);
}

Finish Bride::Look(V p, V, int) const {
  Finish look;
  // With gone = -500 and fades = -300 a point at -400 is half seen. While both are equal, the .1
  // prevents a division by zero.
  look.dye = &dye_, look.gloss = .3f, look.seen = Clamp((p.y - gone) / (fades - gone + .1f));
  return look;
}
