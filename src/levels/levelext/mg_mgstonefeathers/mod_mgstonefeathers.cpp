// The peacock above the fireplace: its stone feathers are dragged up and down, and take each other along.
#include "content/puzzle_module.h"
#include "interface/timing.h"
#include "levels/levelext/mg_mgstonefeathers/feathers_board.h"

namespace {

constexpr int noises = 4;
// The hand must travel more than way_of_a_step up or down for each step; its sideways movement
// does not count.
constexpr double way_of_a_step = 50, glide_time = 0.5;

// Where each feather lies at each step of its groove.
constexpr Point feather_places[FeathersBoard::feathers][FeathersBoard::steps] = {
    {{61, 193}, {124, 287}, {189, 365}, {240, 438}, {294, 501}, {344, 564}},
    {{197, 110}, {246, 215}, {283, 296}, {325, 387}, {364, 466}, {392, 527}},
    {{353, 57}, {374, 162}, {394, 253}, {414, 345}, {435, 424}, {448, 505}},
    {{683, 55}, {660, 165}, {637, 250}, {615, 340}, {597, 428}, {576, 509}},
    {{837, 117}, {787, 215}, {746, 299}, {704, 385}, {669, 463}, {629, 537}},
    {{975, 205}, {910, 288}, {851, 363}, {792, 437}, {742, 499}, {684, 569}}};

std::string Sprite(int feather) { return "spr_mgstonefeathers_obj" + std::to_string(feather); }
std::string Handle(int feather) { return "obj_mgstonefeathers_obj" + std::to_string(feather); }

}  // namespace

// Turns presses and drags on the handles into moves of the board, and moves of the board into
// gliding sprites. A press notes where the hand is and clears is_pulled_; Pull sets it once the
// feather has changed its step; on release, Stir runs only if it is still clear. So one press ends
// either in a pull or in a mere stir.
class mg_mgstonefeathers : public PuzzleModule {
 public:
  using PuzzleModule::PuzzleModule;

  void Init() override {
    for (int feather = 1; feather <= FeathersBoard::feathers; ++feather) {
      Need(Sprite(feather));
      Need(Handle(feather));
      Object& handle = scene[Handle(feather)];
      handle.input = handle.drag = true;
      // The handlers outlive this loop, so they capture the feather's number by value.
      handle.event_menter = [this, feather] {
        Get<Cursors>().SetCursor(CURSOR_HAND);
        Light(Sprite(feather), 0.3);
      };
      handle.event_mleave = [this, feather] {
        Get<Cursors>().SetCursor(CURSOR_DEFAULT);
        Light(Sprite(feather), 0);
      };
      handle.event_mdown = [this] {
        Sound("audio/level3/aud_clk_head");
        pulled_from_ = platform.input().Position().y;
        is_pulled_ = false;
      };
      handle.event_mup = [this, feather] {
        if (!is_pulled_) Stir(feather);
      };
      handle.event_drag = [this, feather] { Pull(feather); };
    }
  }

 private:
  Board& GetBoard() override { return board_; }

  void Skip() override {
    // The flag comes before the base call, so that a Show that follows already glides the feathers
    // instead of putting them down at once. Nothing here clears it again.
    is_skipped_ = true;
    PuzzleModule::Skip();
  }

  // Feathers and steps count from 1, the table from 0.
  static Point PlaceAt(int feather, int step) { return feather_places[feather - 1][step - 1]; }
  Point PlaceOf(int feather) const { return PlaceAt(feather, board_.StepOf(feather)); }

  bool IsUp(int feather) const { return board_.StepOf(feather) == 1; }

  void Show() override {
    for (int feather = 1; feather <= FeathersBoard::feathers; ++feather) {
      const std::string sprite = Sprite(feather), parent = scene.Parent(sprite);
      is_skipped_ ? Glide(sprite, parent, PlaceOf(feather), glide_time)
                  : Put(sprite, parent, PlaceOf(feather));
    }
  }

  // A mere press shows what a pull would do: the feather lifts a little, those that it takes along stir, too,
  // and all sink back.
  void Stir(int feather) {
    constexpr double part = 0.3, there = 0.2, back = 0.5;
    // The trial move is made on a copy, so the real board and its saved state stay as they are.
    FeathersBoard pulled = board_;
    // A feather at the top can only go down, so it is tried downwards; all others are tried
    // upwards.
    if (board_.IsSolved() || !pulled.Move(feather, IsUp(feather) ? 1 : -1)) return;
    for (int moved = 1; moved <= FeathersBoard::feathers; ++moved) {
      if (pulled.StepOf(moved) == board_.StepOf(moved)) continue;
      // Feather 1 at step 6 stirs from (344, 564) towards (294, 501), three tenths of the way: to
      // (329, 545.1), and then back to where the board has it.
      const Point from = PlaceOf(moved), to = PlaceAt(moved, pulled.StepOf(moved));
      scene.Animate(Sprite(moved), pos_xy,
                    {{there, Ease::smooth, from.x + part * (to.x - from.x), from.y + part * (to.y - from.y)},
                     {back, Ease::smooth, from.x, from.y}});
    }
  }

  // One drag can move it by several steps, and back.
  void Pull(int feather) {
    // The copy tells afterwards which feathers have changed, however many steps this one call has
    // made.
    const FeathersBoard before = board_;
    const double hand = platform.input().Position().y;
    const int by = hand > pulled_from_ ? 1 : -1;
    // Each step made uses up its share of the way. Pressed at 600 and now at 480, the hand makes
    // two steps up and pulled_from_ becomes 500; the 20 left over count towards the next step. The
    // loop also ends as soon as the board is solved, so that no further pull spoils it.
    while (std::abs(hand - pulled_from_) > way_of_a_step && !board_.IsSolved() && board_.Move(feather, by))
      pulled_from_ += by * way_of_a_step;
    // Links act only when the pulled feather itself moves, so its own step is enough to tell
    // whether anything happened.
    if (board_.StepOf(feather) == before.StepOf(feather)) return;
    is_pulled_ = true;
    int noise = platform.Random(1, noises);
    double begins = 0;  // one after the other, so that each is heard
    for (int moved = 1; moved <= FeathersBoard::feathers; ++moved) {
      if (board_.StepOf(moved) == before.StepOf(moved)) continue;
      Glide(Sprite(moved), scene.Parent(Sprite(moved)), PlaceOf(moved), glide_time);
      // Goes round from 4 to 1. A pull moves at most three feathers, so no noise is heard twice in
      // it.
      noise = noise % noises + 1;
      // The noise is captured by value, since the loop changes it before the delayed call runs.
      Get<Timing>().DelayFunc(
          begins, [this, noise] { Sound("audio/levelext/aud_crystal_moves_" + std::to_string(noise)); });
      begins += 0.12;
      if (IsUp(moved))
        Get<Timing>().DelayFunc(glide_time, [this, moved] {
          // Asked again after the glide: a further drag may have taken the feather away from the
          // top in the meantime.
          if (IsUp(moved)) Shine(Sprite(moved));
        });
    }
    Moved(glide_time);
  }

  FeathersBoard board_;
  double pulled_from_ = 0;
  bool is_pulled_ = false, is_skipped_ = false;
};

template struct Registered<mg_mgstonefeathers, "mg_mgstonefeathers">;
