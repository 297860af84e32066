// The doorbell of Kestrelmoor: its cables are torn, and somebody has taken out what rings.
#include "content/composite_item.h"

class inv_ipbrokendoorbell : public CompositeItem {
  using CompositeItem::CompositeItem;

  void Describe() override {
    item({.first_look = {Remark("bbt_ipbrokendoorbell_open")}});
    use({.item = "adhesivetape",
         .clip_goes = true,
         .room_after = {Delete({"spr_ipbrokendoorbell_cable1", "spr_ipbrokendoorbell_cable2"}),
                        Show("spr_ipbrokendoorbell_cable3")},
         .glow_sound = "aud_xx_wires"});
    use({.item = "mechanism"});
    take({.item = "electricdoorbell", .after = {"use_adhesivetape", "use_mechanism"}});
  }
};

template struct Registered<inv_ipbrokendoorbell, "inv_ipbrokendoorbell">;
