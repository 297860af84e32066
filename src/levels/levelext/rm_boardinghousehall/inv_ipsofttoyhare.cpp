// A soft toy hare that somebody has sewn up again, with a casket in its belly.
#include "content/composite_item.h"

class inv_ipsofttoyhare : public CompositeItem {
  using CompositeItem::CompositeItem;

  void Describe() override {
    item({.first_look = {Remark("bbt_ipsofttoyhare_open")}, .by_hand = true});
    use({.item = "blade",
         .clip_goes = true,
         .room_after = {Show("anm_ipsofttoyhare_heartamulet_hh")},
         .glow_sound = "aud_xx_thread"});
    use({.item = "heartamulet", .after = {"use_blade"}, .glow_sound = "aud_xx_casket"});
    take({.item = "bookdrawing", .after = {"use_heartamulet"}});
  }
};

template struct Registered<inv_ipsofttoyhare, "inv_ipsofttoyhare">;
