#include "levels/levelext/rm_basement/chest_lock.h"

#include "rules/hints.h"

namespace {

constexpr double wheel_time = 0.5;

std::string Wheel(int wheel) { return "spr_chestcode_mmg_num" + std::to_string(wheel); }
std::string WheelWindow(int wheel) { return "obj_chestcode_mmg_wheel" + std::to_string(wheel); }

// All digits stand one below the other, and after the nine another zero.
double HeightOf(int digit) { return 370 - 74 * digit; }

}  // namespace

void ChestLock::Init() {
  for (int wheel = 1; wheel <= ChestLockBoard::wheels; ++wheel) {
    Need(Wheel(wheel));
    OnPress(WheelWindow(wheel), [this, wheel] { Turn(wheel, 1); });
    OnTurn(WheelWindow(wheel), [this, wheel](int by) { Turn(wheel, by); });
  }
}

void ChestLock::Show() {
  for (int wheel = 1; wheel <= ChestLockBoard::wheels; ++wheel)
    scene[Wheel(wheel)].pos_y = HeightOf(board_.DigitOf(wheel));
  if (!board_.IsSolved()) Get<Hints>().hint[Event()].clk_place = WheelWindow(board_.NextToTurn());
}

void ChestLock::Turn(int wheel, int by) {
  Sound("aud_click_lock");
  board_.Turn(wheel, by);
  // Between nine and zero it goes by the second zero.
  const int digit = board_.DigitOf(wheel), after = by > 0 && digit == 0 ? ChestLockBoard::digits : digit;
  scene.Animate(Wheel(wheel), &Properties::pos_y,
                {{0, Ease::linear, HeightOf(after - by)}, {wheel_time, Ease::smooth, HeightOf(after)}},
                [this] { Show(); });
  Moved(wheel_time);
}
