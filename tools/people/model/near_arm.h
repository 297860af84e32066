// Selvane's arm as it comes into a picture from where she stands: before it, and so near that it grows large.
// Its sleeve begins behind the wrist at 0; the forearm leads down.
#pragma once
#include "sleeve.h"

class NearArm : public Solid {
 public:
  // How far the elbow bends (degrees), and how long the arm is from there on.
  NearArm(float bend, float length, const Ramp& dye);
  float Far(V p, int* part = nullptr) const override;
  Finish Look(V p, V normal, int part) const override;
  std::vector<V> Ends() const;

 private:
  V elbow_, crook_, inner_, across_;
  Tube fore_, upper_;
  float bent_, last_;
  Ramp dye_;
};
