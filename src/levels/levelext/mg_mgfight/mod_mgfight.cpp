// The last lock: three rings of signs between Vira and the river.
#include <numbers>

#include "content/puzzle_module.h"
#include "levels/levelext/mg_mgfight/fight_board.h"

namespace {

constexpr char hub_button[] = "obj_mgfight_rotate", boards[] = "obj_mgfight_game";
constexpr double sign_time = 0.25, ring_time = 0.75;

std::string Game(int stage) { return "obj_mgfight_game_" + std::to_string(stage); }
std::string Ring(int stage) { return "spr_mgfight_frame_" + std::to_string(stage); }
std::string Lamp(int stage) { return "spr_mgfight_stageview_" + std::to_string(stage) + "_add"; }
std::string OnRing(int stage, int point) { return Game(stage) + "_point_" + std::to_string(point); }
std::string Outside(int stage, int point) { return Game(stage) + "_shape_point_" + std::to_string(point); }
std::string Slot(int stage, int point) {
  return "spr_mgfight_game_" + std::to_string(stage) + "_point_" + std::to_string(point) + "_rotate";
}

std::string Picture(int sign, bool is_fixed) {
  constexpr int blank = FightBoard::first_blank;
  const std::string chip = sign >= blank ? "fake_" + std::to_string(sign - blank + 1)
                                         : (is_fixed ? "blue_" : "") + std::to_string(sign);
  return "assets/levels/levelext/mg_mgfight/layers/chip_" + chip;
}

}  // namespace

class mg_mgfight : public PuzzleModule {
  using PuzzleModule::PuzzleModule;

  Board& GetBoard() override { return board_; }
  std::vector<std::string> Pieces() const override { return {boards}; }

  void Init() override {
    OnPress(hub_button, [this] { Turn(); });
    for (int stage = 1; stage <= FightBoard::stages; ++stage) {
      for (const std::string& object : {Game(stage), Ring(stage), Lamp(stage)}) Need(object);
      for (int point = 1; point <= FightBoard::PointsOf(stage); ++point) {
        for (const std::string& holder : {OnRing(stage, point), Outside(stage, point)}) Need(holder);
        OnPress(
            Slot(stage, point), [this, point] { Exchange(point); },
            [this, point] { return !board_.IsFixed(point); });
      }
    }
  }

  std::string Sign(int sign) const {
    return "spr_mgfight_game_" + std::to_string(board_.Stage()) + "_rune_" + std::to_string(sign);
  }

  void Show() override {
    const int now = board_.Stage();
    for (int stage = 1; stage <= FightBoard::stages; ++stage) {
      scene[Game(stage)].alp = stage == now ? 1 : 0;
      scene[Game(stage)].input = stage == now;
      scene[Lamp(stage)].alp = stage < now || board_.IsSolved() ? 1 : 0;
    }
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
    for (int point = 1; point <= board_.Points(); ++point)
      scene.Animate(OnRing(stage, point), &Properties::ang, {{ring_time, Ease::linear, -angle}});
    board_.Turn();
    scene.Animate(Ring(stage), &Properties::ang, {{ring_time, Ease::linear, angle}}, Moving(true));
  }

  void Exchange(int point) {
    if (board_.IsFixed(point)) return;
    Sound("audio/levelext/aud_change_signs");
    const std::string inner = Sign(board_.OnRing(point)), outer = Sign(board_.Outside(point));
    board_.Exchange(point);
    Fade(inner, 0, sign_time);
    Fade(outer, 0, sign_time, [=, this, exchanged = Moving()] {
      Show();
      scene[inner].alp = scene[outer].alp = 0;
      Fade(inner, 1, sign_time);
      Fade(outer, 1, sign_time, exchanged);
    });
  }

  void GoOn(double seconds) override {
    if (board_.IsSolved()) return PuzzleModule::GoOn(seconds);
    if (!board_.IsStageSolved()) return;
    Sound("audio/levelext/aud_green_light");
    Fade(Lamp(board_.Stage()), 1, sign_time);
    Fade(boards, 0, sign_time, [this, held = Get<int_lock>().Hold()] {
      board_.NextStage();
      Show();
      Fade(boards, 1, sign_time, Moving());
    });
  }

  FightBoard board_;
};

template struct Registered<mg_mgfight, "mg_mgfight">;
