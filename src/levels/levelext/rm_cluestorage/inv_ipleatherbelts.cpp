// Three belts with loops. Tied in the middle, and with a weight in each loop, they are thrown.
#include "content/composite_item.h"

class inv_ipleatherbelts : public CompositeItem {
  using CompositeItem::CompositeItem;

  void Describe() override {
    // The picture that the cable changes and the glow of the finished belts are the same object,
    // hence one name for both.
    constexpr Name belts = "anm_ipleatherbelts_cable_hh";
    item({.first_look = {Remark("bbt_ipleatherbelts_open")}});
    use({.item = "candlestick"});
    use({.item = "ashtray", .glow_sound = "aud_xx_leather_belts"});
    use({.item = "candybox"});
    use({.item = "cable",
         .clip_goes = true,
         .room_after = {Picture(belts, "assets/levels/levelext/rm_cluestorage/anm_ipleatherbelts_all_hh")},
         .glow_sound = "aud_xx_leather_belts"});
    // Three weights and the cable make the whole, and none of the four waits for another, so any
    // of them may be the last.
    together({.events = {"use_candlestick", "use_ashtray", "use_candybox", "use_cable"},
              .glow = belts,
              .open = {Delete("obj_ipleatherbelts_weights"),
                       Play("anm_ipleatherbelts_use_all", "aud_binding_together")}});
    // The group has no event name of its own, so its four events are listed again.
    take({.item = "bolas", .after = {"use_candlestick", "use_ashtray", "use_candybox", "use_cable"}});
  }
};

template struct Registered<inv_ipleatherbelts, "inv_ipleatherbelts">;
