// A spotlight that lacks its bulb and its switch.
#include "content/composite_item.h"

class inv_ipspotlightbody : public CompositeItem {
  using CompositeItem::CompositeItem;

  void Describe() override {
    use({.item = "bulb", .at_drop = {Delete("spr_ipspotlightbody_grid")}, .glow = "anm_ipspotlightbody_hh"});
    use({.item = "switch",
         .at_drop = {Delete("spr_ipspotlightbody_hole")},
         .glow = "anm_ipspotlightbody_hh"});
    // Neither use names an .after, so bulb and switch can go in either order. The shining clip
    // needs both events, and so does the finished spotlight below, which is what one takes away.
    together({.events = {"use_bulb", "use_switch"}, .open = {PlayToEnd("anm_ipspotlightbody_shines")}});
    take({.item = "workingspotlight", .after = {"use_bulb", "use_switch"}});
  }
};

template struct Registered<inv_ipspotlightbody, "inv_ipspotlightbody">;
