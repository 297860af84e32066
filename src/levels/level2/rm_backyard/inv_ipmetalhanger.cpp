// Pliers make a long hook of a wire hanger.
#include "content/composite_item.h"

class inv_ipmetalhanger : public CompositeItem {
  using CompositeItem::CompositeItem;

  void Describe() override {
    use({.item = "pliers", .glow_sound = "aud_xx_hanger"});
    take({.item = "minicable", .after = {"use_pliers"}});
  }
};

template struct Registered<inv_ipmetalhanger, "inv_ipmetalhanger">;
