/*
 * Shows the four wheels of the chest lock and rolls them. A press or a turn on a wheel's window
 * changes the board first, and the hint and the strip of digits then follow the board. Show sets
 * the strips at once, without rolling.
 */
#include "levels/levelext/rm_basement/chest_lock.h"

#include <cmath>

#include "rules/hints.h"

namespace {

constexpr double wheel_time = 0.5, digit_height = 74;

std::string Wheel(int wheel) { return "spr_chestcode_mmg_num" + std::to_string(wheel); }
std::string WheelWindow(int wheel) { return "obj_chestcode_mmg_wheel" + std::to_string(wheel); }

// All digits stand one below the other, and on either side half a round more.
double HeightOf(int digit) { return (4.5 - digit) * digit_height; }

}  // namespace

void ChestLock::Init() {
  for (int wheel = 1; wheel <= ChestLockBoard::wheels; ++wheel) {
    Need(Wheel(wheel));
    OnPress(WheelWindow(wheel), [this, wheel] { Turn(wheel, 1); });
    OnTurn(WheelWindow(wheel), [this, wheel](int by) { Turn(wheel, by); });
  }
}

void ChestLock::Show() {
  for (int wheel = 1; wheel <= ChestLockBoard::wheels; ++wheel) {
    scene.StopAnimation(Wheel(wheel), &Properties::pos_y);
    scene[Wheel(wheel)].pos_y = HeightOf(board_.DigitOf(wheel));
  }
  PointOut();
}

void ChestLock::PointOut() {
  // A solved board has no next wheel and NextToTurn gives 0, for which there is no window.
  if (!board_.IsSolved()) Get<Hints>().hint[Event()].clk_place = WheelWindow(board_.NextToTurn());
}

void ChestLock::Turn(int wheel, int by) {
  Sound("aud_click_lock");
  board_.Turn(wheel, by);
  PointOut();
  // It rolls on from where it stands, the short way round.
  const double to = HeightOf(board_.DigitOf(wheel));
  // The strip repeats after 740. From 9 at -333 to 0 at 333 the remainder is -74, so the strip
  // jumps to 407, where it looks the same, and rolls one digit to 333 instead of nine.
  const double way = std::remainder(to - scene[Wheel(wheel)].pos_y, ChestLockBoard::digits * digit_height);
  scene.Animate(Wheel(wheel), &Properties::pos_y,
                {{0, Ease::linear, to - way}, {wheel_time, Ease::decelerate, to}});
  Moved(wheel_time);
}
