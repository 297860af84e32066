// The star on the corridor's door: tiles are turned on the wheel and put where the metal agrees.
#include <numbers>

#include "content/puzzle_module.h"
#include "interface/int_lock.h"
#include "interface/timing.h"
#include "levels/level1/mg_mgstar/star_board.h"

namespace {

constexpr char carrier[] = "obj_mgstar_transporter", wheel[] = "obj_mgstar_rotate";
constexpr int none = -1;

// "1_6_2": the second part of the first picture's sixth thing.
std::string NameOf(int stage, int tile) {
  const int parts = stage == 1 ? 2 : 3;
  return std::to_string(stage) + "_" + std::to_string(tile / parts + 1) + "_" +
         std::to_string(tile % parts + 1);
}

}  // namespace

class mg_mgstar : public PuzzleModule {
  using PuzzleModule::PuzzleModule;

  Board& GetBoard() override { return board_; }
  std::string Tile(int tile) const { return "spr_mgstar_item" + NameOf(board_.Stage(), tile); }
  std::string Home(int tile) const { return "obj_mgstar_item" + NameOf(board_.Stage(), tile); }
  std::string PlaceOf(int tile) const { return "obj_mgstar_use_item" + NameOf(board_.Stage(), tile); }
  double Angle(int tile) const { return board_.Quarters(tile) * std::numbers::pi / 2; }

  void Init() override {
    for (const char* stage : {"obj_mgstar_stage1", "obj_mgstar_stage2"}) Need(stage);
    Need("anm_mgstar_next_stage");
    for (int stage : {1, 2})
      for (int tile = 0; tile < StarBoard::tiles; ++tile) {
        const std::string piece = "spr_mgstar_item" + NameOf(stage, tile);
        OnDrag(
            piece, carrier, [this] { Sound("audio/level1/aud_get_chip"); }, [this, tile] { Drop(tile); });
        scene[piece].event_mup = [this, tile] {
          if (tile == on_wheel_) Turn(tile);
        };
      }
  }

  void Show() override {
    on_wheel_ = none;
    for (int stage : {1, 2}) {
      Object& layer = scene["obj_mgstar_stage" + std::to_string(stage)];
      layer.alp = layer.input = stage == board_.Stage();
    }
    scene["spr_mgstar_back"].res =
        std::string("assets/levels/level1/mg_mgstar/back") + (board_.Stage() == 1 ? "" : "2");
    for (int tile = 0; tile < StarBoard::tiles; ++tile) {
      const bool is_set = board_.IsSet(tile);
      Put(Tile(tile), is_set ? PlaceOf(tile) : Home(tile), {});
      scene.StopAnimation(Tile(tile), &Properties::ang);
      scene[Tile(tile)].ang = is_set ? 0 : Angle(tile);
      scene[Tile(tile)].input = !is_set;
    }
  }

  std::vector<std::string> Pieces() const override {
    return {"obj_mgstar_stage" + std::to_string(board_.Stage())};
  }

  void Drop(int tile) {
    const std::string piece = Tile(tile);
    if (IsDroppedOn(piece, PlaceOf(tile))) {
      const bool fits = board_.Set(tile);
      Sound(fits ? "audio/level1/aud_ins_chip" : "audio/aud_wrongapply3");
      if (fits) {
        if (tile == on_wheel_) on_wheel_ = none;
        scene[piece].input = false;
        Glide(piece, PlaceOf(tile), {});
        return Moved();
      }
    }
    const bool is_on_wheel = IsDroppedOn(piece, wheel);
    if (on_wheel_ != none && (is_on_wheel || tile == on_wheel_)) {
      Glide(Tile(on_wheel_), Home(on_wheel_), {});
      on_wheel_ = none;
    }
    if (!is_on_wheel) return Glide(piece, Home(tile), {});
    on_wheel_ = tile;
    const Object& middle = scene[wheel];
    Glide(piece, carrier, {middle.pos_x, middle.pos_y});
    Turn(tile);
  }

  void Turn(int tile) {
    board_.Turn(tile);
    Sound("audio/level1/aud_turn_sign");
    const double to = Angle(tile);
    scene.Animate(Tile(tile), &Properties::ang,
                  {{0, Ease::linear, to + std::numbers::pi / 2}, {0.4, Ease::smooth, to}});
    Moved();
  }

  // After the first picture comes the second.
  void GoOn(double seconds) override {
    if (board_.Stage() == 2 || !board_.IsStageSet()) return PuzzleModule::GoOn(seconds);
    Get<int_lock>().Lock(true);
    Get<Timing>().DelayFunc(0.5, [this] {
      board_.NextStage();
      Show();
      Get<Timing>().AnimPlay(
          "anm_mgstar_next_stage",
          [this] {
            scene["anm_mgstar_next_stage"].alp = 0;
            Get<int_lock>().Lock(false);
            Moved();
          },
          "aud_disk_slide");
    });
  }

  StarBoard board_;
  int on_wheel_ = none;  // the tile that can be turned by pressing it
};

const Registered<mg_mgstar> registered("mg_mgstar");
