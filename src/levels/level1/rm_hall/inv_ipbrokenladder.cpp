// A ladder without steps. Whatever comes last, nails and hammer then do their work.
#include "content/composite_item.h"

class inv_ipbrokenladder : public CompositeItem {
  using CompositeItem::CompositeItem;

  void Describe() override {
    const Name boards[] = {"spr_ipbrokenladder_board1", "spr_ipbrokenladder_board2",
                           "spr_ipbrokenladder_board3"};
    item({.becomes = "woodenladder"});
    use({.item = "boards",
         .clip_goes = true,
         .room_after = {Show({boards[0], boards[1], boards[2]})},
         .glow_sound = "aud_xx_ladder"});
    use({.item = "nails", .glow_sound = "aud_xx_ladder"});
    use({.item = "hammer", .glow_sound = "aud_xx_ladder"});
    together({.events = {"use_boards", "use_nails", "use_hammer"},
              .open = {Hide({"anm_ipbrokenladder_use_nails", "anm_ipbrokenladder_use_hammer"}),
                       Play("anm_ipbrokenladder_use_nails2", "aud_use_hammer_nails"),
                       Play("anm_ipbrokenladder_use_hammer2")},
              .room_after = {Delete({"anm_ipbrokenladder_use_nails", "anm_ipbrokenladder_use_hammer",
                                     "spr_ipbrokenladder_frame", boards[0], boards[1], boards[2]}),
                             Ended("anm_ipbrokenladder_use_hammer2")}});
    take({.item = "woodenladder", .after = {"use_boards", "use_nails", "use_hammer"}});
  }
};

template struct Registered<inv_ipbrokenladder, "inv_ipbrokenladder">;
