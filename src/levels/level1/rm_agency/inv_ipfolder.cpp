// Rizidur's folder: sealed, until a thin blade opens it.
#include "content/composite_item.h"

class inv_ipfolder : public CompositeItem {
  using CompositeItem::CompositeItem;

  void Describe() override {
    item({.stays = true, .by_hand = true});  // for its letter
    note({.name = "ipfolder_note"});
    use({.item = "letterknife",
         .at_drop = {Reveal("spr_ipfolder_note")},
         .glow_sound = "aud_xx_paper",
         .then = {Remark("bbt_ipfolder_note")}});
    take({.item = "matches", .after = {"use_letterknife"}});
  }
};

template struct Registered<inv_ipfolder, "inv_ipfolder">;
