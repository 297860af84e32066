/*
 * Shows the knots and ropes of the board and lets the player drag the knots. During a drag the
 * ropes follow the knots on the screen while the board keeps the old place. On release the board
 * accepts the new place or refuses it, and a refused knot travels back step by step. The set
 * going_back_ tells which knots may still do so.
 */
#include "levels/level1/rm_agency/ropes.h"

#include <cmath>

#include "interface/timing.h"
#include "shared/cursors.h"

namespace {

constexpr char items[] = "obj_cardindex_mmg_items", one_rope[] = "obj_cardindex_mmg_rope";

std::string Knot(int knot) { return "spr_cardindex_mmg_knot" + std::to_string(knot); }
std::string Rope(int rope) { return one_rope + std::to_string(rope); }

}  // namespace

void Ropes::Init() {
  for (int rope = 1; rope <= RopesBoard::ropes; ++rope) {
    scene.Clone(one_rope, std::to_string(rope), items);
    scene[Rope(rope)].visible = true;
    // A higher number is drawn above, the same order by which the board decides whether a rope
    // passes between two others.
    scene[Rope(rope)].pos_z = rope;
  }
  // The pattern can go only after all ropes are cloned from it.
  scene.Delete(one_rope);
  for (int knot = 1; knot <= RopesBoard::knots; ++knot) {
    OnDrag(Knot(knot), items, [this, knot] { Grab(knot); }, [this, knot] { Drop(knot); });
    scene[Knot(knot)].event_drag = [this] { LayRopes(); };
  }
}

void Ropes::Show() {
  // Steps of a way home that are still waiting find their knot gone from the set and stop.
  going_back_.clear();
  for (int knot = 1; knot <= RopesBoard::knots; ++knot) Put(Knot(knot), items, board_.PlaceOf(knot));
  LayRopes();
  Redden(0);
}

void Ropes::Redden(double seconds) {
  for (int rope = 1; rope <= RopesBoard::ropes; ++rope) {
    const auto [red, green, blue] =
        board_.IsFree(rope) ? std::array{1.0, 1.0, 1.0} : std::array{0.88, 0.56, 0.5};
    scene.Animate(Rope(rope), color_rgb, {{seconds, Ease::smooth, red, green, blue}});
  }
}

void Ropes::Grab(int knot) {
  // Without this, a knot caught on its way home would be pulled out of the player's hand.
  going_back_.erase(knot);
  Get<Cursors>().SetCursor(CURSOR_NULL);  // the knot itself shows where it is
  Sound("audio/level1/aud_grab_knot");
}

// From knot to knot, as they are seen now.
void Ropes::LayRopes() {
  for (int rope = 1; rope <= RopesBoard::ropes; ++rope) {
    const RopesBoard::Ends ends = RopesBoard::EndsOf(rope);
    Span(Rope(rope), scene.PositionIn(Knot(ends.from), items), scene.PositionIn(Knot(ends.to), items));
  }
}

void Ropes::Drop(int knot) {
  Get<Cursors>().ShowAgain();
  // Drawn in first, so a drop slightly over the edge is judged by its corrected place.
  const Point at = RopesBoard::DrawnIn(scene.PositionIn(Knot(knot), items));
  if (!board_.Move(knot, at)) {
    going_back_.insert(knot);
    return GoHome(knot, at, 0);
  }
  Put(Knot(knot), items, at);
  LayRopes();
  Redden(0.3);
  Moved();
}

// With its ropes, so step by step.
void Ropes::GoHome(int knot, Point from, double way) {
  if (!going_back_.contains(knot)) return;
  const Point home = board_.PlaceOf(knot);
  // The rest of the way shrinks quickly, then slowly: 1 at the start, 0.25 halfway, 0 at the end.
  // Each step adds a fifteenth, and the cap at 1 makes the last one land exactly on the board's
  // place.
  const double rest = std::pow(1 - way, 2);
  Put(Knot(knot), items, {home.x + (from.x - home.x) * rest, home.y + (from.y - home.y) * rest});
  LayRopes();
  if (way < 1) Get<Timing>().DelayFunc(0, [=, this] { GoHome(knot, from, std::min(1.0, way + 1.0 / 15)); });
}
