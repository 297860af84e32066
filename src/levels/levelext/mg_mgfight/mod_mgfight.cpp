// The last lock: three rings of signs between Vira and the river. Each holds a bolt, and Vira holds all of
// them by a chain: whatever opens drags her nearer.
#include <numbers>

#include "content/puzzle_module.h"
#include "interface/timing.h"
#include "levels/levelext/mg_mgfight/fight_board.h"

namespace {

constexpr char hub_button[] = "obj_mgfight_rotate", boards[] = "obj_mgfight_game";
constexpr char whole_game[] = "mg_mgfight", vira[] = "obj_mgfight_vira", falls[] = "anm_mgfight_falls";
constexpr char sparks[] = "anm_mgfight_sparks", fixed_sparks[] = "anm_mgfight_fixed";
constexpr double sign_time = 0.25, ring_time = 0.75;
constexpr double bolt_way = 48;

std::string Game(int stage) { return "obj_mgfight_game_" + std::to_string(stage); }
std::string Ring(int stage) { return "spr_mgfight_frame_" + std::to_string(stage); }
std::string Lamp(int stage) { return "spr_mgfight_stageview_" + std::to_string(stage) + "_add"; }
std::string Bolt(int stage) { return "spr_mgfight_bolt" + std::to_string(stage); }
std::string BoltPlace(int stage) { return "obj_mgfight_bolt" + std::to_string(stage); }
std::string Vira(int stage) { return "anm_mgfight_vira" + std::to_string(stage); }
std::string OnRing(int stage, int point) { return Game(stage) + "_point_" + std::to_string(point); }
std::string Outside(int stage, int point) { return Game(stage) + "_shape_point_" + std::to_string(point); }
std::string Slot(int stage, int point) {
  return "spr_mgfight_game_" + std::to_string(stage) + "_point_" + std::to_string(point) + "_rotate";
}

// Sign 8 gives chip_fake_2, and sign 3 gives chip_3, or chip_blue_3 where it is fixed. Blanks look
// the same either way.
std::string Picture(int sign, bool is_fixed) {
  constexpr int blank = FightBoard::first_blank;
  const std::string chip = sign >= blank ? "fake_" + std::to_string(sign - blank + 1)
                                         : (is_fixed ? "blue_" : "") + std::to_string(sign);
  return "assets/levels/levelext/mg_mgfight/layers/chip_" + chip;
}

}  // namespace

// The board changes as soon as a sign is pressed or the ring is turned, and the picture catches up
// by animation. Show() lays everything out from the board, and GoOn() opens the bolt of a solved
// stage and brings on the next. Since the board counts as solved before the last bolt has opened,
// is_last_shut_ keeps the picture closed until GoOn() gets there.
class mg_mgfight : public PuzzleModule {
  using PuzzleModule::PuzzleModule;

  Board& GetBoard() override { return board_; }
  std::vector<std::string> Pieces() const override { return {boards}; }

  void Init() override {
    OnPress(hub_button, [this] { Turn(); });
    for (int stage = 1; stage <= FightBoard::stages; ++stage) {
      for (const std::string& object :
           {Game(stage), Ring(stage), Lamp(stage), Bolt(stage), BoltPlace(stage), Vira(stage)})
        Need(object);
      for (int point = 1; point <= FightBoard::PointsOf(stage); ++point) {
        for (const std::string& holder : {OnRing(stage, point), Outside(stage, point)}) Need(holder);
        // Slots exist for all stages, but the press asks the board about its current one. A fixed
        // sign can't be exchanged any more.
        OnPress(
            Slot(stage, point), [this, point] { Exchange(point); },
            [this, point] { return !board_.IsFixed(point); });
      }
    }
    for (const char* object : {vira, falls, sparks, fixed_sparks}) Need(object);
    // Kept before any Tug() moves her. Tugs are reckoned from here and not from where she is, so
    // one that interrupts another doesn't shift her for good.
    vira_at_ = scene[vira].pos_x;
  }

  std::string Sign(int sign) const {
    // The name depends on the board's current stage, so it must be asked for before NextStage() if
    // the old sprite is meant.
    return "spr_mgfight_game_" + std::to_string(board_.Stage()) + "_rune_" + std::to_string(sign);
  }

  void Show() override {
    const int now = board_.Stage();
    // A solved board isn't drawn as won while the last bolt is still to open.
    const bool is_won = board_.IsSolved() && !is_last_shut_;
    for (int stage = 1; stage <= FightBoard::stages; ++stage) {
      scene[Game(stage)].alp = stage == now ? 1 : 0;
      scene[Game(stage)].input = stage == now;
      const bool is_open = stage < now || is_won;
      scene[Lamp(stage)].alp = is_open ? 1 : 0;
      scene.StopAnimation(Bolt(stage), &Properties::pos_x);
      scene[Bolt(stage)].pos_x = is_open ? bolt_way : 0;
      scene[Vira(stage)].alp = stage == now && !is_won ? 1 : 0;
    }
    scene[falls].alp = is_won ? 1 : 0;
    // Turn() leaves the ring and its holders at an angle. Here they go back to 0, and each sign is
    // laid on the holder where the board now has it.
    scene[Ring(now)].ang = 0;
    for (int point = 1; point <= board_.Points(); ++point) {
      scene[OnRing(now, point)].ang = 0;
      Lay(board_.OnRing(point), OnRing(now, point), false);
      Lay(board_.Outside(point), Outside(now, point), board_.IsFixed(point));
    }
  }

  void Lay(int sign, const std::string& holder, bool is_fixed) {
    Put(Sign(sign), holder, {});
    scene[Sign(sign)].res = Picture(sign, is_fixed);
    scene[Sign(sign)].alp = 1;
  }

  // The signs stay upright while the ring turns to the left.
  void Turn() {
    Sound("audio/levelext/aud_rotate_signs");
    const int stage = board_.Stage();
    const double angle = 2 * std::numbers::pi / board_.Points();
    // The holders turn against the ring by the same angle, a third of a circle with three points
    // and a sixth with six.
    for (int point = 1; point <= board_.Points(); ++point)
      scene.Animate(OnRing(stage, point), &Properties::ang, {{ring_time, Ease::linear, -angle}});
    Tug(9, ring_time);
    board_.Turn();
    scene.Animate(Ring(stage), &Properties::ang, {{ring_time, Ease::linear, angle}}, Moving(true));
  }

  void Exchange(int point) {
    if (board_.IsFixed(point)) return;
    Sound("audio/levelext/aud_change_signs");
    // Both names are taken before the exchange, while the board still has inner on the ring.
    const std::string inner = Sign(board_.OnRing(point)), outer = Sign(board_.Outside(point));
    board_.Exchange(point);
    // True only for the exchange that solves the third stage, so the Show() below still draws its
    // bolt shut.
    is_last_shut_ = board_.IsSolved();
    Fade(inner, 0, sign_time);
    // Only the second fade carries the callback, as both take equally long. The action from
    // Moving() is passed on to the last fade in, so it runs when both halves of the exchange are
    // over.
    Fade(outer, 0, sign_time, [=, this, exchanged = Moving()] {
      Show();
      // Show() has made both signs visible in their new places; they are hidden again to be faded
      // in there.
      scene[inner].alp = scene[outer].alp = 0;
      if (board_.IsFixed(point)) {
        Strike(fixed_sparks, Outside(board_.Stage(), point));
        Tug(13, 0.4);
      }
      Fade(inner, 1, sign_time);
      Fade(outer, 1, sign_time, exchanged);
    });
  }

  void Skip() override {
    // Set first, so that a Show() during the base class's Skip() leaves the last bolt for GoOn()
    // to open.
    is_last_shut_ = true;
    PuzzleModule::Skip();
  }

  // The chain tightens, and she pulls the other way.
  void Tug(double by, double seconds) {
    // Tug(9, 0.75) takes her 9 one way by 0.225, 4.5 the other way by 0.525, and back at 0.75.
    scene.Animate(vira, &Properties::pos_x,
                  {{seconds * 0.3, Ease::smooth, vira_at_ - by},
                   {seconds * 0.7, Ease::smooth, vira_at_ + by / 2},
                   {seconds, Ease::smooth, vira_at_}});
  }

  // Sparks fly there.
  void Strike(const std::string& clip, const std::string& place) {
    // The place lies deeper in the scene, so its position is first reckoned in whole_game's terms.
    const Point at = scene.PositionIn(place, whole_game);
    scene[clip].pos_x = at.x;
    scene[clip].pos_y = at.y;
    Get<Timing>().AnimPlay(clip, [this, clip] { scene[clip].alp = 0; });
  }

  // The bolt slams back, and everything feels it.
  void OpenBolt(int stage) {
    Sound("aud_xx_bolt");
    Sound("aud_met_squeak");
    Sound("audio/levelext/aud_green_light");
    Strike(sparks, BoltPlace(stage));
    // The bolt overshoots to 55 at 0.08 and settles at 48, where Show() also puts an open one.
    scene.Animate(
        Bolt(stage), &Properties::pos_x,
        {{0, Ease::linear, 0}, {0.08, Ease::accelerate, bolt_way + 7}, {0.16, Ease::smooth, bolt_way}});
    Jolt(whole_game, 0.06);
  }

  void GoOn(double seconds) override {
    if (!board_.IsStageSolved()) return;
    const int stage = board_.Stage();
    if (board_.IsSolved()) {
      // The flag goes first, so that Show() draws the lock as won. OpenBolt() has to follow
      // Show(), which stops the bolts' animations and would cut this one off.
      is_last_shut_ = false;
      Show();
      OpenBolt(stage);
      Get<Timing>().AnimPlay(falls);
      return PuzzleModule::GoOn(seconds);
    }
    OpenBolt(stage);
    Fade(Lamp(stage), 1, sign_time);
    scene[Vira(stage)].alp = 0;
    // There is a next figure, as the last stage has already returned above.
    Get<Timing>().AnimPlay(Vira(stage + 1));
    // The stage changes only when the boards have faded out, so the swap isn't seen. By then, at
    // 0.25, the bolt has come to rest, and Show() cuts nothing short. The captured hold lasts at
    // least until this callback has run.
    Fade(boards, 0, sign_time, [this, held = Get<int_lock>().Hold()] {
      board_.NextStage();
      Show();
      Fade(boards, 1, sign_time, Moving());
    });
  }

  FightBoard board_;
  double vira_at_ = 0;
  bool is_last_shut_ = false;  // until all signs lie there
};

template struct Registered<mg_mgfight, "mg_mgfight">;
