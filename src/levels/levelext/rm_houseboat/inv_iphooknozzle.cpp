// Half a boat hook. It wants its pole, and something to tie it with.
#include "content/composite_item.h"

class inv_iphooknozzle : public CompositeItem {
  using CompositeItem::CompositeItem;

  void Describe() override {
    item({.first_look = {Remark("bbt_iphooknozzle_open")}});
    use({.item = "woodenstick",
         .clip_goes = true,
         .room_after = {Show("anm_iphooknozzle_rope_hh")},
         .glow = "anm_iphooknozzle_woodenstick_hh",
         .glow_sound = "aud_xx_hook"});
    use({.item = "rope",
         .after = {"use_woodenstick"},
         .room_after = {Show("gfx_iphooknozzle_hook4")},
         .glow_sound = "aud_xx_iphooknozzle"});
    take({.item = "hook4", .after = {"use_rope"}});
  }
};

template struct Registered<inv_iphooknozzle, "inv_iphooknozzle">;
