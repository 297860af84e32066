#include "player/movements.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>

namespace player {
namespace {

// What each does after so many turns of its time, by its own numbers.
using Numbers = std::vector<double>;
using Move = void (*)(Pose&, double turns, const Numbers& by);

double Wave(double turns) { return std::sin(2 * std::numbers::pi * turns); }
double ThereAndBack(double turns) { return (1 - std::cos(2 * std::numbers::pi * turns)) / 2; }
double Begun(double turns) { return turns - std::floor(turns); }

void Shift(Pose& pose, double x, double y) { pose.space = Matrix{.x = x, .y = y} * pose.space; }

struct Kind {
  int time;  // which number that is
  Move move;
};

const std::map<std::string, Kind> kinds = {
    {"sway",
     {1,
      [](Pose& pose, double turns, const auto& by) {
        const double angle = by[0] * Wave(turns), c = std::cos(angle), s = std::sin(angle);
        pose.space = Matrix{c, s, -s, c} * pose.space;
      }}},
    {"swell",
     {1,
      [](Pose& pose, double turns, const auto& by) {
        const double scale = 1 + by[0] * ThereAndBack(turns);
        pose.space = Matrix{scale, 0, 0, scale} * pose.space;
      }}},
    {"wander",
     {2, [](Pose& pose, double turns,
            const auto& by) { Shift(pose, by[0] * ThereAndBack(turns), by[1] * ThereAndBack(turns)); }}},
    {"drift",
     {2,
      [](Pose& pose, double turns, const auto& by) {
        constexpr double fade = 0.12;  // of the way
        const double part = Begun(turns);
        Shift(pose, by[0] * part, by[1] * part);
        pose.alp *= std::min({1.0, part / fade, (1 - part) / fade});
      }}},
    // Three waves that never meet again in the same way.
    {"flicker",
     {1,
      [](Pose& pose, double turns, const auto& by) {
        const double wave = (Wave(turns) + 0.7 * Wave(2.37 * turns) + 0.4 * Wave(5.19 * turns)) / 2.1;
        pose.alp *= by[0] + (1 - by[0]) * (1 + wave) / 2;
      }}},
    // The number of this one, and how many there are.
    {"frames", {2, [](Pose& pose, double turns, const auto& by) {
                  pose.alp *= std::floor(Begun(turns) * by[1]) == by[0];
                }}}};

// Key by key: when, how far from its place, how far turned, how large, how much of it is seen, and how wide
// and high before it turns. What goes on in the same direction doesn't stop at a key.
void Act(Pose& pose, double acted, const Numbers& keys) {
  constexpr size_t size = 8;
  const size_t last = keys.size() / size - 1;
  size_t next = 0;
  while (next < last && keys[next * size] <= acted) ++next;
  const size_t before = next == 0 ? 0 : next - 1;
  const double began = keys[before * size], lasts = keys[next * size] - began;
  const double part = lasts > 0 ? std::clamp((acted - began) / lasts, 0.0, 1.0) : 1;
  const auto now = [&](size_t number) {
    const auto at = [&](size_t key) { return keys[key * size + number]; };
    const auto speed = [&](size_t key) {  // between two keys
      const double seconds = keys[(key + 1) * size] - keys[key * size];
      return seconds > 0 ? (at(key + 1) - at(key)) / seconds : 0;
    };
    const auto speed_at = [&](size_t key) {
      if (key == 0 || key == last) return 0.0;
      const double a = speed(key - 1), b = speed(key);
      return a * b > 0 ? 2 * a * b / (a + b) : 0;
    };
    const double eased = part * part * (3 - 2 * part), rest = 1 - part;
    return at(before) + (at(next) - at(before)) * eased +
           lasts * part * rest * (speed_at(before) * rest - speed_at(next) * part);
  };
  const double c = std::cos(now(3)), s = std::sin(now(3)), wide = now(4) * now(6), high = now(4) * now(7);
  pose.space = Matrix{c * wide, s * wide, -s * high, c * high, now(1), now(2)} * pose.space;
  pose.alp *= now(5);
}

}  // namespace

Pose PoseAt(double seconds, double acted, const std::vector<Movement>& movements, Point around,
            double phase) {
  Pose pose{.space = {.x = -around.x, .y = -around.y}};
  for (const auto& [name, by] : movements) {
    if (name == "blink") {  // what else it does begins anew whenever it comes
      const double turns = seconds / by[0] + phase, late = ThereAndBack(0.38 * std::floor(turns));
      seconds = Begun(turns) * by[0] - late * (by[0] - by[1]);
      phase = 0;
      pose.alp *= seconds >= 0 && seconds < by[1];
    } else if (name == "acts") {
      Act(pose, acted, by);
    } else if (const auto kind = kinds.find(name); kind != kinds.end()) {
      kind->second.move(pose, seconds / by[size_t(kind->second.time)] + phase, by);
    }
  }
  Shift(pose, around.x, around.y);
  return pose;
}

}  // namespace player
