// A doll that wants to be dressed and wound up.
#include "content/composite_item.h"

class inv_ipdoll : public CompositeItem {
  using CompositeItem::CompositeItem;

  void Describe() override {
    // A key that is in already comes through the slit as the dress is pulled down.
    use({.item = "smalldress",
         .at_drop = {At(1.12, {Hang("spr_ipdoll_windingkey", "obj_ipdoll_front")})},
         .clip_goes = true,
         .room_after = {Show({"spr_ipdoll_smalldress", "spr_ipdoll_smalldress2"})},
         .glow_sound = "aud_xx_doll"});
    use({.item = "windingkey",
         .clip_goes = true,
         .room_after = {Delete("spr_ipdoll_keyhole"),
                        Show({"spr_ipdoll_windingkey", "spr_ipdoll_windingkey2"})},
         .glow_sound = "aud_xx_doll"});
    take({.item = "automaticdoll", .after = {"use_smalldress", "use_windingkey"}});
  }
};

template struct Registered<inv_ipdoll, "inv_ipdoll">;
