// The peacock above the fireplace: its stone feathers are dragged up and down, and take each other along.
#include "content/puzzle_module.h"
#include "interface/timing.h"
#include "levels/levelext/mg_mgstonefeathers/feathers_board.h"

namespace {

constexpr int noises = 4;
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

class mg_mgstonefeathers : public PuzzleModule {
 public:
  using PuzzleModule::PuzzleModule;

  void Init() override {
    for (int feather = 1; feather <= FeathersBoard::feathers; ++feather) {
      Need(Sprite(feather));
      Need(Handle(feather));
      Object& handle = scene[Handle(feather)];
      handle.input = handle.drag = true;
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
      };
      handle.event_drag = [this, feather] { Pull(feather); };
    }
  }

 private:
  Board& GetBoard() override { return board_; }

  void Skip() override {
    is_skipped_ = true;
    PuzzleModule::Skip();
  }

  Point PlaceOf(int feather) const { return feather_places[feather - 1][board_.StepOf(feather) - 1]; }

  bool IsUp(int feather) const { return board_.StepOf(feather) == 1; }

  void Show() override {
    for (int feather = 1; feather <= FeathersBoard::feathers; ++feather) {
      const std::string sprite = Sprite(feather), parent = scene.Parent(sprite);
      is_skipped_ ? Glide(sprite, parent, PlaceOf(feather), glide_time)
                  : Put(sprite, parent, PlaceOf(feather));
    }
  }

  // One drag can move it by several steps, and back.
  void Pull(int feather) {
    const FeathersBoard before = board_;
    const double hand = platform.input().Position().y;
    const int by = hand > pulled_from_ ? 1 : -1;
    while (std::abs(hand - pulled_from_) > way_of_a_step && !board_.IsSolved() && board_.Move(feather, by))
      pulled_from_ += by * way_of_a_step;
    if (board_.StepOf(feather) == before.StepOf(feather)) return;
    int noise = platform.Random(1, noises);
    double begins = 0;  // one after the other, so that each is heard
    for (int moved = 1; moved <= FeathersBoard::feathers; ++moved) {
      if (board_.StepOf(moved) == before.StepOf(moved)) continue;
      Glide(Sprite(moved), scene.Parent(Sprite(moved)), PlaceOf(moved), glide_time);
      noise = noise % noises + 1;
      Get<Timing>().DelayFunc(
          begins, [this, noise] { Sound("audio/levelext/aud_crystal_moves_" + std::to_string(noise)); });
      begins += 0.12;
      if (IsUp(moved))
        Get<Timing>().DelayFunc(glide_time, [this, moved] {
          if (IsUp(moved)) Shine(Sprite(moved));
        });
    }
    Moved(glide_time);
  }

  FeathersBoard board_;
  double pulled_from_ = 0;
  bool is_skipped_ = false;
};

template struct Registered<mg_mgstonefeathers, "mg_mgstonefeathers">;
