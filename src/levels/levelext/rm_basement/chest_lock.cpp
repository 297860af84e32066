#include "levels/levelext/rm_basement/chest_lock.h"

#include "rules/hints.h"

namespace {

constexpr double wheel_time = 0.3;

std::string Wheel(int wheel) { return "spr_chestcode_mmg_num" + std::to_string(wheel); }
std::string WheelWindow(int wheel) { return "obj_chestcode_mmg_wheel" + std::to_string(wheel); }

// All digits stand one below the other, and after the nine another zero.
double HeightOf(int digit) { return 370 - 74 * digit; }

}  // namespace

void ChestLock::Init() {
  for (int wheel = 1; wheel <= ChestLockBoard::wheels; ++wheel) {
    Need(Wheel(wheel));
    OnPress(WheelWindow(wheel), [this, wheel] { Turn(wheel); });
  }
}

void ChestLock::Show() {
  for (int wheel = 1; wheel <= ChestLockBoard::wheels; ++wheel)
    scene[Wheel(wheel)].pos_y = HeightOf(board_.DigitOf(wheel));
  if (!board_.IsSolved()) Get<Hints>().hint[Event()].clk_place = WheelWindow(board_.NextToTurn());
}

void ChestLock::Turn(int wheel) {
  Sound("aud_click_lock");
  const int before = board_.DigitOf(wheel);
  board_.Turn(wheel);
  scene.Animate(Wheel(wheel), &Properties::pos_y,
                {{0, Ease::linear, HeightOf(before)}, {wheel_time, Ease::smooth, HeightOf(before + 1)}},
                [this, held = Hold()] {
                  Show();
                  Moved();
                });
}
