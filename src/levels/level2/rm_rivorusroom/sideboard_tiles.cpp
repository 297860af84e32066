/*
 * Puts the sliding tiles on the screen and keeps them in step with the board. Init binds a press
 * on each tile: the board moves first, then the picture glides to the place that the board now
 * gives. Show lays out the same state at once, without any gliding. A ring is visible while its
 * tile lies on the place of its own number.
 */
#include "levels/level2/rm_rivorusroom/sideboard_tiles.h"

namespace {

constexpr double tile_time = 0.15;

std::string Tile(int tile) { return "spr_sideboard_mmg_item" + std::to_string(tile); }
std::string Ring(int tile) { return "spr_sideboard_mmg_home" + std::to_string(tile); }  // it lies right
std::string Spot(int place) { return "obj_sideboard_mmg_place" + std::to_string(place); }

}  // namespace

void SideboardTiles::Init() {
  for (int tile = 1; tile <= TilesBoard::tiles; ++tile) {
    Need(Ring(tile));
    const auto can = [this, tile] { return board_.CanMove(tile); };
    const auto move = [=, this] {
      if (!can()) return;
      Sound("aud_clk_number");
      board_.Move(tile);
      Glide(Tile(tile), Spot(board_.PlaceOf(tile)), {}, tile_time);
      Fade(Ring(tile), board_.PlaceOf(tile) == tile ? 1 : 0, tile_time);
      HoldFor(tile_time);
      Moved(tile_time);
    };
    OnPress(Tile(tile), move, can);
  }
}

void SideboardTiles::Show() {
  for (int tile = 1; tile <= TilesBoard::tiles; ++tile) {
    Put(Tile(tile), Spot(board_.PlaceOf(tile)), {});
    // A fade may still be running from the last move, and it would overwrite the value set next.
    scene.StopAnimation(Ring(tile), &Properties::alp);
    scene[Ring(tile)].alp = board_.PlaceOf(tile) == tile ? 1 : 0;
  }
}
