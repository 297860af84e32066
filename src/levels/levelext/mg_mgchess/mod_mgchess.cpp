// The chess box. When its three figures stand in their niches, a knight must take the queens on the lid.
#include <algorithm>

#include "content/puzzle_module.h"
#include "interface/timing.h"
#include "levels/levelext/mg_mgchess/knight_board.h"
#include "rules/progress.h"
#include "rules/rooms.h"

namespace {

using Square = KnightBoard::Square;

constexpr char gauge[] = "obj_mgchess_scale", gauge_frame[] = "obj_mgchess_backscale";
constexpr double gauge_height = 220, knight_time = 0.5, fall_time = 0.5;

// Squares are 94 apart across and 87 down: {3, 5} has its middle at 186, 39.
Point MiddleOf(Square square) { return {-284.0 + 94 * square.column, -222.0 + 87 * square.row}; }
Point KnightAt(Square square) { return {MiddleOf(square).x - 5, MiddleOf(square).y}; }

std::string Layer(int level) { return "obj_mgchess_level" + std::to_string(level); }
std::string Knight(int level) { return "spr_mgchess_whiteknight" + std::to_string(level); }
std::string Marker(Square square) {
  return "spr_mgchess_step_" + std::to_string(square.row) + "_" + std::to_string(square.column);
}

struct Queen {
  const char* name;
  int level;
  Square at;
};
// These repeat the squares set in KnightBoard::Begin(), so a queen must be moved in both places.
// {3, 2} has another sprite on each level, which is why the level is needed to find the right one.
constexpr Queen queens[] = {{"spr_mgchess_blackqueen", 1, {3, 2}},
                            {"spr_mgchess_blackqueen1", 2, {3, 2}},
                            {"spr_mgchess_blackqueen2", 2, {3, 4}}};

}  // namespace

// The board holds the rules and this class the picture. A press on the knight calls Choose(),
// which lights the markers he can reach; a press on a marker calls Move(), which changes the board
// at once and lets the sprites follow. GoOn() then decides between a new start, the next level and
// what the base class does. Show() can draw the whole scene anew from the board.
class mg_mgchess : public PuzzleModule {
  using PuzzleModule::PuzzleModule;

  Board& GetBoard() override { return board_; }

  void Init() override {
    for (int level = 1; level <= KnightBoard::levels; ++level) {
      OnPress(Knight(level), [this, level] {
        platform.input().SwitchesByPress(Knight(level));
        Choose(!is_chosen_);
      });
      Need(Layer(level));
      Need(Knight(level) + "_add");
    }
    for (const Queen& queen : queens) Need(queen.name);
    for (const char* object : {gauge, gauge_frame}) Need(object);
    for (const char* sign : {"blackqueen", "whitequeen", "blackknight", "whiteknight"}) Need(Sign(sign));
    // All twenty markers are made once; Choose() later only shows and hides them.
    for (const Square& square : KnightBoard::Squares()) MakeMarker(square);
  }

  void MakeMarker(Square square) {
    const std::string marker = Marker(square);
    Object& made = scene.Create(Kind::sprite, marker);
    made.res = "assets/levels/levelext/mg_mgchess/layers/add_mg";
    made.draw_width = made.draw_height = 80;
    made.pos_x = MiddleOf(square).x;
    made.pos_y = MiddleOf(square).y;
    made.pos_z = 3;
    scene.Attach(marker, "obj_mgchess");
    OnPress(marker, [this, square] { Move(square); });
  }

  std::string Sign(const std::string& figure) const { return "spr_mgchess_" + figure + "_add"; }

  void Show() override {
    const bool has_begun = Get<Progress>().IsParentEventsDone(Event()), is_solved = board_.IsSolved();
    for (int level = 1; level <= KnightBoard::levels; ++level) {
      SetUp(Layer(level), has_begun && level == board_.Level());
      scene[Layer(level)].input = has_begun && level == board_.Level();
    }
    for (const Queen& queen : queens) {
      Put(queen.name, Layer(queen.level), MiddleOf(queen.at));
      // Fall() leaves a queen turned and faded. Its animations are stopped before the values are
      // set, since one still running could write over them.
      scene.StopAnimation(queen.name, &Properties::ang);
      scene.StopAnimation(queen.name, &Properties::alp);
      scene[queen.name].ang = 0;
      scene[queen.name].alp = queen.level == board_.Level() && board_.HasQueen(queen.at) ? 1 : 0;
    }
    const std::string knight = Knight(board_.Level());
    Put(knight, Layer(board_.Level()), KnightAt(board_.Knight()));
    scene[knight].pos_z = board_.Knight().row;  // what stands nearer lies over the rest
    SetUp(gauge_frame, has_begun && !is_solved);
    ShowMoves();
    // The queens are done with first.
    for (const char* queen : {"blackqueen", "whitequeen"})
      scene[Sign(queen)].alp = board_.Level() > 1 ? 1 : 0;
    for (const char* knight : {"blackknight", "whiteknight"}) scene[Sign(knight)].alp = is_solved ? 1 : 0;
    // Drops any choice and hides the markers, without the sound of a press.
    Choose(false, true);
  }

  // Softly, if the player looks on.
  void SetUp(const std::string& object, bool is_there) {
    // Has to look at alp before the next line overwrites it: what is already visible must not fade
    // in again.
    const bool comes = is_there && scene[object].alp == 0 && Get<Rooms>().GetCurrent() == name;
    scene[object].alp = is_there;
    if (comes) scene.Animate(object, &Properties::alp, {{0, Ease::linear, 0}, {0.4, Ease::smooth, 1}});
  }

  void ShowMoves() {
    // Three moves of fifteen give a height of 44. With no moves it is 1, so the crop is never
    // empty.
    const double height = std::max(gauge_height * board_.Moves() / KnightBoard::most_moves, 1.0);
    // The top is 110 less the height, so the lower edge stays at 110 while the gauge grows.
    scene[gauge].crop = Rect{-18, gauge_height / 2 - height, 36, height};
  }

  void Choose(bool is_chosen, bool silently = false) {
    is_chosen_ = is_chosen;
    if (!silently) Sound("audio/levelext/aud_clk_figurine");
    scene[Knight(board_.Level()) + "_add"].alp = is_chosen ? 1 : 0;
    const std::vector<Square> steps = board_.Steps();
    for (const Square& square : KnightBoard::Squares()) {
      // A marker takes input only while it is shown, so the squares that reach Move() are ones
      // from Steps().
      const bool can_go = is_chosen && std::ranges::find(steps, square) != steps.end();
      scene[Marker(square)].alp = can_go ? 1 : 0;
      scene[Marker(square)].input = can_go;
    }
  }

  void Move(Square to) {
    const std::string knight = Knight(board_.Level());
    // Must be asked before board_.Move(), which clears the queen's flag.
    const bool takes = board_.HasQueen(to);
    Choose(false, true);  // the horseshoes go as soon as he leaves
    board_.Move(to);
    ShowMoves();
    Sound("audio/levelext/aud_figurine_moves");
    scene[knight].pos_z = to.row;
    Glide(knight, Layer(board_.Level()), KnightAt(to), knight_time);
    // After a won level or a lost game GoOn() takes over, and the knight must not be chosen again
    // by himself.
    const bool goes_on = !board_.IsLevelWon() && !board_.IsLost();
    if (takes) Fall(to);
    // Moving() is called now, as the capture is made, and the action it returns runs when all has
    // come to rest: at 0.5, or at 1 if a queen falls.
    Get<Timing>().DelayFunc(knight_time + (takes ? fall_time : 0), [=, this, arrived = Moving()] {
      arrived();
      if (goes_on) Choose(true, true);
    });
  }

  // The knight lands, and the queen is thrown from her square, turning over.
  void Fall(Square at) {
    for (const Queen& queen : queens) {
      // The board is still on the level of this move, as NextLevel() is called only in GoOn(). So
      // the level tells apart the two sprites that share {3, 2}.
      if (queen.level != board_.Level() || queen.at != at) continue;
      const std::string fallen = queen.name;
      const Point from = MiddleOf(at);
      // The blow falls at 0.4, shortly before the knight's glide ends; the queen is highest at 0.6
      // and down at 1, fading from 0.88 on.
      const double hit = knight_time - 0.1, top = hit + 0.2, down = knight_time + fall_time;
      Get<Timing>().DelayFunc(hit, [this] { Sound("audio/levelext/aud_kill_the_queen"); });
      scene.Animate(fallen, pos_xy,
                    {{hit, Ease::linear, from.x, from.y},
                     {top, Ease::decelerate, from.x - 34, from.y - 46},
                     {down, Ease::accelerate, from.x - 74, from.y + 34}});
      scene.Animate(fallen, &Properties::ang, {{hit, Ease::linear, 0}, {down, Ease::linear, 1.9}});
      scene.Animate(fallen, &Properties::alp, {{down - 0.12, Ease::linear, 1}, {down, Ease::linear, 0}});
    }
  }

  void GoOn(double seconds) override {
    // IsLost() is false once the level is won, so a fifteenth move that takes the last queen of
    // level 2 still wins.
    if (board_.IsLost()) {
      Sound("audio/aud_reset_mg");
      return StartOver();
    }
    // The base class gets both the unfinished level and the finished game. Only a won level with
    // another after it goes on below.
    if (!board_.IsLevelWon() || board_.IsSolved()) return PuzzleModule::GoOn(seconds);
    board_.NextLevel();
    Show();
    Moved(0);
  }

  KnightBoard board_;
  bool is_chosen_ = false;
};

template struct Registered<mg_mgchess, "mg_mgchess">;
