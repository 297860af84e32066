#include "levels/level2/rm_servantshouse/clock.h"

#include "interface/timing.h"
#include "rules/hints.h"

namespace {

std::string Hand(int hand) { return "obj_clock_arrow" + std::to_string(hand); }
std::string Cord(int hand) { return Hand(hand) + "_input"; }

}  // namespace

// The pointer pulls a cord when it comes upon it, unless it carries something. A press that brings it there
// is no second pull.
void Clock::Init() {
  for (int hand = 1; hand <= ClockBoard::hands; ++hand) {
    OnPress(Cord(hand), [this, hand] {
      if (!std::exchange(has_come_, false)) Pull(hand);
    });
    OnTurn(Cord(hand), [this, hand](int by) { Pull(hand, by); });
    Object& cord = scene[Cord(hand)];
    cord.event_menter = [this, hand, answer = cord.event_menter](const auto& event) {
      answer(event);
      if (!platform.input().HasMoved() || !platform.input().Dragged().empty()) return;
      has_come_ = true;
      Get<Timing>().DelayFunc(0.3, [this] { has_come_ = false; });
      Pull(hand);
    };
  }
}

void Clock::Show() {
  for (int hand = 1; hand <= ClockBoard::hands; ++hand)
    for (const std::string& turned : {Hand(hand), Hand(hand) + "_shadow"})
      scene[turned].ang = board_.AngleOf(hand);
  if (!board_.IsSolved()) Get<Hints>().hint[Event()].clk_place = Cord(board_.NextToTurn());
}

void Clock::Pull(int hand, int by) {
  Sound("aud_clk_arrow");
  scene.Animate("spr_clock_cord" + std::to_string(hand), &Properties::pos_y,
                {{0, Ease::linear, 0}, {0.1, Ease::decelerate, 14}, {0.35, Ease::smooth, 0}});
  board_.Turn(hand, by);
  Show();
  Moved(board_.IsSolved() ? RunOn() : 0);
}

// Both run on to where they are: one sees that the works have come loose.
double Clock::RunOn() {
  constexpr double full_turn = 2 * std::numbers::pi, seconds = 4;
  Sound("aud_anim_clock_complete");
  for (int hand = 1; hand <= ClockBoard::hands; ++hand) {
    const double angle = board_.AngleOf(hand), turns = hand == board_.HandAtFour() ? 1 : 4;
    for (const std::string& turned : {Hand(hand), Hand(hand) + "_shadow"})
      scene.Animate(turned, &Properties::ang,
                    {{0, Ease::linear, angle + turns * full_turn}, {seconds, Ease::smooth, angle}});
  }
  return seconds;
}
