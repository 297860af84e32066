/*
 * Gives the distance to an arm made of two tubes, from the hem to the elbow and on from there,
 * softly joined, with a strap, a seam and folds in the crook worked into them. The constructor
 * finds the tubes and the bend once; Far measures from them, and Look finds the strap at the same
 * place along the forearm to draw its edges.
 */
#include "near_arm.h"

namespace {
constexpr float hem = 16,
                strap = 44;  // behind the wrist: where the sleeve begins, and the strap that closes it
constexpr float at_hem = 37, at_elbow = 50;  // half as thick as it is there
}  // namespace

// The folds are full from 70 degrees on, and the far end grows with the length: 300 makes it 50 +
// 33 = 83 from its middle to its surface.
NearArm::NearArm(float bend, float length, const Ramp& dye)
    : elbow_{7, -178, 85}, bent_(Clamp(std::abs(bend) / 70)), last_(at_elbow + .11f * length), dye_(dye) {
  const V leads{std::sin(Rad(bend) + .12f), -std::cos(Rad(bend) + .12f), .22f}, start = Unit(elbow_) * hem;
  const float fore = Length(elbow_ - start);
  // Large folds: above the strap, before the elbow, and beyond it
  fore_ = Tube(start, elbow_, at_hem, at_elbow,
               {{.46f * fore, 210, 13, 1.5f}, {.7f * fore, 100, 12, 1.2f}, {.9f * fore, 20, 18, 1.4f}});
  upper_ =
      Tube(elbow_, elbow_ + leads * length, at_elbow, last_, {{105, 215, 29, 1.4f}, {330, 30, 40, 1.2f}});
  const V down = Unit(-elbow_), up = Unit(leads);
  // The inner side lies half-way between the two parts of the arm. Nearly straight, they point
  // against each other and their sum gives no steady direction.
  inner_ = bent_ > .1f ? Unit(down + up) : V{0, 0, 1};
  across_ = Cross({0, 0, 1}, inner_);
  crook_ = elbow_ + inner_ * (at_elbow * .9f);
}

std::vector<V> NearArm::Ends() const {
  std::vector<V> ends;
  for (const V side : {V{1, 0, 0}, V{-1, 0, 0}, V{0, 1, 0}, V{0, -1, 0}})
    ends.push_back(side * at_hem), ends.push_back(elbow_ + side * (at_elbow + 12)),
        ends.push_back(upper_.from + upper_.way * upper_.length + side * last_);
  return ends;
}

float NearArm::Far(V p, int* part) const {
  if (part) *part = 0;
  // The tube starts at the hem, so the strap's middle is 44 - 16 = 28 along it.
  const float along = Dot(p - fore_.from, fore_.way), off = along - strap + hem;
  float below = fore_.Far(p) - 2.2f * Soft((9 - std::abs(off)) / 2) + 1.5f * Bell((along - 8) / 1.2f);
  const V away = p - crook_;  // where it bends, cloth is pushed together
  const float x = Dot(away, inner_), y = Dot(away, across_);
  float folds = 0;
  if (bent_ > .1f)
    for (const auto& ray : {std::array{-.5f, -.87f}, {-.99f, .1f}, {-.35f, .94f}})
      if (x * ray[0] + y * ray[1] > 0) {
        const float aside = y * ray[0] - x * ray[1];
        folds += 5 * Bell((aside - 11) / 9) - 8 * Bell(aside / 6);
      }
  folds *= bent_ * Clamp(1.5f - std::sqrt(x * x + y * y) / 90) * Clamp(std::sqrt(x * x + y * y) / 16);
  // Cuts the tube off flat at its start, its rim rounded by 3: well within its width but 10 before
  // the start, out is negative, past is 13, and the answer 13 - 3 = 10.
  const float out = below + 3, past = 3 - along, a = std::max(out, 0.f), b = std::max(past, 0.f);
  below = std::min(std::max(out, past), 0.f) + std::sqrt(a * a + b * b) - 3;
  return (Joined(below, upper_.Far(p), 24) - folds) * .75f;
}

Finish NearArm::Look(V p, V, int) const {
  Finish look;
  look.dye = &dye_, look.ink = {43, 26, 20};
  const float along = Dot(p - fore_.from, fore_.way), off = std::abs(along - strap + hem);
  look.light = .05f * Noise(p * .9f) + .05f * Noise(p * .16f);
  // The strap's edges with their stitches
  look.line = .55f * Line((off - 10) * 1.3f, .3f);
  // The angle becomes a length round a radius of 40. atan2 brings it down to -126, so 400 keeps
  // fmod's number positive; of 6 units 3.6 are thread.
  if (std::fmod(std::atan2(p.x, p.z) * 40 + 400, 6.f) < 3.6f)
    look.line = std::max(look.line, .4f * Line((off - 6.5f) * 1.5f, .1f));
  // The farther from what she does, the darker
  const float far = Clamp((-p.y - 120) / 520);
  if (far > 0 && look.line < .3f) look.ink = {24, 20, 30}, look.line = std::max(look.line, .32f * far);
  return look;
}
