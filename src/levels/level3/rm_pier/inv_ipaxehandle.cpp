// An axe handle. The blade is only safe on it when the wedge holds it.
#include "content/composite_item.h"

class inv_ipaxehandle : public CompositeItem {
  using CompositeItem::CompositeItem;

  void Describe() override {
    const Name handle = "anm_ipaxehandle_axe_hh";
    use({.item = "axeblade",
         .plays = {PlayToEnd("anm_ipaxehandle_use_axeblade", "aud_use_axeblade_ipaxehandle")},
         .clip_goes = true,
         .room_after = {Show({"spr_ipaxehandle_over", "spr_ipaxehandle_blade", "spr_ipaxehandle_handle"})},
         .glow = handle,
         .glow_sound = "aud_xx_wood_handle"});
    use({.item = "wedge", .after = {"use_axeblade"}, .glow = handle, .glow_sound = "aud_xx_wood_handle"});
    take({.item = "axe", .after = {"use_wedge"}});
  }
};

template struct Registered<inv_ipaxehandle, "inv_ipaxehandle">;
