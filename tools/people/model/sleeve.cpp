/*
 * Makes a sleeve from a few joints of the portrait. The constructor turns joints, thickness and
 * outline from portrait units, with y down, into its own, with y up; it builds a tube for the
 * forearm and one for the upper arm, and reads cloth and dusk from the coat. Far joins the tubes,
 * takes the elbow's folds into account and says which part is nearest. Look is given that part,
 * goes back to portrait units for weave and dusk, and hides what lies outside the outline.
 */
#include "sleeve.h"

#include <sstream>

namespace {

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
  // A letter holds until the next one, so more numbers after a C make another curve. Skipping
  // blanks before the test lets the loop end at trailing space.
  for (char kind = 'M'; words >> std::ws, words.good();) {
    if (std::isalpha(words.peek())) words >> kind;
    std::vector<V> corners{at};
    for (int i = 0; i < (kind == 'C' ? 3 : kind == 'Q' ? 2 : 1); ++i) corners.push_back(next());
    for (int step = 1; step <= 10; ++step) {
      std::vector<V> line = corners.size() > 2 ? corners : std::vector<V>{corners.back()};
      // Neighbouring corners are mixed until one point is left, which lies on the curve; a C gives
      // ten points in this way, a straight line only its end.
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
    // Each edge crossed to the right of p flips the answer. The first test leaves out level edges,
    // so b.y - a.y isn't 0 here.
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
float OnThread(float place, float wide) { return Clamp(1.3f - std::abs(place - std::round(place)) * wide); }
float Smooth(float, float) { return 0; }
float Tweed(float x, float y) {
  return .16f * std::max(OnThread(x / 9 - y / 12, 16), OnThread(x / 9 + y / 12, 16));
}
float Twill(float x, float y) { return -.09f * OnThread((x + y) / 7, 8); }
float Wool(float x, float y) {
  const float u = x / 4.5f - std::floor(x / 4.5f);
  return -.12f * OnThread((y - 1 - 14 * u * (1 - u)) / 8, 10);
}

V Joint(const Piece& said, const std::string& name) {
  return {said(name), said(name, 0, 1), said(name, 0, 2)};
}

}  // namespace

float Fold::Raised(float along, float c, float s) const {
  const float facing = c * cos_ + s * sin_, across = s * cos_ - c * sin_;
  if (facing <= -.2f || std::abs(along - at_) > 9 * broad_) return 0;
  // The part with across slants the fold round the tube. Its groove lies where off is 0, and its
  // ridge beside it at 1.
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
  // Far off the folds aren't worked out, and 5 is taken away for what they might raise: 100 from
  // the middle of a tube that is 40 there gives 55.
  if (round > wide + 30) return round - wide - 5;
  for (const Fold& fold : folds_) wide += fold.Raised(along, c, s);
  return round - wide;
}

Sleeve::Sleeve(const Person& person, const Piece& said)
    : unit_(2 * said("size", .35f)), is_upper_(said.Has("upper")) {
  const auto real = [&](V p) { return V{p.x, -p.y, p.z} * (1 / unit_); };
  const V wrist = Joint(said, "wrist"), elbow = Joint(said, "elbow");
  // Holds when no talk_shoulder_ piece is said: 90 above the elbow, and 20 to the side that leads
  // away from the wrist.
  V shoulder{elbow.x + (elbow.x > wrist.x ? 20.f : -20.f), elbow.y - 90, 0};
  for (const Piece& own : person.pieces)
    if (own.kind.starts_with("talk_shoulder_") && said.Has(own.kind.substr(14))) {
      shoulder = Joint(own, "at");
      kept_ = Curve(own.At("outline").path, unit_), seam_ = Curve(own.At("seam").path, unit_);
      has_outline_ = own.Has("free") || !is_upper_;
      // The seam is added backwards, so that outline and seam close into one ring for IsWithin.
      kept_.insert(kept_.end(), seam_.rbegin(), seam_.rend());
      own.CheckWords();
    }
  wrist_ = real(wrist), elbow_ = real(elbow), shoulder_ = real(shoulder);
  constexpr float usual[] = {24, 31, 33};
  for (int i = 0; i < 3; ++i) thick_[i] = said("thick", usual[i], i) / unit_;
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
  // Half the angle at the elbow, 1.57 when the arm is straight. From 1.5 on, down + up nearly
  // vanishes and gives no steady direction, so fixed ones are taken.
  const float half = std::acos(Clamp(Dot(down, up), -1, 1)) / 2;
  inner_ = half < 1.5f ? Unit(down + up) : V{0, 0, 1};
  across_ = Cross(half < 1.5f ? Unit(Cross(down, up)) : V{0, 1, 0}, inner_);
  crook_ = elbow_ + inner_ * (thick_[1] / std::max(std::sin(half), .35f) * .9f);
  // No folds from 149 degrees (2.6) upwards, and full ones from 80 (1.4) down: a right angle gives
  // (2.6 - 1.57) / 1.2 = .86.
  bent_ = Clamp((2.6f - 2 * half) / 1.2f);
  const Piece& coat = person.Get("talk_coat");
  dye_ = coat.Dye(""), cuff_ = dye_;
  if (said.Has("cuff")) cuff_.fill(said.Colour("cuff"));
  weave_ = coat.Has("tweed") ? Tweed : coat.Has("twill") ? Twill : coat.Has("wool") ? Wool : Smooth;
  dusk_from_ = coat("dusk", 210), dusk_to_ = coat("dusk", 400, 1), dusk_ = coat("dusk", .5f, 2);
  dusk_colour_ = coat.Has("dusk") ? coat.Colour("dusk") : V{12, 16, 32};
  const float darker = coat("dusk", .22f, 3);
  // elbow is still in portrait units here. With the usual numbers the dusk then runs from 190 to
  // 370 and reaches .72.
  if (is_upper_ && elbow.x > 250 && darker > 0)  // on that side the coat lies in the dusk
    dusk_from_ -= 20, dusk_to_ -= 30, dusk_ = std::min(.84f, dusk_ + darker);
  coat.CheckWords();
}

float Sleeve::Crook(V p) const {
  if (bent_ <= 0) return 0;
  const V away = p - crook_;
  const float x = Dot(away, inner_), y = Dot(away, across_), far = std::sqrt(x * x + y * y) + .01f;
  // Full out to .8 of the elbow's thickness and gone at 2.4 of it; within 12 of the crook, where
  // the rays run together, it dies away as well.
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
  // Ends the forearm flat where along is 0, its rim rounded by 2.5, in place of the round end that
  // Tube::Far gives.
  const float fore_arm = std::min(std::max(out, past), 0.f) + std::sqrt(a * a + b * b) - 2.5f;
  if (part) *part = above < fore_arm ? upper : along < .8f ? end : fore;
  return Joined(fore_arm, above, 3) * .8f;
}

Finish Sleeve::Look(V p, V, int part) const {
  Finish look;
  // Points into this sleeve, which has to outlive the look.
  look.dye = part == end ? &cuff_ : &dye_;
  const float x = p.x * unit_, y = -p.y * unit_;
  look.light = weave_(x, y) + .04f * Noise(p * .9f);
  look.ink = dusk_colour_, look.line = dusk_ * Clamp((x - dusk_from_) / (dusk_to_ - dusk_from_));
  if (part == upper && !kept_.empty()) look.seen = IsWithin(kept_, p) ? 1 : 0;
  if (is_upper_) {
    if (!has_outline_ && FarFromLine(seam_, p) < 1.2f) look.ink = {43, 26, 20}, look.line = 1;
  } else if (part == upper) {  // that lies in a drawing of its own, and looks alike there
    // The upper arm stays where it touches the forearm and fades out over about 7 from its
    // surface.
    look.seen *= 1 - Soft(fore_.Far(p) / 7);
  }
  return look;
}
