// A box under sealing wax, signed with a T. A flame opens it, and two things lie inside.
#include "content/composite_item.h"

class inv_ipwaxbox : public CompositeItem {
  using CompositeItem::CompositeItem;

  void Describe() override {
    item({.by_hand = true});
    use({.item = "lighter",
         .plays = {Play("anm_ipwaxbox_use_lighter", "aud_use_lighter_ipwaxbox"),
                   Hide("anm_ipwaxbox_lighter_hh"), At(1.05, {Show("spr_ipwaxbox_box")}),
                   Play("vid_ipwaxbox_use_lighter"), Hide("spr_ipwaxbox_box"),
                   PlayToEnd("anm_ipwaxbox_open_box", "aud_casket_open_ipwaxbox")},
         .clip_goes = true,
         .glow = "anm_ipwaxbox_lighter_hh",
         .glow_sound = "aud_xx_wax"});
    take({.item = "dial", .after = {"use_lighter"}});
    take({.item = "ammonia", .after = {"use_lighter"}});
  }
};

template struct Registered<inv_ipwaxbox, "inv_ipwaxbox">;
