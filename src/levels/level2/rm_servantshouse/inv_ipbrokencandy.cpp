// The handle of the fridge, broken in two. Resin and hardener make it whole, in any order.
#include "content/composite_item.h"

class inv_ipbrokencandy : public CompositeItem {
  using CompositeItem::CompositeItem;

  void Describe() override {
    use({.item = "epoxyresin", .clip_goes = true, .room_after = {Show("spr_ipbrokencandy_epoxyresin")}});
    use({.item = "hardener", .clip_goes = true, .room_after = {Show("spr_ipbrokencandy_hardener")}});
    together({.events = {"use_epoxyresin", "use_hardener"},
              .glow = "anm_ipbrokencandy_ceramiccandy_hh",
              .glow_sound = "aud_xx_candy",
              .open = {PlayToEnd("anm_ipbrokencandy_repair", "aud_collide_candy")}});
    take({.item = "ceramiccandy", .after = {"use_epoxyresin", "use_hardener"}});
  }
};

template struct Registered<inv_ipbrokencandy, "inv_ipbrokencandy">;
