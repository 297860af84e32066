// A music box without its crank.
#include "content/composite_item.h"

class inv_ipmusicbox : public CompositeItem {
  using CompositeItem::CompositeItem;

  void Describe() override {
    item({.by_hand = true});
    // The crank's clip is played to its end before the box opens.
    use({.item = "boxhandle",
         .plays = {PlayToEnd("anm_ipmusicbox_use_boxhandle", "aud_use_boxhandle_ipmusicbox"),
                   PlayToEnd("anm_ipmusicbox_open_box")},
         .glow_sound = "aud_xx_casket2"});
    // The key waits for the crank, and the music changes when it is taken, not when the box opens.
    take({.item = "basementkey", .after = {"use_boxhandle"}, .then = {Music("audio/aud_before_action_mus")}});
  }
};

template struct Registered<inv_ipmusicbox, "inv_ipmusicbox">;
