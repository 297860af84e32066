// The frame of a jigsaw: without grip and blade it only saws air.
#include "content/composite_item.h"

class inv_iplestojigsaw : public CompositeItem {
  using CompositeItem::CompositeItem;

  void Describe() override {
    item({.first_look = {Remark("bbt_iplestojigsaw_open")}});
    use({.item = "handle", .glow_sound = "aud_xx_iplestojigsaw2"});
    use({.item = "cuttingedge", .glow_sound = "aud_xx_iplestojigsaw"});
    take({.item = "portablejigsaw", .after = {"use_handle", "use_cuttingedge"}});
  }
};

template struct Registered<inv_iplestojigsaw, "inv_iplestojigsaw">;
