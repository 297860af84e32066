// A ladder without steps. Whatever comes last, nails and hammer then do their work.
#include "content/composite_item.h"

class inv_ipbrokenladder : public CompositeItem {
  using CompositeItem::CompositeItem;

  void Describe() override {
    static constexpr Name nails = "anm_ipbrokenladder_use_nails", hammer = "anm_ipbrokenladder_use_hammer";
    // Two blows, and it is straight.
    constexpr auto hit = [](Name at, Name sound = "") {
      return Move(hammer, {{at, 0.5, 0.3}, {at, 0, 0.1}, {at, 0.4, 0.15}, {at, 0, 0.1}}, sound);
    };
    use({.item = "boards",
         .clip_goes = true,
         .room_after = {Show(
             {"spr_ipbrokenladder_board1", "spr_ipbrokenladder_board2", "spr_ipbrokenladder_board3"})},
         .glow_sound = "aud_xx_ladder"});
    use({.item = "nails", .glow_sound = "aud_xx_ladder"});
    use({.item = "hammer", .glow_sound = "aud_xx_ladder"});
    together({.events = {"use_boards", "use_nails", "use_hammer"},
              .open = {Slowly({Hide("anm_ipbrokenladder_use_boards"),
                               Show({"spr_ipbrokenladder_board1", "spr_ipbrokenladder_board2",
                                     "spr_ipbrokenladder_board3"})}),
                       Delete(nails), hit("obj_ipbrokenladder_hit1", "aud_use_hammer_nails"),
                       Delete("spr_ipbrokenladder_board1"), Show("spr_ipbrokenladder_nailed1"),
                       hit("obj_ipbrokenladder_hit2"), Delete("spr_ipbrokenladder_board2"),
                       Show("spr_ipbrokenladder_nailed2"), hit("obj_ipbrokenladder_hit3"),
                       Delete({hammer, "spr_ipbrokenladder_board3"}), Show("spr_ipbrokenladder_nailed3")},
              .room_after = {Show({"spr_ipbrokenladder_nailed1", "spr_ipbrokenladder_nailed2",
                                   "spr_ipbrokenladder_nailed3"})}});
    take({.item = "woodenladder", .after = {"use_boards", "use_nails", "use_hammer"}});
  }
};

template struct Registered<inv_ipbrokenladder, "inv_ipbrokenladder">;
