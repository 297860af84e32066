// A book that is glued shut and rattles. What was hidden in it lies too deep for a finger.
#include "content/composite_item.h"

class inv_ipbookstash : public CompositeItem {
  using CompositeItem::CompositeItem;

  void Describe() override {
    item({.first_look = {Remark("bbt_ipbookstash_open")}, .holds = true});
    use({.item = "solvent",
         .clip_goes = true,
         .room_after = {Show("anm_ipbookstash_tweezers_hh")},
         .glow = "anm_ipbookstash_solvent_hh",
         .glow_sound = "aud_xx_book"});
    use({.item = "tweezers", .after = {"use_solvent"}, .glow_sound = "aud_xx_book2"});
    take({.item = "cashboxlever", .after = {"use_tweezers"}});
  }
};

template struct Registered<inv_ipbookstash, "inv_ipbookstash">;
