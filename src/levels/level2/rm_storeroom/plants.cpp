/*
 * Flashes a tile's light for 0.6 seconds, then starts its one-second slide, and answers the 1.6
 * seconds that both take together.
 */
#include "levels/level2/rm_storeroom/plants.h"

#include "interface/timing.h"

// Both shine before they change places.
double Plants::Move(int tile) {
  constexpr double shines = 0.6, slides = 1;
  const std::string light = Piece(tile) + "_add";
  scene.Animate(light, &Properties::alp, {{shines / 2, Ease::smooth, 1}, {shines, Ease::smooth, 0}});
  Get<Timing>().DelayFunc(shines, [this, tile] { Slide(tile, slides); });
  return shines + slides;
}
