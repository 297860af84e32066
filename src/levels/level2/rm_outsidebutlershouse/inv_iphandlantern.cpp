// A hand lantern with two empty rings: red and blue before its glass make violet.
#include "content/composite_item.h"

class inv_iphandlantern : public CompositeItem {
  using CompositeItem::CompositeItem;

  void Describe() override {
    const Name red = "anm_iphandlantern_use_redcellophane", blue = "anm_iphandlantern_use_bluefoil";
    use({.item = "redcellophane"});
    use({.item = "bluefoil"});
    together({.events = {"use_redcellophane", "use_bluefoil"},
              .glow = "anm_iphandlantern_hh",
              .glow_sound = "aud_xx_handlantern",
              .open = {Delete({red, blue}), PlayToEnd("anm_iphandlantern_get", "aud_putitonhandlantern")}});
    take({.item = "uvlantern", .after = {"use_redcellophane", "use_bluefoil"}});
  }
};

template struct Registered<inv_iphandlantern, "inv_iphandlantern">;
