// A ladder without steps. Whatever comes last, nails and hammer then do their work.
#include "content/composite_item.h"

// Makes a woodenladder out of the broken one with boards, nails and hammer. The three uses name no
// order, and the last of them, whichever it is, sets off the mending.
class inv_ipbrokenladder : public CompositeItem {
  using CompositeItem::CompositeItem;

  void Describe() override {
    use({.item = "boards", .glow_sound = "aud_xx_ladder"});
    use({.item = "nails", .glow_sound = "aud_xx_ladder"});
    use({.item = "hammer", .glow_sound = "aud_xx_ladder"});
    // The placed things are deleted first, or they would stay in view during the mending
    // animation.
    together({.events = {"use_boards", "use_nails", "use_hammer"},
              .open = {Delete({"anm_ipbrokenladder_use_boards", "anm_ipbrokenladder_use_nails",
                               "anm_ipbrokenladder_use_hammer"}),
                       PlayToEnd("anm_ipbrokenladder_mend", "aud_use_hammer_nails")}});
    take({.item = "woodenladder", .after = {"use_boards", "use_nails", "use_hammer"}});
  }
};

template struct Registered<inv_ipbrokenladder, "inv_ipbrokenladder">;
