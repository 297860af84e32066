// A greasy chrome plate: washed and polished, it shows what is round the corner.
#include "content/composite_item.h"

class inv_ipchromeplate : public CompositeItem {
  using CompositeItem::CompositeItem;

  void Describe() override {
    use({.item = "sponge",
         .clip_goes = true,
         .room_after = {Show("anm_ipchromeplate_polish_hh")},
         .glow_sound = "aud_xx_met_touch2"});
    use({.item = "polish", .after = {"use_sponge"}, .glow_sound = "aud_xx_met_touch2"});
    take({.item = "improvisedmirror", .after = {"use_polish"}});
  }
};

template struct Registered<inv_ipchromeplate, "inv_ipchromeplate">;
