// The bones of a hand and how it holds them, whether somebody is seen whole or his hand from near. The right
// one in millimetres: its wrist at 0, the fingers along x, the thumb towards y, its back towards z.
#pragma once
#include "looks.h"

struct Posture {
  // Near to us the thumb can lie on a bone of a finger: that is found exactly.
  struct Lies {
    int finger, bone;
    float part;
    bool is_on_back;
  };

  std::array<std::array<float, 4>, 4> fingers;  // how far each joint is bent, and how far they are spread
  // Where each bone leads: aside in the plane of the palm, and below it
  std::array<std::array<float, 2>, 3> thumb;
  std::optional<Lies> lies = {};
  float fold = 0;            // how far the knuckles of a fist sink
  bool reaches_out = false;  // with its fingertips, not with its thumb
};
const Posture& PostureOf(const std::string& name);
const Posture& PostureOf(const Piece& said);  // one of its words

V Direction(float aside, float below);

struct FingerBone {
  V start, along, back;
  float length;
};
// Of a finger, from its knuckle on. `size`: how long they are.
std::array<FingerBone, 3> Bent(int finger, const std::array<float, 4>& joints, float fold, float size);
