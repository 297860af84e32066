// The shoot-out in the boarding house. Selvane's notebook tells the way of each shot; her hat stands over the
// cartridge that comes next.
#include "content/puzzle_module.h"
#include "interface/timing.h"
#include "levels/level3/mg_mgskirmish/skirmish_board.h"

namespace {

constexpr char whole_game[] = "mg_mgskirmish", lines[] = "obj_mgskirmish_field_lines",
               line[] = "spr_mgskirmish_line";
constexpr char idle[] = "anm_mgskirmish_static", shot[] = "anm_mgskirmish_shot";
constexpr char hat[] = "spr_mgskirmish_panel_player";
constexpr double line_time = 0.5, next_stage_time = 0.6;

std::string Plate(int plate) { return "obj_mgskirmish_button" + std::to_string(plate); }
std::string LitPlate(int plate) { return "spr_mgskirmish_button" + std::to_string(plate) + "_add"; }
std::string Cartridge(int stage) { return "spr_mgskirmish_panel_ammo" + std::to_string(stage); }
std::string Hole(int miss) { return "spr_mgskirmish_miss" + std::to_string(miss); }
std::string Page(int stage) { return "spr_mgskirmish_symbol" + std::to_string(stage); }

}  // namespace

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
    }
    for (const char* object : {line, hat, idle, shot}) Need(object);
    for (int miss = 1; miss < SkirmishBoard::most_misses; ++miss) Need(Hole(miss));
  }

  void Show() override {
    ClearLines();
    scene[lines].alp = 1;
    for (size_t hit = 1; hit < board_.Path().size(); ++hit) Draw(hit);
    for (int plate = 1; plate <= SkirmishBoard::plates; ++plate) {
      scene[Plate(plate)].input = board_.CanHit(plate);
      scene.StopAnimation(LitPlate(plate), &Properties::alp);
      scene[LitPlate(plate)].alp = board_.CanHit(plate) ? 0 : 1;
    }
    for (int stage = 1; stage <= SkirmishBoard::stages; ++stage) {
      scene[Page(stage)].alp = stage == board_.Stage() ? 1 : 0;
      scene[Cartridge(stage)].alp = stage >= board_.Stage() ? 1 : 0;
    }
    // What the room has suffered tells how many misses are left.
    for (int miss = 1; miss < SkirmishBoard::most_misses; ++miss)
      scene[Hole(miss)].alp = miss <= board_.Misses() ? 1 : 0;
    scene[hat].pos_x = scene[Cartridge(board_.Stage())].pos_x;
    scene[idle].alp = 1;
  }

  void ClearLines() {
    for (const std::string& drawn : scene.Children(lines)) {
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
    if (board_.Path().size() == 1) return Moved();
    const std::string drawn = Draw(board_.Path().size() - 1);
    scene[drawn].alp = 0;
    Fade(drawn, 1, line_time);
    Moved(line_time);
  }

  void GoOn(double seconds) override {
    if (board_.IsSolved()) {
      Get<Timing>().DelayFunc(seconds, [this] { Sound(Shot()); });
      return PuzzleModule::GoOn(seconds);
    }
    if (!board_.IsHit() && !board_.IsMissed()) return;
    Get<Timing>().DelayFunc(
        seconds, [this, held = Get<int_lock>().Hold()] { board_.IsHit() ? Shoot(held) : Miss(held); });
  }

  std::string Shot() { return "aud_make_shots_" + std::to_string(platform.Random(1, 3)); }

  void Shoot(const int_lock::Held& held) {
    scene[idle].alp = 0;
    Get<Timing>().AnimPlay(shot, [this, held] { TurnPage(held); }, Shot());
  }

  void TurnPage(const int_lock::Held& held) {
    const int stage = board_.Stage();
    scene[shot].alp = 0;
    for (const std::string& gone : {std::string(lines), Page(stage), Cartridge(stage)}) Fade(gone, 0);
    Fade(Page(stage + 1), 1);
    scene.Animate(hat, &Properties::pos_x,
                  {{next_stage_time, Ease::smooth, scene[Cartridge(stage + 1)].pos_x}}, [this, held] {
                    board_.NextStage();
                    GoOnPlaying();
                    scene.Play(idle);
                  });
  }

  // The third time it grows dark for a moment, and all begins anew.
  void Miss(const int_lock::Held& held) {
    if (board_.TryAgain()) return GoOnPlaying();
    Fade(whole_game, 0, next_stage_time, [this, held] {
      Show();
      Fade(whole_game, 1, next_stage_time, [this, held] { GoOnPlaying(); });
    });
  }

  void GoOnPlaying() {
    Show();
    Moved();
  }

  SkirmishBoard board_;
};

template struct Registered<mg_mgskirmish, "mg_mgskirmish">;
