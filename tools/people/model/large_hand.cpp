/*
 * Models one hand seen from near as a distance to its surface and a look for each part of it. The
 * constructor lays the finger bones, then the thumb, which may have to find its place on a finger,
 * then the palm, the wrist and the balls round the fingers. Far() joins these shapes and numbers
 * the part it met; Look() takes that number apart again to find the bone and draws skin, glove,
 * nail or cloth on it. All of them count on the order of bones_: three for each finger, then two
 * for the thumb.
 */
#include "large_hand.h"

namespace {

// Four widths for three bones: each ends as thick as the next begins, so the joints show no step.
constexpr float thick[][4] = {
    {10.6f, 9.8f, 8.8f, 7.5f}, {11, 10.1f, 9.1f, 7.7f}, {10.5f, 9.6f, 8.6f, 7.3f}, {9.6f, 8.5f, 7.7f, 6.7f}};
constexpr V thumb_root{20, 22, -8};
constexpr float thumb_bones[] = {46, 33, 26}, thumb_thick[] = {14, 12, 10.8f, 8.8f};
constexpr std::array names{"index", "middle", "ring", "little"};

// Finds the angles of the thumb's bones with the least strain, from a few beginnings.
template <typename Strains>
std::array<float, 6> Relaxed(const std::array<float, 6>& easy, const Strains& strains) {
  std::array<float, 6> best = easy;
  float least = 1e9f;
  // One beginning could end in a poor hollow, so three are tried, with all angles shifted alike,
  // and the best end is kept.
  for (const float shift : {0.f, 12.f, -12.f}) {
    std::array<float, 6> at = easy;
    for (float& angle : at) angle += shift;
    const auto sum = [&](const std::array<float, 6>& angles) {
      float all = 0;
      for (const float one : strains(angles)) all += one * one;
      return all;
    };
    // A damped least squares search. A step that helps cuts the damping to .3 of itself, one that
    // fails makes it four times as large and so the next step shorter. From .01, 14 failures in a
    // row pass 1e6 and end the run.
    float now = sum(at), damped = 1e-2f;
    for (int i = 0; i < 200 && damped < 1e6f; ++i) {
      const auto here = strains(at);
      // How much each strain changes per degree, measured by moving one angle by .05. There is
      // room for 11 strains, so a caller may not return more.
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
        // Enlarging the diagonal shortens the step. It must not be 0, as it is divided by below;
        // the pull towards `easy` in Bend() sees to that, as each angle has a strain of its own.
        m[a][a] *= 1 + damped;
      }
      // Clears every column outside the diagonal, so each angle can be read off with one division.
      // Rows are not exchanged.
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
  // Fills all places by repeating the last cone, because Far() works through a fixed number of
  // them. `all` may not be empty, and cones beyond `most` are dropped; the constructor makes nine.
  for (size_t i = 0; i < most; ++i) {
    const Cone& one = all[std::min(i, all.size() - 1)];
    x[i] = one.start.x, y[i] = one.start.y, z[i] = one.start.z, along[i] = one.way.x, aside[i] = one.way.y,
    up[i] = one.way.z, part[i] = one.part, first[i] = one.first, more[i] = one.more;
  }
}

LargeHand::LargeHand(const Person& person, const Piece& said) {
  const Posture& posture = PostureOf(said);
  const Piece &own = person.Get("large_hand"), &coat = person.Get("large_sleeve");
  const float plump = own("plump", 1), size = own("fingers", 1);
  // No length of sleeve means neither sleeve nor cuff, as Far() asks for arm_ > 0. However thin
  // the hand, the wrist counts as at least .95 plump.
  arm_ = said("sleeve") / 2, wide_ = 27 * std::max(plump, .95f);
  skin_ = own.Dye(""), cuff_ = own.Dye("cuff"), sleeve_ = coat.Dye(""), ink_ = own.Colour("ink");
  is_glove_ = !own.Has("nail"), is_leather_ = own.Has("leather"), nail_ = own.Colour("nail");
  own.CheckWords();
  for (int f = 0; f < 4; ++f) {
    std::array<float, 4> joints = posture.fingers[f];
    // The posture's angle is passed along as the value for a joint of which nothing is said.
    for (size_t joint = 0; joint < joints.size(); ++joint)
      joints[joint] = said(names[f], joints[joint], joint);
    const auto bent = Bent(f, joints, posture.fold, size);
    const V at = bent[0].start;
    // One cone of the palm for each finger, starting at .42 of its knuckle's y. LookAtBack() lets
    // the sinews run along the same lines.
    whole_.emplace_back(V{10, at.y * .42f, -1}, at - V{4, 0, 1}, 13.5f * plump,
                        (f == 3 ? 11.6f : 12.6f) * plump);
    for (int bone = 0; bone < 3; ++bone)
      bones_.push_back({bent[bone], thick[f][bone] * plump, thick[f][bone + 1] * plump});
  }
  // Only now, since Bend() looks up the finger bone the thumb lies on. The gap is halved: a gap of
  // 4 leaves 2 for it.
  const Thumb bent = Bend(posture, said("gap", 4) / 2, plump, size);
  V at = thumb_root;
  for (int bone = 0; bone < 3; ++bone) {
    // The first bone belongs to the palm and keeps its length whatever the size of the fingers.
    // Bend() reckons in the same way, else the thumb would miss its place.
    const V way = bent.ways[bone], end = at + way * (thumb_bones[bone] * (bone ? size : 1));
    const float first = thumb_thick[bone] * plump, last = thumb_thick[bone + 1] * plump;
    if (bone) {
      // What runs along the bone is taken out of the nail's direction, so that the back stands
      // square to it. The two must therefore not be parallel.
      bones_.push_back(
          {{at, way, Unit(bent.nail - way * Dot(bent.nail, way)), Length(end - at)}, first, last});
    } else {
      whole_.emplace_back(at, end - way * 4, 15 * plump, 12.4f * plump);
      whole_.emplace_back(V{22, 16, -10}, end * .55f + V{50, 22, -8} * .45f, 15 * plump, 11 * plump);
    }
    at = end;
  }
  for (const Bone& bone : bones_)
    fingers_.push_back(
        {{bone.start, bone.start + bone.along * bone.length, bone.first, bone.last}, bone.back});
  // A ball round each finger, about the middle between its root and its tip, lets Far() skip it
  // cheaply. The thicker end of each bone is added to its reach.
  for (int f = 0; f < 5; ++f) {
    const int last = f == 4 ? 13 : f * 3 + 2;
    const V tip = bones_[last].start + bones_[last].along * bones_[last].length, root = bones_[f * 3].start;
    middles_[f] = Mixed(root, tip, .5f), reaches_[f] = 0;
    for (int i = f * 3; i <= last; ++i)
      for (const V end : {bones_[i].start, bones_[i].start + bones_[i].along * bones_[i].length})
        reaches_[f] = std::max(reaches_[f], Length(end - middles_[f]) + bones_[i].first);
  }
  // Without a bone to lie on, the hand holds things midway between the tips of middle finger and
  // thumb, or at the middle fingertip if it reaches out. Otherwise Bend() has set this already.
  if (!posture.lies) held_ = (Tip(1) + Tip(posture.reaches_out ? 1 : 4)) * .5f;
  whole_.emplace_back(V{14, -22, -8}, V{62, -32, -9}, 12.5f * plump, 11 * plump);
  // The axes of the forearm. With a straight wrist back_ is -x, beside_ is -y and above_ is z. A
  // wrist bent by 90 degrees below would leave nothing to make beside_ from.
  back_ = Direction(180 - said("wrist", 0, 1), said("wrist", 0)), beside_ = Unit(Cross({0, 0, 1}, back_)),
  above_ = Cross(back_, beside_);
  for (const float y : {-9.f, 9.f})
    whole_.emplace_back(V{4, y, 0}, V{4, y, 0} + back_ * 62, 15 * plump, 15.5f * plump);
  // Comes last, as it copies whole_ and would not notice a cone added later.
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
    // Where along the cone the nearest point lies, from 0 at its start to 1 at its end; the
    // thickness there follows from `more`.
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
  // `middle` is 0 at both ends and 1 halfway. There the bone is .965 of its width on the back and
  // 1.115 on the inner side, while at the joints it is 1.02 all round. The .1 keeps a point on the
  // axis from dividing by zero.
  return far - wide * (1.02f + middle * (.02f - .075f * Dot(out, back) / (far + .1f)));
}

std::vector<V> LargeHand::Ends() const {
  std::vector<V> ends;
  // These are ends of axes, without the thickness of the flesh round them. Only the corners of the
  // sleeve lie at its outside.
  for (const Cone& cone : whole_) ends.push_back(cone.start), ends.push_back(cone.start + cone.way);
  for (const Bone& bone : bones_)
    ends.push_back(bone.start), ends.push_back(bone.start + bone.along * bone.length);
  if (arm_ > 0)
    for (const V side : {beside_, -beside_, above_, -above_})
      ends.push_back(back_ * arm_ + side * (wide_ + .1f * arm_));
  return ends;
}

// Where the thumb's bones lead, and where its nail looks.
LargeHand::Thumb LargeHand::Bend(const Posture& posture, float gap, float plump, float size) {
  // The thumb follows the posture's own angles, and held_ is left to the constructor.
  if (!posture.lies) {
    const auto way = [&](int bone) { return Direction(posture.thumb[bone][0], posture.thumb[bone][1]); };
    return {{way(0), way(1), way(2)}, Unit({0, .75f, .65f})};
  }
  const Posture::Lies& lies = *posture.lies;
  const Bone& bone = bones_[lies.finger * 3 + lies.bone];
  const V on = bone.start + bone.along * (bone.length * lies.part),
          away = lies.is_on_back ? bone.back : -bone.back;
  held_ = on + away * (bone.last + gap / 2);
  // The thumb then touches the finger with no gap, and the held thing sits at the mean of the
  // three joints of the middle finger.
  if (lies.is_on_back)  // its fingers close round what it holds
    gap = 0, held_ = (bones_[3].start + bones_[4].start + bones_[5].start) * (1 / 3.f);
  // Where the axis of the thumb's last bone must pass: outside the finger's flesh, the gap and its
  // own. At .62 of that bone it is 10.8 - .62 * 2, about 9.6 thick.
  const V wanted = on + away * (bone.last + gap + 9.6f * plump);
  const std::array<float, 6> easy = {42, 44, 14, 46, -2, 40};
  const auto ways = [](const std::array<float, 6>& angles) {
    return std::array{Direction(angles[0], angles[1]), Direction(angles[2], angles[3]),
                      Direction(angles[4], angles[5])};
  };
  const auto found = ways(Relaxed(easy, [&](const std::array<float, 6>& angles) {
    const auto bent = ways(angles);
    // The first three strains are how far, on each axis, the point at .62 of the last bone misses
    // its goal.
    const V off = thumb_root + bent[0] * thumb_bones[0] + bent[1] * (thumb_bones[1] * size) +
                  bent[2] * (thumb_bones[2] * size * .62f) - wanted;
    std::array<float, 11> all = {off.x, off.y, off.z};
    // Squared, .10954 is .012: an angle 10 degrees from its easy one costs 1.2, about as much as
    // missing the goal by 1.1. So the thumb arrives almost exactly, in the easiest way.
    for (int i = 0; i < 6; ++i) all[3 + i] = .10954f * (angles[i] - easy[i]);
    // Two bones may bend by 62 degrees against each other for nothing; at 72 the strain is 10 and
    // costs 100. The clamp keeps a rounding error from leaving the range of acos.
    for (int i = 0; i < 2; ++i)
      all[9 + i] = std::max(0.f, std::acos(Clamp(Dot(bent[i], bent[i + 1]), -1, 1)) * 57.29578f - 62);
    return all;
  }));
  return {{found[0], found[1], found[2]}, away};
}

float LargeHand::Far(V p, int* part) const {
  int piece = cuff;
  const float cloth = arm_ > 0 ? Cloth(p, part ? &piece : nullptr) : 1e9f;
  // The hand is taken to lie within 150 of this point. If even that ball is farther away than the
  // cloth, the flesh need not be reckoned.
  if (Length(p - V{45, 0, -10}) - 150 > cloth) {  // far up the sleeve
    if (part) *part = piece;
    return cloth;
  }
  const auto away = flesh_.Far(p);
  float whole = away[0];
  // Goes only to the size of whole_, as the places after it repeat the last cone, which must not
  // be joined twice.
  for (size_t i = 1; i < whole_.size(); ++i)
    if (away[i] < whole + 17) whole = Joined(whole, away[i], 17);
  float found = whole;
  int is = palm;
  for (int f = 0; f < 5; ++f) {
    // The 10 leaves room for the soft joint at the root, which is up to 9 wide: a finger just
    // behind the palm's surface can still change it.
    if (Length(p - middles_[f]) - reaches_[f] > found + 10) continue;
    const int first = f * 3, count = f == 4 ? 2 : 3;
    const float root = fingers_[first].Far(p);
    float shape = root, nearest = root;
    int bone = 0;
    for (int i = 1; i < count; ++i) {
      const float own = fingers_[first + i].Far(p);
      shape = Joined(shape, own, 4);
      // The joined shape no longer tells which bone is meant, so the nearest single one is
      // remembered for the part's number.
      if (own < nearest) nearest = own, bone = i;
    }
    // Only the first bone melts into the palm. The others are taken with a plain minimum, so a
    // bent fingertip rests on the palm without growing into it.
    const float rooted = std::min(Joined(whole, root, f == 4 ? 9 : 7), shape);
    if (rooted >= found) continue;
    found = rooted;
    // Tens give the finger and ones the bone: the second bone of the ring finger is 31, the thumb
    // has 50 and 51. In the soft root the palm keeps its number until the finger is clearly there.
    // Look() takes numbers from `cuff` on as cloth, so that must stay above 51.
    if (shape < whole + 1.5f) is = (f + 1) * 10 + bone;
  }
  if (cloth < found) found = cloth, is = piece;
  if (part) *part = is;
  return found;
}

// The cuff, and the sleeve with a few large folds: each lies on one side, bends round the arm and runs out.
float LargeHand::Cloth(V p, int* part) const {
  const float along = Dot(p, back_), beside = Dot(p, beside_) / 1.12f, above = Dot(p, above_);
  // The small addend lets the axis of the arm be divided by below.
  const float round = std::sqrt(beside * beside + above * above) + 1e-3f;
  // A cylinder with edges rounded by `soft`. Halfway along the cuff, a point 10 outside the radius
  // has out = 12.5 and past below 0, which gives 12.5 - 2.5 = 10.
  const auto ring = [&](float start, float end, float radius, float soft) {
    const float out = round - radius + soft, past = std::max(start - along, along - end) + soft;
    const float a = std::max(out, 0.f), b = std::max(past, 0.f);
    return std::min(std::max(out, past), 0.f) + std::sqrt(a * a + b * b) - soft;
  };
  const float own = ring(16, 48, wide_ + 1.5f, 2.5f);
  // From 40 on the sleeve widens by a tenth: at 140 it is 10 wider. Ends() puts its corners by the
  // same tenth.
  float wide = wide_ + 6 + .1f * std::max(along - 40, 0.f);
  const float c = beside / round, s = above / round;
  // Made at the first call and shared by all hands, so nothing of a single hand may go into them.
  static const std::array folds{Fold(74, 50, 10, 1.1f),  Fold(122, 170, 12, 1.1f), Fold(180, 290, 14, 1.1f),
                                Fold(252, 50, 17, 1.1f), Fold(335, 170, 19, 1.1f), Fold(430, 290, 22, 1.1f)};
  for (const Fold& fold : folds) wide += fold.Raised(along, c, s);
  const float outer = ring(38, arm_ + 60, wide, 4) * .8f;
  if (part) *part = outer < own ? sleeve : cuff;
  return std::min(own, outer);
}

Finish LargeHand::LookAtCloth(V p, V, int part) const {
  Finish look;
  // The look points to dyes of this hand, so the hand must outlive it.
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
    // 0 near the wrist and 1 at the knuckle. The sinew's y goes from .42 of the knuckle's to the
    // whole of it, and `off` is how far the point lies beside it.
    const float along = (p.x - 10) / (knuckle.x - 10), off = p.y - knuckle.y * Mixed(.42f, 1.f, along);
    const float taut = seen * Soft((along - .2f) / .5f) * Soft((1 - along) / .2f);
    // A light ridge with a dark furrow 5 beside it, on the side of the little finger.
    look.light += taut * (.11f * Bell(off / 2.4f) - .1f * Bell((off + 5) / 2.6f));
    const float near = Bell(away.x / 9) * Bell(away.y / 7);
    look.flush += .5f * seen * near, look.light += .1f * seen * near;
    // The strongest line wins instead of adding up, so wrinkles that meet do not turn black.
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
        // The distance to the nearest dart. As it has no sign, one row of stitches at 2.9 shows on
        // both sides.
        for (const float middle : {19.f, -1.f, -22.f})
          off = std::min(off, std::abs(p.y - middle * (.55f + .45f * p.x / 80)));
        const float ends = Clamp(std::min(p.x - 26, 74 - p.x) / 3);
        look.line = .8f * ends * Clamp(1.3f - off * 1.2f);
        look.light += ends * .14f * Bell((off - 1.8f) * 1.4f);
        if (std::fmod(p.x, 5.2f) < 3) look.light += .5f * ends * Clamp(1 - std::abs(off - 2.9f) * 2);
      }
      look.line = std::max(look.line, .7f * Line((p.x - 4) * 2, .3f));
      // Stitches of 3 with gaps of 2.2 round the hem. The 200 keeps the number above 0: fmod of a
      // negative one is negative, always below 3, and would close the gaps on that side.
      if (std::fmod(std::atan2(p.z, p.y) * 24 + 200, 5.2f) < 3)
        look.light += .5f * Line((p.x - 7.5f) * 2, .3f);
    } else if (Dot(normal, {0, 0, -1}) > .3f) {  // three lines in its palm
      // `ball` is 1 on an oval round the root of the thumb, and the first line is drawn there.
      const float x = p.x / 90, ball = std::hypot((p.x - 22) / 62, (p.y - 44) / 38);
      const float lines =
          std::max({.32f * Clamp(1.2f - std::abs(ball - 1) * 60) * Clamp((p.x - 12) / 30),
                    .34f * Line((p.y - 24 + 46 * (1 - x) * (1.2f - x)) * 1.5f, .2f) * Clamp((p.x - 40) / 24) *
                        Clamp((84 - p.x) / 6),
                    .34f * Line((p.x - 76 + .006f * (p.y + 34) * (p.y + 34) * -.5f) * 1.5f, .2f) *
                        Clamp((p.y + 42) / 8) * Clamp((14 - p.y) / 10)});
      look.line = lines;
    } else {
      // The back's marks begin where the normal's z passes .25 and are full from .75.
      LookAtBack(look, p, Clamp(normal.z * 2 - .5f));
    }
  } else {
    // Takes apart the number from Far(): 31 gives finger 2, bone 1. The thumb has only two bones
    // here, so 1 is added and its last also counts as 2, the one with a nail.
    const int finger = part / 10 - 1, own = part % 10, bone = own + (finger == 4);
    const Bone& b = bones_[finger * 3 + own];
    const V away = p - b.start;
    const float wide = Mixed(b.first, b.last, Clamp(Dot(away, b.along) / b.length));
    // y and z are in parts of the bone's thickness there, so about 1 is the skin whichever finger
    // it is; x stays a length.
    const float x = Dot(away, b.along), y = Dot(away, Cross(b.back, b.along)) / wide,
                z = Dot(away, b.back) / wide;
    if (bone == 2 && !is_glove_) {
      look.flush += .35f * Soft(x / b.length);
      const float u = (x - b.length * .86f) / (b.last * 1.22f), v = y / .74f;
      // 1 in the middle of the nail and 0 on its rim, a rounded rectangle. The band from -.1 to 0
      // draws a line round it in the skin's ink before the nail's colour sets in.
      const float edge = 1 - std::pow(std::abs(u), 2.6f) - std::pow(std::abs(v), 2.6f);
      if (z > 0 && edge > -.1f) {
        const float seen = Clamp(edge * 7);
        look.ink = Mixed(ink_, nail_, seen), look.line = Mixed(.55f, .55f, seen) * Clamp((edge + .1f) * 12);
        look.gloss = Mixed(look.gloss, .6f, seen);
        return look;
      }
    }
    // The first bone of a finger starts at the knuckle, which LookAtBack() draws. That of the
    // thumb starts at a joint and needs wrinkles here.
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
      // Multiplied by `wide` the distance is a length again, so the seam is equally broad on thick
      // and thin bones.
      look.line = std::max(look.line, .4f * Line((z + .12f) * wide * 2, .2f));
      look.light += .12f * Bell(((z + .12f) * wide - 1.2f) * 1.5f);
    }
  }
  if (is_leather_) look.light += .06f * Noise(p * 1.3f) + .05f * Noise(p * .5f);
  return look;
}
