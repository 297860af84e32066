// Draws forms in space that are told by how far each point is from them. They grow together softly, or touch
// each other in a hard line. Millimetres; light comes from the upper left.
#pragma once
#include <cstdint>
#include <string>

#include "forms.h"

// The nearer of two forms, which flow into each other.
inline float Joined(float a, float b, float soft) {
  const float h = std::max(soft - std::abs(a - b), 0.f) / soft;
  return std::min(a, b) - h * h * soft * .25f;
}

// A thick line that grows thinner.
struct Cone {
  Cone(V from, V to, float first, float last)
      : start(from), way(to - from), part(1 / Dot(to - from, to - from)), first(first), more(last - first) {}
  float Far(V p) const {
    const V away = p - start;
    const float t = Clamp(Dot(away, way) * part);
    return Length(away - way * t) - first - more * t;
  }
  V start, way;
  float part, first, more;
};

// How a place of a form looks.
struct Finish {
  const Ramp* dye = nullptr;
  float light = 0;  // what its small relief adds to the light, or takes away
  float gloss = 0;  // 1: polished
  float flush = 0;  // blood beneath the skin
  V ink;            // of lines on it
  float line = 0;   // how much of that
  float seen = 1;   // 0: it isn't shown there
};

// Between -.5 and .5, and much the same a little farther.
float Noise(V p);

class Solid {
 public:
  virtual ~Solid() = default;
  // How far a point is from it, and which of its parts that is.
  virtual float Far(V p, int* part = nullptr) const = 0;
  virtual Finish Look(V p, V normal, int part) const = 0;
};

// From where it is seen: to the right, up, and towards us.
struct Eye {
  V right{1, 0, 0}, top{0, 1, 0}, to_us{0, 0, 1};
  V Real(V seen) const { return right * seen.x + top * seen.y + to_us * seen.z; }
  V Seen(V real) const { return {Dot(right, real), Dot(top, real), Dot(to_us, real)}; }
};

struct Lamp {
  V way{-.5f, .62f, .62f};
  float contrast = 1;
  float shadows = 1;      // how dark one part's is on another
  float behind = 0;       // how much shines from behind, on all edges
  float warm = 0;         // how strong the edge is towards the lamp,
  float cool = 0;         // and a cool one opposite
  V candle;               // where one burns,
  float reach = 0;        // and how far it shines
  bool is_alone = false;  // only that is drawn, to be laid over the same without it
};

class Sight {
 public:
  // A window of so many pixels, each of them 1 / fine millimetres large; its upper left corner lies at left,
  // top.
  Sight(const Solid& solid, const Eye& eye, float left, float top, int wide, int high, float fine,
        float reach);
  // Only what lies in these parts is drawn, with lines as broad as said, and saved in the PAM format.
  void Draw(int first_part, int last_part, float line, V ink, const Lamp& lamp);
  void Save(const std::string& file) const;
  // All that is drawn, for its shadow, as an SVG path in so many units for a millimetre.
  std::string Outline(float scale) const;

 private:
  struct Sample {
    float depth = -1e9f, free = 1, shadow = 0;
    V normal;
    int16_t part = -1;
    bool is_known = false;
  };
  V At(int x, int y, float depth) const {
    return eye_.Real({left_ + float(x) / fine_, top_ - float(y) / fine_, depth});
  }
  float March(int x, int y, float from, float wide) const;
  Sample Look(int x, int y, float from) const;
  void LookClosely(int x, int y, int size, float from);
  V Colour(const Sample& one, V at, const Finish& finish, const Lamp& lamp) const;
  float Candle(const Sample& one, V at, const Lamp& lamp) const;
  void Ink(int first_part, int last_part, float line);

  const Solid& solid_;
  Eye eye_;
  V light_;
  float left_, top_, fine_, reach_;
  int wide_, high_;
  std::vector<Sample> samples_;
  std::vector<float> ink_;
  std::vector<uint8_t> pixels_;
};
