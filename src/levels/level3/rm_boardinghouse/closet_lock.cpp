/*
 * Shows the presses of the code puzzle as lamps behind the signs. Show sets each lamp from the
 * board, Respond lights the one just pressed, and Refuse fades the last one out again.
 */
#include "levels/level3/rm_boardinghouse/closet_lock.h"

namespace {

constexpr char lamp[] = "_add";  // behind each sign

}  // namespace

void ClosetLock::Show() {
  CodePuzzle::Show();
  for (int sign = 1; sign <= board_.Signs(); ++sign) {
    Need(Sign(sign) + lamp);
    Tint(sign);
    scene[Sign(sign) + lamp].alp = board_.IsPressed(sign);
  }
}

// Green, or red for the one that is wrong.
void ClosetLock::Tint(int sign) {
  // Only the latest press can turn red; it is read after IsWrong has agreed.
  const bool is_wrong = board_.IsWrong() && board_.Presses().back() == sign;
  Object& lit = scene[Sign(sign) + lamp];
  lit.color_r = is_wrong ? 1 : 0.5;
  lit.color_g = is_wrong ? 0.5 : 1;
  lit.color_b = 0.5;
}

double ClosetLock::Respond(int sign) {
  Sound("audio/level3/aud_clk_sign");
  Tint(sign);
  Fade(Sign(sign) + lamp, 1, 0.2);
  return board_.IsWrong() ? 0.7 : 0.2;
}

void ClosetLock::Refuse(Action end) { Fade(Sign(board_.Presses().back()) + lamp, 0, 0.3, std::move(end)); }
