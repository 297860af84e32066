// The chest in the office: a ring of shell, whose parts are exchanged two by two until its picture is whole.
#include <cmath>
#include <numbers>

#include "content/puzzle_module.h"
#include "levels/level1/mg_mgshell/shell_board.h"

namespace {

constexpr double full_turn = 2 * std::numbers::pi;
constexpr double slot_time = 0.25;  // from one slot to the next
constexpr char chosen_frame[] = "spr_mgshell_frame_click1", other_frame[] = "spr_mgshell_frame_click2";

std::string Segment(int segment) { return "spr_mgshell_earth_" + std::to_string(segment); }
std::string RightFrame(int segment) { return "spr_mgshell_frame_true_" + std::to_string(segment); }
double AngleOf(int slot) { return slot * full_turn / ShellBoard::segments; }

}  // namespace

class mg_mgshell : public PuzzleModule {
  using PuzzleModule::PuzzleModule;

  Board& GetBoard() override { return board_; }

  void Init() override {
    for (const char* frame : {chosen_frame, other_frame}) Need(frame);
    for (int segment = 1; segment <= ShellBoard::segments; ++segment) {
      OnPress(Segment(segment), [this, segment] { Choose(segment); });
      Need(RightFrame(segment));
    }
  }

  void Show() override {
    Choose(0);
    for (int segment = 1; segment <= ShellBoard::segments; ++segment) {
      scene.StopAnimation(Segment(segment), &Properties::ang);
      Lie(segment);
    }
  }

  // The segment lies in its slot; a light frame tells when that is the right one.
  void Lie(int segment) {
    Object& lying = scene[Segment(segment)];
    lying.ang = AngleOf(board_.SlotOf(segment));
    lying.pos_z = 0;
    scene[RightFrame(segment)].alp = board_.IsRight(segment) ? 0.5 : 0;
  }

  void Choose(int segment) {
    if (segment) Sound("audio/level1/aud_clk_segment");
    const int before = std::exchange(chosen_, chosen_ ? 0 : segment);
    if (chosen_) scene[chosen_frame].ang = AngleOf(board_.SlotOf(segment));
    Fade(chosen_frame, chosen_ ? 1 : 0, 0.2);
    if (!before || !segment || before == segment) return;
    scene[other_frame].ang = AngleOf(board_.SlotOf(segment));
    scene[other_frame].alp = 1;
    Fade(other_frame, 0, 0.4);
    board_.Exchange(before, segment);
    Turn(before);
    Moved(Turn(segment));
  }

  // Over the others, the short way round. Answers how long that takes.
  double Turn(int segment) {
    const std::string turning = Segment(segment);
    const double from = scene[turning].ang;
    const double way = std::remainder(AngleOf(board_.SlotOf(segment)) - from, full_turn);
    const double seconds = std::abs(way) / AngleOf(1) * slot_time;
    scene[turning].pos_z = 100;
    scene[RightFrame(segment)].alp = 0;
    scene.Animate(turning, &Properties::ang, {{0, Ease::linear, from}, {seconds, Ease::smooth, from + way}},
                  [this, segment] {
                    Lie(segment);
                    Sound("audio/level1/aud_segment_placing");
                  });
    return seconds;
  }

  std::vector<std::string> Pieces() const override { return {"obj_mgshell_items"}; }

  ShellBoard board_;
  int chosen_ = 0;
};

const Registered<mg_mgshell> registered("mg_mgshell");
