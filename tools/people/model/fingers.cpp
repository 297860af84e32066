/*
 * Keeps the postures of a hand by name and turns their angles into bones. Either PostureOf() finds
 * an entry in the table; a caller then passes the four angles of each finger to Bent(), which lays
 * three bones end to end from the knuckle. Direction() makes a unit vector of two angles, for the
 * spread of a finger here and for the bones of a thumb elsewhere.
 */
#include "fingers.h"

#include <stdexcept>

namespace {

// Angles are in degrees. Entries with an empty thumb all say which bone it lies on; where both are
// given, LargeHand goes by the bone.
const std::map<std::string, Posture> postures = {
    {"rests",
     {{{{18, 26, 14, 4}, {22, 30, 16, 1}, {27, 34, 18, -3}, {32, 36, 18, -8}}},
      {{{46, 34}, {30, 28}, {20, 22}}}}},
    {"lies",
     {{{{2, 10, 5, 6}, {3, 12, 6, 1}, {5, 13, 6, -4}, {7, 15, 7, -11}}},
      {{{52, 26}, {42, 16}, {34, 8}}},
      {},
      0,
      true}},
    {"lays",
     {{{{4, 10, 5, 2}, {4, 11, 5, 0}, {6, 12, 5, -2}, {8, 14, 6, -5}}},
      {{{50, 28}, {34, 20}, {20, 12}}},
      {},
      0,
      true}},
    {"spread",
     {{{{-4, 8, 4, 13}, {-6, 8, 4, 3}, {-4, 10, 5, -7}, {-2, 12, 6, -20}}}, {{{56, 22}, {54, 14}, {48, 4}}}}},
    {"offers",
     {{{{14, 12, 6, 5}, {18, 14, 8, 1}, {22, 16, 8, -3}, {26, 20, 10, -8}}},
      {{{52, 28}, {46, 16}, {42, 6}}}}},
    {"points",
     {{{{2, 6, 3, 2}, {70, 94, 50, 0}, {76, 98, 52, -1}, {80, 96, 52, -3}}},
      {{{-7, 35}, {-10, 36}, {-12, 36}}},
      {{1, 1, .6f, true}},
      .8f}},
    {"crosses",
     {{{{16, 10, 4, -17}, {0, 14, 8, 12}, {74, 96, 50, -2}, {80, 98, 50, -4}}},
      {},
      {{2, 1, .5f, true}},
      .5f}},
    {"fist",
     {{{{82, 108, 68, 1}, {85, 108, 66, 0}, {87, 106, 64, -1}, {88, 104, 62, -3}}},
      {{{27, 67}, {-25, 15}, {-28, 5}}},
      {{1, 1, .6f, true}},
      1}},
    {"grips",
     {{{{70, 86, 44, 2}, {74, 88, 46, 0}, {77, 88, 46, -2}, {80, 88, 46, -5}}},
      {{{-6, 37}, {-11, 37}, {-13, 37}}},
      {{1, 1, .6f, true}},
      .9f}},
    {"pinches",
     {{{{46, 48, 18, 3}, {34, 40, 20, 0}, {26, 36, 20, -4}, {18, 32, 18, -11}}},
      {},
      {{0, 2, .55f, false}},
      .4f}},
    {"holds",
     {{{{36, 22, 12, 3}, {38, 24, 12, 1}, {41, 26, 14, -2}, {44, 28, 14, -6}}},
      {},
      {{0, 1, .6f, false}},
      .3f}},
    {"pulls",  // a trigger
     {{{{10, 58, 30, 2}, {72, 86, 46, 0}, {75, 88, 46, -2}, {78, 88, 46, -5}}},
      {},
      {{1, 1, .6f, true}},
      .9f}},
    {"covers",
     {{{{24, 34, 20, 8}, {26, 36, 20, 2}, {28, 38, 20, -5}, {30, 40, 20, -13}}},
      {{{48, 46}, {34, 46}, {24, 44}}}}},
    {"cuts",
     {{{{30, 56, 30, 4}, {34, 62, 32, 0}, {40, 66, 34, -2}, {52, 70, 36, -6}}},
      {{{46, 44}, {28, 40}, {16, 34}}},
      {},
      .3f}}};

}  // namespace

// The reference points into a constant table and stays valid while the program runs. An unknown
// name throws.
const Posture& PostureOf(const std::string& name) {
  const auto found = postures.find(name);
  if (found == postures.end()) throw std::runtime_error("no hand " + name);
  return found->second;
}

const Posture& PostureOf(const Piece& said) {
  // The map is sorted by name, so of two postures in one piece the alphabetically first wins:
  // "covers" before "holds".
  for (const auto& [name, posture] : postures)
    if (said.Has(name)) return posture;
  throw std::runtime_error("what does this hand do?");
}

// Always of length 1: 0, 0 leads along x, 90 aside along y, and 90 below along -z.
V Direction(float aside, float below) {
  const float a = Rad(aside), b = Rad(below);
  return {std::cos(a) * std::cos(b), std::sin(a) * std::cos(b), -std::sin(b)};
}

std::array<FingerBone, 3> Bent(int finger, const std::array<float, 4>& joints, float fold, float size) {
  constexpr V knuckles[] = {{88, 29, 2}, {93, 9, 5}, {87, -12, 3}, {77, -32, -3}};
  constexpr float lengths[][3] = {{44, 27, 21}, {49, 31, 22}, {45, 29, 22}, {35, 21, 19}},
                  drops[] = {0, 1, 4, 9};
  // Only a folded hand sinks its knuckles, the little finger most: with a fold of 1 it goes down
  // 9, and 2.7 each back and towards the thumb.
  const float drop = fold * drops[finger];
  V at = knuckles[finger] + V{-.3f * drop, .3f * drop, -drop}, along = Direction(joints[3], 0), back{0, 0, 1};
  std::array<FingerBone, 3> bones;
  for (int bone = 0; bone < 3; ++bone) {
    const float c = std::cos(Rad(joints[bone])), s = std::sin(Rad(joints[bone]));
    // Each joint bends on from the bone before, so the angles add up: 82, 108 and 68 curl the
    // index of a fist by 258 degrees. `next` is kept apart because `back` still needs the old
    // `along`.
    const V next = along * c - back * s;
    back = back * c + along * s, along = next;
    bones[bone] = {at, along, back, lengths[finger][bone] * size};
    at = at + along * bones[bone].length;
  }
  return bones;
}
