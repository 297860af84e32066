// The shoot-out in the boarding house. Selvane's notebook tells the way of each shot; her hat stands over the
// cartridge that comes next. What is hit stays broken, and Tobrin answers each shot from behind his chair.
#include "content/puzzle_module.h"
#include "interface/timing.h"
#include "levels/level3/mg_mgskirmish/skirmish_board.h"

namespace {

constexpr char whole_game[] = "mg_mgskirmish", lines[] = "obj_mgskirmish_field_lines",
               line[] = "spr_mgskirmish_line";
constexpr char last_shot[] = "anm_mgskirmish_shot", beaten[] = "anm_mgskirmish_beaten",
               bows[] = "anm_mgskirmish_bows";
constexpr char fire[] = "anm_mgskirmish_fire", flash[] = "spr_mgskirmish_flash",
               dusk[] = "spr_mgskirmish_dusk",
               gloom[] = "spr_mgskirmish_gloom";  // in the room, in the mirror
constexpr double line_time = 0.5, next_stage_time = 0.6;
constexpr double hit_time = 0.7;  // until what is left of it lies still
constexpr double darker = 0.17;   // each round

std::string Plate(int plate) { return "obj_mgskirmish_button" + std::to_string(plate); }
std::string LitPlate(int plate) { return "spr_mgskirmish_button" + std::to_string(plate) + "_add"; }
std::string Cartridge(int stage) { return "spr_mgskirmish_panel_ammo" + std::to_string(stage); }
std::string Hole(int miss) { return "spr_mgskirmish_miss" + std::to_string(miss); }
std::string Page(int stage) { return "spr_mgskirmish_symbol" + std::to_string(stage); }
std::string Stands(int stage) { return "anm_mgskirmish_stands" + std::to_string(stage); }
std::string ShotAt(int stage) {
  // Stage 6 uses the bare name, the others add their number, as in anm_mgskirmish_shot2.
  return stage == SkirmishBoard::stages ? last_shot : last_shot + std::to_string(stage);
}
std::string Wreck(int stage) { return "spr_mgskirmish_hit" + std::to_string(stage); }

}  // namespace

// Hit adds a plate to the board's path, and GoOn judges it: a right path leads through Shoot and
// TurnPage to the next stage, a wrong one through Miss, and both end in GoOnPlaying. Show sets the
// whole scene from the board, so the board has to be changed before it.
class mg_mgskirmish : public PuzzleModule {
  using PuzzleModule::PuzzleModule;

  Board& GetBoard() override { return board_; }

  void Init() override {
    for (int plate = 1; plate <= SkirmishBoard::plates; ++plate) {
      OnPress(Plate(plate), [this, plate] { Hit(plate); });
      Need(LitPlate(plate));
    }
    for (int stage = 1; stage <= SkirmishBoard::stages; ++stage) {
      Need(Page(stage));
      Need(Cartridge(stage));
      Need(Stands(stage));
      Need(ShotAt(stage));
      if (stage < SkirmishBoard::stages) Need(Wreck(stage));
    }
    for (const char* object : {lines, line, beaten, bows, fire, flash, dusk, gloom}) Need(object);
    // Two holes are enough, because the third miss sets the count back to 0.
    for (int miss = 1; miss < SkirmishBoard::most_misses; ++miss) Need(Hole(miss));
  }

  void Skip() override {
    // Set before the base class skips, so that a Show on the solved board still has the last stage
    // standing, until GoOn lets the last shot fall.
    is_last_to_come_ = true;
    PuzzleModule::Skip();
  }

  void Show() override {
    const bool is_over = board_.IsSolved() && !is_last_to_come_;
    ClearLines();
    scene.StopAnimation(lines, &Properties::alp);
    scene[lines].alp = board_.IsSolved() ? 0 : 1;
    // A path of three plates has two lines, so drawing starts at index 1; an empty path draws
    // none.
    for (size_t hit = 1; hit < board_.Path().size(); ++hit) Draw(hit);
    for (int plate = 1; plate <= SkirmishBoard::plates; ++plate) {
      scene[Plate(plate)].input = board_.CanHit(plate);
      scene.StopAnimation(LitPlate(plate), &Properties::alp);
      scene[LitPlate(plate)].alp = board_.CanHit(plate) ? 0 : 1;
    }
    for (int stage = 1; stage <= SkirmishBoard::stages; ++stage) {
      scene[Page(stage)].alp = stage == board_.Stage() ? 1 : 0;
      scene[Cartridge(stage)].alp = stage >= board_.Stage() ? 1 : 0;
      scene[Stands(stage)].alp = stage == board_.Stage() && !is_over ? 1 : 0;
      if (stage == SkirmishBoard::stages) continue;
      scene.StopAnimation(Wreck(stage), &Properties::alp);
      scene[Wreck(stage)].alp = stage < board_.Stage() ? 1 : 0;
    }
    scene[beaten].alp = is_over ? 1 : 0;
    scene[bows].alp = 0;
    // Stage 1 has no dark, stage 4 has 0.17 * 3 = 0.51.
    for (const char* dark : {dusk, gloom}) Fade(dark, darker * (board_.Stage() - 1));
    // What the room has suffered tells how many misses are left.
    for (int miss = 1; miss < SkirmishBoard::most_misses; ++miss)
      scene[Hole(miss)].alp = miss <= board_.Misses() ? 1 : 0;
  }

  void ClearLines() {
    for (const std::string& drawn : scene.Children(lines)) {
      // The bare line is the pattern that Draw clones, so it must outlive the clones.
      if (drawn == line) continue;
      scene.Delete(drawn);
      if (board_.Path().empty()) Sound("audio/level3/aud_reset");
    }
  }

  // From the path's plate before this one. Answers the line's name.
  std::string Draw(size_t hit) {
    const Object &from = scene[Plate(board_.Path()[hit - 1])], &to = scene[Plate(board_.Path()[hit])];
    const std::string drawn = line + std::to_string(hit);
    scene.Clone(line, std::to_string(hit), lines);
    Span(drawn, {from.pos_x, from.pos_y}, {to.pos_x, to.pos_y});
    scene[drawn].alp = 1;
    return drawn;
  }

  void Hit(int plate) {
    board_.Hit(plate);
    Sound("audio/level3/aud_clk_clip");
    scene[Plate(plate)].input = false;
    Fade(LitPlate(plate), 1, 0.2);
    // The first plate has no plate before it, so there is no line to draw or to wait for.
    if (board_.Path().size() == 1) return Moved();
    const std::string drawn = Draw(board_.Path().size() - 1);
    // Draw leaves the line visible, as Show needs it; here it starts unseen and fades in.
    scene[drawn].alp = 0;
    Fade(drawn, 1, line_time);
    Moved(line_time);
  }

  void GoOn(double seconds) override {
    // Asked first, because a solved board is also hit, and Shoot would go on to a seventh stage.
    if (board_.IsSolved()) {
      Get<Timing>().DelayFunc(seconds, [this] {
        is_last_to_come_ = false;
        scene[Stands(board_.Stage())].alp = scene[beaten].alp = 0;
        Fire();
      });
      return PuzzleModule::GoOn(seconds);
    }
    // While the path is too short to be judged, nothing happens here.
    if (!board_.IsHit() && !board_.IsMissed()) return;
    // held goes by copy from callback to callback, so it lives until GoOnPlaying has run.
    Get<Timing>().DelayFunc(
        seconds, [this, held = Get<int_lock>().Hold()] { board_.IsHit() ? Shoot(held) : Miss(held); });
  }

  // A flame, a light on everything, and a jolt.
  void Fire() {
    Sound("aud_make_shots_" + std::to_string(platform.Random(1, 3)));
    Fade(lines, 0, 0.25);
    // When decorations don't move, the sound and the fading of the lines are all that remains.
    if (!scene.DoDecorationsMove()) return;
    Get<Timing>().AnimPlay(fire, [this] { scene[fire].alp = 0; });
    scene.Animate(flash, &Properties::alp, {{0.03, Ease::linear, 0.75}, {0.24, Ease::decelerate, 0}});
    Jolt(whole_game);
  }

  void SoundIn(double seconds, const std::string& sound) {
    Get<Timing>().DelayFunc(seconds, [this, sound] { Sound(sound); });
  }

  void Shoot(const int_lock::Held& held) {
    const int stage = board_.Stage();
    scene[Stands(stage)].alp = scene[bows].alp = 0;
    Fire();
    SoundIn(stage == 5 ? 0.52 : 0.15, "aud_china_crash");  // the chandelier has to fall first
    Get<Timing>().DelayFunc(hit_time, [this, stage] { Fade(Wreck(stage), 1, 0.15); });
    Get<Timing>().AnimPlay(ShotAt(stage), [this, held] { TurnPage(held); });
  }

  // Tobrin answers while the page turns, and goes on with it while the player reads.
  void TurnPage(const int_lock::Held& held) {
    // The board keeps the old stage until NextStage below, so the new one is stage + 1. It exists,
    // since GoOn doesn't send the last stage here.
    const int stage = board_.Stage();
    scene[ShotAt(stage)].alp = 0;
    Get<Timing>().AnimPlay(Stands(stage + 1));
    if (stage == 1) SoundIn(0.66, "aud_glass_shatters");  // his saucers hit the mirror
    if (stage == 4) SoundIn(0.92, "aud_glass_shatters");
    for (const std::string& gone : {Page(stage), Cartridge(stage)}) Fade(gone, 0);
    // The same value that Show gives for the next stage, so nothing jumps: after stage 2 both come
    // to 0.34.
    for (const char* dark : {dusk, gloom}) Fade(dark, darker * stage);
    Fade(Page(stage + 1), 1, next_stage_time, [this, held] {
      // This also empties the path, so the Show that follows finds all plates free again.
      board_.NextStage();
      GoOnPlaying();
    });
  }

  // The third time it grows dark for a moment, and all begins anew.
  void Miss(const int_lock::Held& held) {
    Fire();
    // True up to the second miss: the path is empty, and play goes on at the same stage. False
    // means that the board is already back at stage 1, so the scene is faded out before Show
    // changes it.
    if (board_.TryAgain()) {
      GoOnPlaying();
      // Comes after GoOnPlaying, whose Show would hide the bow and bring back what stands at this
      // stage.
      return Bow();
    }
    Fade(whole_game, 0, next_stage_time, [this, held] {
      Show();
      Fade(whole_game, 1, next_stage_time, [this, held] { GoOnPlaying(); });
    });
  }

  // Nobody waits for it.
  void Bow() {
    scene[Stands(board_.Stage())].alp = 0;
    Get<Timing>().AnimPlay(bows, [this] {
      // Show and Shoot hide the bow; if either came first, the picture is theirs and stays as it
      // is.
      if (scene[bows].alp == 0) return;
      scene[bows].alp = 0;
      scene[Stands(board_.Stage())].alp = 1;
    });
  }

  void GoOnPlaying() {
    Show();
    Moved();
  }

  SkirmishBoard board_;
  bool is_last_to_come_ = false;  // of a skip
};

template struct Registered<mg_mgskirmish, "mg_mgskirmish">;
