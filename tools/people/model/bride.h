// The bride of Kestrelmoor: a head, her veil over it, and a wreath. 0,0 is between her eyes, the ground at
// -1480.
#pragma once
#include "solid.h"

class Bride : public Solid {
 public:
  enum Part { veil, wreath = 10 };

  // How far her head is turned, bowed and leaned, her body turned, and how strongly the draught takes her
  // veil.
  Bride(V looks, float stands, float blows, const Ramp& dye);
  float Far(V p, int* part = nullptr) const override;
  Finish Look(V p, V normal, int part) const override;

  float fades = -9999, gone = -9999;  // between these heights she dissolves

 private:
  struct Shape {
    float wide, deep, middle, fold;
  };
  struct Rose {
    V at, out, aside, up;
    float size, turn;
  };
  float Cloth(V p) const;
  float Wreath(V p) const;
  float Waves(float around, float y) const;

  static constexpr int rows = 400, columns = 720;
  Eye head_, body_;
  float blows_;
  Ramp dye_;
  std::vector<Shape> shapes_;
  std::vector<float> waves_;  // of the folds round her, from the ground up
  std::vector<Rose> roses_;
};
