// The old revolver from the closet, which lacks nearly everything.
#include "content/composite_item.h"

class inv_ipoldgun : public CompositeItem {
  using CompositeItem::CompositeItem;

  void Describe() override {
    use({.item = "cylinder", .glow_sound = "aud_xx_gun"});
    use({.item = "ammo", .after = {"use_cylinder"}});
    use({.item = "trigger", .after = {"use_ammo"}, .glow_sound = "aud_xx_gun"});
    take({.item = "revolver", .after = {"use_trigger"}});
  }
};

template struct Registered<inv_ipoldgun, "inv_ipoldgun">;
