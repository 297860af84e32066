// A hand near to us, with bones and joints, its cuff and its sleeve. The right one in millimetres: its wrist
// at 0, the fingers along x, the thumb towards y, its back towards z.
#pragma once
#include "fingers.h"
#include "sleeve.h"

class LargeHand : public Solid {
 public:
  enum Part { palm = 0, thumb = 50, cuff = 60, sleeve = 70 };  // a finger's bones are 10, 11, 12 and so on

  // What it does, in the words of tools/near.py.
  LargeHand(const Person& person, const Piece& said);
  float Far(V p, int* part = nullptr) const override;
  Finish Look(V p, V normal, int part) const override;

  V Tip(int finger) const;
  V Held() const { return held_; }
  V Ink() const { return ink_; }
  V Back() const { return back_; }  // where the arm leads
  std::vector<V> Ends() const;      // it lies between these, and a little round them

 private:
  struct Bone : FingerBone {
    float first, last;
  };
  // Side by side: so the processor takes several at once.
  struct Cones {
    static constexpr size_t most = 12;
    Cones() = default;
    explicit Cones(const std::vector<Cone>& all);
    std::array<float, most> Far(V p) const;
    std::array<float, most> x, y, z, along, aside, up, part, first, more;
  };
  struct Finger {
    Cone bone;
    V back;
    float Far(V p) const;
  };
  struct Thumb {
    V ways[3], nail;
  };
  Thumb Bend(const Posture& posture, float gap, float plump, float size);
  float Cloth(V p, int* part) const;
  Finish LookAtCloth(V p, V normal, int part) const;
  void LookAtBack(Finish& look, V p, float seen) const;

  std::vector<Cone> whole_;
  Cones flesh_;
  std::vector<Bone> bones_;  // of the fingers, three by three, and the thumb's two
  std::vector<Finger> fingers_;
  std::array<V, 5> middles_;
  std::array<float, 5> reaches_;  // round each finger
  V held_, back_, beside_, above_;
  float arm_, wide_;
  Ramp skin_, cuff_, sleeve_;
  V nail_, ink_;
  bool is_glove_ = false, is_leather_ = false;
};
