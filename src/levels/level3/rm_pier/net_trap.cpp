/*
 * Draws a NetTrapBoard and turns presses into throws. Init builds a pressable cell with a net
 * sprite for each place on the board; hovering previews a throw through Mark, and a press goes to
 * Throw. The board changes first and the scene is then redrawn from it, so the rules stay in the
 * board. GoOn decides afterwards whether to start again, close the puzzle or let play continue.
 */
#include "levels/level3/rm_pier/net_trap.h"

#include "interface/timing.h"

namespace {

using Cell = NetTrapBoard::Cell;

constexpr char puzzle[] = "obj_berth_mmg", river[] = "obj_berth_mmg_field", cells[] = "obj_berth_mmg_cells";
constexpr char rod[] = "obj_berth_mmg_rod", counter[] = "spr_berth_mmg_counter";
constexpr char pictures[] = "assets/levels/level3/rm_pier/";
// Nets are 10 wider and higher than cells, so neighbouring nets overlap a little.
constexpr Size cell_size{50, 42}, net_size{60, 52};
constexpr double net_time = 0.2, drift_time = 1;
constexpr int most_ropes = 3;  // from the middle of a throw to its other nets

std::string NameOf(Cell cell) {
  return "obj_berth_mmg_cell" + std::to_string(cell.row) + "_" + std::to_string(cell.column);
}
std::string NetOf(Cell cell) { return NameOf(cell) + "_net"; }
std::string RopeOf(int number) { return "spr_berth_mmg_rope" + std::to_string(number); }

// Places are counted from the middle: {5, 5} lies at 0, 0. Even rows shift left by 0.4 * 50 = 20,
// so {4, 5} lies at -20, -42.
Point PlaceOf(Cell cell) {
  const double left = cell.row % 2 == 0 ? 0.4 * cell_size.w : 0;
  return {(cell.column - 5) * cell_size.w - left, (cell.row - 5) * cell_size.h};
}

template <class Do>
void ForAllCells(Do act) {
  for (int row = 1; row <= NetTrapBoard::size; ++row)
    for (int column = 1; column <= NetTrapBoard::size; ++column) act(Cell{row, column});
}

}  // namespace

void NetTrap::Init() {
  for (const char* needed : {puzzle, river, cells, rod, counter}) Need(needed);
  for (int number = 1; number <= most_ropes; ++number) Need(RopeOf(number));
  ForAllCells([this](Cell cell) { MakeCell(cell); });
}

void NetTrap::MakeCell(Cell cell) {
  const std::string name = NameOf(cell), net = NetOf(cell);
  Object& water = scene.Create(Kind::plain, name);
  water.pos_x = PlaceOf(cell).x;
  water.pos_y = PlaceOf(cell).y;
  water.inputrect = Rect::Around(cell_size);
  scene.Attach(name, cells);
  Object& thrown = scene.Create(Kind::sprite, net);
  thrown.draw_width = net_size.w;
  thrown.draw_height = net_size.h;
  scene.Attach(net, name);
  Need(net);

  // A press on a net only makes it shine and costs no throw.
  OnPress(name, [this, cell] {
    Sound("audio/level3/aud_clk_drop_net");
    board_.HasNet(cell) ? Shine(NetOf(cell)) : Throw(cell);
  });
  scene[name].event_menter = [this, cell] {
    if (board_.HasNet(cell)) return;
    Get<Cursors>().SetCursor(CURSOR_HAND);
    Mark(board_.Reached(cell));
  };
  scene[name].event_mleave = [this] {
    Get<Cursors>().SetCursor(CURSOR_DEFAULT);
    Mark({});
  };
}

void NetTrap::Mark(const std::vector<Cell>& reached) {
  // The exchange stores the new marks while the loop still walks the old ones. Cells that have
  // since got a real net aren't faded out.
  for (const Cell cell : std::exchange(marked_, reached))
    if (!board_.HasNet(cell)) Fade(NetOf(cell), 0, net_time);
  for (const Cell cell : marked_) {
    scene[NetOf(cell)].res = std::string(pictures) + "net_aim";
    Fade(NetOf(cell), 1, net_time);
  }
  for (int number = 1; number <= most_ropes; ++number) {
    // Rope n runs from the first marked cell to the n-th after it. With three marks ropes 1 and 2
    // show and 3 fades; with none, front() isn't reached. The first mark is the target itself,
    // since cells with a net or the rod aren't offered for marking.
    const bool is_seen = number < int(marked_.size());
    if (is_seen) Span(RopeOf(number), PlaceOf(marked_.front()), PlaceOf(marked_[size_t(number)]));
    Fade(RopeOf(number), is_seen ? 1 : 0, net_time);
  }
}

void NetTrap::Show() {
  ShowNets();
  ShowThrowsLeft();
  Put(rod, cells, PlaceOf(board_.Rod()));
}

void NetTrap::ShowNets() {
  marked_.clear();
  for (int number = 1; number <= most_ropes; ++number) Fade(RopeOf(number), 0, net_time);
  ForAllCells([this](Cell cell) {
    const bool has_net = board_.HasNet(cell);
    // A fade left over from Mark would go on changing alp after it is set below.
    scene.StopAnimation(NetOf(cell), &Properties::alp);
    scene[NetOf(cell)].res = std::string(pictures) + "net_mmg";
    scene[NetOf(cell)].alp = has_net ? 1 : 0;
    // The rod's cell takes no presses. As the rod moves, this is set anew for each cell.
    scene[NameOf(cell)].input = cell != board_.Rod();
  });
}

void NetTrap::ShowThrowsLeft() {
  // The brackets are needed: two character arrays can't be added, so the string is made first.
  scene[counter].res = pictures + ("counter_" + std::to_string(board_.ThrowsLeft()));
}

void NetTrap::Throw(Cell target) {
  // Must be read before the throw: afterwards these cells hold nets, and Reached would leave them
  // out.
  const std::vector<Cell> reached = board_.Reached(target);
  board_.Throw(target);
  ShowNets();
  for (const Cell cell : reached)
    scene.Animate(NetOf(cell), scale_xy, {{0, Ease::linear, 1.4, 1.4}, {net_time, Ease::smooth, 1, 1}});
  if (board_.IsSolved()) return Moved();
  Sound("audio/level3/aud_fishingrod_moves");
  Glide(rod, cells, PlaceOf(board_.Rod()), drift_time);
  // The number changes while the counter is invisible.
  Fade(counter, 0, 0.3, [this] {
    ShowThrowsLeft();
    Fade(counter, 1, 0.3);
  });
  // Runs when the glide is over, as both take drift_time.
  Get<Timing>().DelayFunc(drift_time, Moving());
}

void NetTrap::GoOn(double seconds) {
  if (board_.IsLost()) return BeginAgain();
  if (!board_.IsSolved()) return;
  // The rod has nowhere to go, and the riddle closes over it.
  scene.Animate(rod, scale_xy, {{0.6, Ease::smooth, 1, 1}, {1.2, Ease::smooth, 0, 0}});
  // The puzzle starts to shrink at 1.2, just when the rod is gone. The captured hold keeps the
  // lock until the callback is released.
  scene.Animate(puzzle, scale_xy, {{1.2, Ease::smooth, 1, 1}, {1.8, Ease::smooth, 0, 0}},
                [=, this, held = Get<int_lock>().Hold()] { PuzzleModule::GoOn(seconds); });
}

// No press waits for this: it has to be seen.
void NetTrap::BeginAgain() {
  Sound("audio/level3/aud_fishingrod_disapiers");
  // The board starts over while the river is invisible. The empty second callback is there to
  // carry the lock through to the end of the fade in.
  Fade(river, 0, 0.6, [this, held = Get<int_lock>().Hold()] {
    StartOver();
    Fade(river, 1, 0.6, [held] {});
  });
}
