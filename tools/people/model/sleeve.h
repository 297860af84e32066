// A bent arm in cloth, from the wrist over the elbow to the shoulder. Millimetres.
#pragma once
#include "looks.h"
#include "solid.h"

// It lies round an arm: on one side, bent round it, and running out.
class Fold {
 public:
  // How far along, towards where it faces (degrees), and how broad it is.
  Fold(float at, float side, float broad, float deep = 1)
      : at_(at), cos_(std::cos(Rad(side))), sin_(std::sin(Rad(side))), broad_(broad), deep_(deep) {}
  // How much thicker the arm is there; c and s tell the side.
  float Raised(float along, float c, float s) const;

 private:
  float at_, cos_, sin_, broad_, deep_;
};

class Tube {
 public:
  Tube() = default;
  Tube(V from, V to, float first, float last, std::vector<Fold> folds);
  float Far(V p) const;
  V from, way;  // as long as one
  float length;

 private:
  V side_, other_;
  float first_, last_;
  std::vector<Fold> folds_;
};

class Sleeve : public Solid {
 public:
  enum Part { fore = 0, upper = 10, end = 20 };

  // From where to where, and what is shown of it, in the words of tools/near.py.
  Sleeve(const Person& person, const Piece& said);
  float Far(V p, int* part = nullptr) const override;
  Finish Look(V p, V normal, int part) const override;
  std::vector<V> Ends() const { return {wrist_, elbow_, shoulder_}; }
  bool HasOutline() const { return has_outline_; }

 private:
  float Crook(V p) const;

  V wrist_, elbow_, shoulder_, inner_, across_, crook_;
  Tube fore_, upper_;
  float thick_[3], unit_, bent_;
  bool is_upper_, has_outline_ = true;
  Ramp dye_, cuff_;
  float (*weave_)(float x, float y);
  V dusk_colour_;
  std::vector<V> kept_, seam_;
  float dusk_from_, dusk_to_, dusk_;
};
