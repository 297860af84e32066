// The chest in the office: a ring of shell, whose parts are exchanged two by two until its picture is whole.
#include <cmath>
#include <numbers>

#include "content/exchange_puzzle.h"

namespace {

constexpr int segments = 16;  // slots are counted from the top against the clock
constexpr double full_turn = 2 * std::numbers::pi;
constexpr double slot_time = 0.25;
constexpr char chosen_frame[] = "spr_mgshell_frame_click1", other_frame[] = "spr_mgshell_frame_click2";

std::string RightFrame(int segment) { return "spr_mgshell_frame_true_" + std::to_string(segment); }
double SlotAngle(int slot) { return (slot - 1) * full_turn / segments; }

}  // namespace

class mg_mgshell : public ExchangePuzzle {
 public:
  explicit mg_mgshell(Hub& hub)
      : ExchangePuzzle(hub, {.places = {1, 13, 7, 11, 15, 10, 16, 14, 12, 2, 9, 8, 3, 6, 4, 5},
                             .homes = {1, 16, 15, 14, 13, 12, 11, 10, 9, 8, 7, 6, 5, 4, 3, 2},
                             .saved_as = "loadPosition"}) {}

  void Init() override {
    ExchangePuzzle::Init();
    for (const char* frame : {chosen_frame, other_frame}) Need(frame);
    for (int segment = 1; segment <= segments; ++segment) Need(RightFrame(segment));
  }

 private:
  std::string Piece(int segment) const override { return "spr_mgshell_earth_" + std::to_string(segment); }
  Sounds GetSounds() const override {
    return {"audio/level1/aud_clk_segment", "audio/level1/aud_clk_segment"};
  }
  std::vector<std::string> Pieces() const override { return {"obj_mgshell_items"}; }

  void Mark(int segment, bool is_chosen) override {
    if (is_chosen) scene[chosen_frame].ang = SlotAngle(board_.PlaceOf(segment));
    Fade(chosen_frame, is_chosen ? 1 : 0, 0.2);
  }

  void Flash(int segment) override {
    scene[other_frame].ang = SlotAngle(board_.PlaceOf(segment));
    scene[other_frame].alp = 1;
    Fade(other_frame, 0, 0.4);
  }

  // A golden frame tells when its slot is the right one.
  void Lie(int segment) override {
    scene.StopAnimation(Piece(segment), &Properties::ang);
    Object& lying = scene[Piece(segment)];
    lying.ang = SlotAngle(board_.PlaceOf(segment));
    lying.pos_z = 0;
    scene[RightFrame(segment)].alp = board_.IsHome(segment) ? 1 : 0;
  }

  // Over the others, the short way round.
  double Move(int segment) override {
    const int from = int(std::lround(scene[Piece(segment)].ang / SlotAngle(2))) + 1;
    int way = board_.PlaceOf(segment) - from;
    if (std::abs(way) > segments / 2) way += way < 0 ? segments : -segments;
    scene[Piece(segment)].pos_z = 100;
    TurnOn(segment, from, way);
    return std::abs(way) * slot_time;
  }

  // Slot by slot. It is lit while it passes its own.
  void TurnOn(int segment, int slot, int way) {
    if (way == 0) {
      Lie(segment);
      return Sound("audio/level1/aud_segment_placing");
    }
    const int next = slot + (way > 0 ? 1 : -1);
    const bool is_right = (slot - board_.HomeOf(segment)) % segments == 0;
    scene[RightFrame(segment)].alp = is_right ? 1 : 0;
    scene.Animate(Piece(segment), &Properties::ang,
                  {{0, Ease::linear, SlotAngle(slot)}, {slot_time, Ease::linear, SlotAngle(next)}},
                  [=, this] { TurnOn(segment, next, way - (next - slot)); });
  }
};

template struct Registered<mg_mgshell, "mg_mgshell">;
