// A wedge that is too blunt for anything thin.
#include "content/composite_item.h"

class inv_ipplasticblock : public CompositeItem {
  using CompositeItem::CompositeItem;

  void Describe() override {
    use({.item = "sandpaper", .glow_sound = "aud_xx_met_touch"});
    take({.item = "sharpblock", .after = {"use_sandpaper"}});
  }
};

template struct Registered<inv_ipplasticblock, "inv_ipplasticblock">;
