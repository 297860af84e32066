// A strainer without its net.
#include "content/composite_item.h"

class inv_iptornstrainer : public CompositeItem {
  using CompositeItem::CompositeItem;

  // The nylonstocking thaws out in the oven of the servants' house, and the scoopnet fetches the
  // badge from the aquarium in the butler's room.
  void Describe() override {
    use({.item = "nylonstocking", .glow_sound = "aud_xx_iptornstrainer"});
    take({.item = "scoopnet", .after = {"use_nylonstocking"}});
  }
};

template struct Registered<inv_iptornstrainer, "inv_iptornstrainer">;
