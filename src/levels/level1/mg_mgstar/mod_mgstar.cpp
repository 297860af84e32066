// The star on the corridor's door: tiles are turned on the wheel and put where the metal agrees.
#include <numbers>

#include "content/turntable_puzzle.h"
#include "interface/timing.h"
#include "levels/level1/mg_mgstar/star_board.h"

namespace {

// "1_6_2": the second part of the first picture's sixth thing.
std::string NameOf(int stage, int tile) {
  // Twelve tiles make six things of two parts or four things of three. Tile 7 is "1_4_2" in the
  // first stage (7 / 2 + 1 = 4, 7 % 2 + 1 = 2) and "2_3_2" in the second (7 / 3 + 1 = 3, 7 % 3 + 1
  // = 2).
  const int parts = stage == 1 ? 2 : 3;
  return std::to_string(stage) + "_" + std::to_string(tile / parts + 1) + "_" +
         std::to_string(tile % parts + 1);
}

}  // namespace

// Names of pieces, homes and places all depend on board_.Stage(), so the same tile number means
// another object once the stage changes. After NextStage, Show must run before the pieces are used
// again.
class mg_mgstar : public TurntablePuzzle {
  using TurntablePuzzle::TurntablePuzzle;

  Board& GetBoard() override { return board_; }
  const Turning& GetTurning() const override { return turning_; }
  std::string Piece(int tile) const override { return "spr_mgstar_item" + NameOf(board_.Stage(), tile); }
  std::string Home(int tile) const override { return "obj_mgstar_item" + NameOf(board_.Stage(), tile); }
  std::string PlaceOf(int tile) const { return "obj_mgstar_use_item" + NameOf(board_.Stage(), tile); }
  // Four quarters are a full turn, which looks the same as the angle 0 that Show gives to a set
  // tile.
  double AngleOf(int tile) const override { return board_.Quarters(tile) * turning_.step; }
  void TurnBoard(int tile, int by) override { board_.Turn(tile, by); }

  void Init() override {
    for (const char* stage : {"obj_mgstar_stage1", "obj_mgstar_stage2"}) Need(stage);
    Need("anm_mgstar_next_stage");
    // Pieces of both stages are made here, by full name, because Piece() would name only those of
    // the current stage.
    for (int stage : {1, 2})
      for (int tile = 0; tile < StarBoard::tiles; ++tile)
        MakePiece(tile, "spr_mgstar_item" + NameOf(stage, tile));
  }

  void Show() override {
    ClearTurntable();
    for (int stage : {1, 2}) {
      Object& layer = scene["obj_mgstar_stage" + std::to_string(stage)];
      // The same truth value goes to both fields: the picture that isn't being played is invisible
      // and takes no input.
      layer.alp = layer.input = stage == board_.Stage();
    }
    const std::string pictures = "assets/levels/level1/mg_mgstar/", stage = board_.Stage() == 1 ? "" : "2";
    scene["spr_mgstar_back"].res = pictures + "back" + stage;
    scene["spr_mgstar_bolts"].res = pictures + "bolts" + stage;  // the first star has drawn one of them back
    for (int tile = 0; tile < StarBoard::tiles; ++tile) {
      const bool is_set = board_.IsSet(tile);
      Put(Piece(tile), is_set ? PlaceOf(tile) : Home(tile), {});
      // A turn still running would go on changing the angle after it is set below.
      scene.StopAnimation(Piece(tile), &Properties::ang);
      scene[Piece(tile)].ang = is_set ? 0 : AngleOf(tile);
      scene[Piece(tile)].input = !is_set;
    }
  }

  std::vector<std::string> Pieces() const override {
    return {"obj_mgstar_stage" + std::to_string(board_.Stage())};
  }

  // A drop away from every open hollow returns false without a sound. On a hollow it sounds either
  // way, but only the tile's own place can accept it, and Set is asked only there. Set refuses a
  // tile that isn't upright and leaves the board as it was.
  bool PutDown(int tile, const ::Event& drop) override {
    const bool is_own = IsDroppedOn(drop, PlaceOf(tile));
    if (!is_own && !IsOnHollow(drop)) return false;
    const bool fits = is_own && board_.Set(tile);
    Sound(fits ? "audio/level1/aud_ins_chip" : "audio/aud_wrongapply3");
    if (!fits) return false;
    scene[Piece(tile)].input = false;
    Glide(Piece(tile), PlaceOf(tile), {});
    Shine(Piece(tile));
    return true;
  }

  bool IsOnHollow(const ::Event& drop) const {
    // The turntable comes first, so a drop on it never counts as a wrong try, even where it
    // overlaps a hollow.
    if (IsDroppedOn(drop, turning_.turntable)) return false;
    for (int tile = 0; tile < StarBoard::tiles; ++tile)
      if (!board_.IsSet(tile) && IsDroppedOn(drop, PlaceOf(tile))) return true;
    return false;
  }

  // After the first picture comes the second.
  void GoOn(double seconds) override {
    // The board isn't solved until the second picture is full, so a full first one is handled
    // here, without the base class. NextStage comes before Show, which draws whatever stage the
    // board is in. The hold covers the half second of waiting, and the callback from Moving() is
    // called when the animation ends.
    if (board_.Stage() == 2 || !board_.IsStageSet()) return PuzzleModule::GoOn(seconds);
    Get<Timing>().DelayFunc(0.5, [this, held = Get<int_lock>().Hold()] {
      board_.NextStage();
      Show();
      Get<Timing>().AnimPlay(
          "anm_mgstar_next_stage",
          [this, shown = Moving()] {
            scene["anm_mgstar_next_stage"].alp = 0;
            shown();
          },
          "aud_disk_slide");
    });
  }

  StarBoard board_;
  // The step has to stay a quarter turn, since AngleOf multiplies it by the board's quarters.
  const Turning turning_ = {.turntable = "obj_mgstar_rotate",
                            .carrier = "obj_mgstar_transporter",
                            .step = std::numbers::pi / 2,
                            .get_sound = "audio/level1/aud_get_chip",
                            .turn_sound = "audio/level1/aud_turn_sign"};
};

template struct Registered<mg_mgstar, "mg_mgstar">;
