// A turtle that bears two elephants, that bear the world.
#include "content/composite_item.h"

// Builds the flatworld on the turtle. The elephants may go on in either order, but the earthmodel
// waits for both, so the take can wait for use_earthmodel alone and still be sure of all three.
class inv_ipturtle : public CompositeItem {
  using CompositeItem::CompositeItem;

  void Describe() override {
    use({.item = "grayelephant",
         .room_after = {Show("spr_ipturtle_grayelephant_sh")},
         .glow_sound = "aud_xx_turtle"});
    use({.item = "whiteelephant",
         .room_after = {Show("spr_ipturtle_whiteelephant_sh")},
         .glow_sound = "aud_xx_turtle"});
    use({.item = "earthmodel",
         .after = {"use_grayelephant", "use_whiteelephant"},
         .glow_sound = "aud_xx_turtle"});
    take({.item = "flatworld", .after = {"use_earthmodel"}});
  }
};

template struct Registered<inv_ipturtle, "inv_ipturtle">;
