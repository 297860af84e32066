// A strainer without its net.
#include "content/composite_item.h"

class inv_iptornstrainer : public CompositeItem {
  using CompositeItem::CompositeItem;

  void Describe() override {
    item({.becomes = "scoopnet"});
    use({.item = "nylonstocking", .glow_sound = "aud_xx_iptornstrainer"});
    take({.item = "scoopnet", .after = {"use_nylonstocking"}});
  }
};

const Registered<inv_iptornstrainer> registered("inv_iptornstrainer");
