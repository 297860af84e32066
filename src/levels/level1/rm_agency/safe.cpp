/*
 * Shows what the board keeps of the presses: a pressed sign lights up, and a refused entry reddens
 * and puts out the signs again.
 */
#include "levels/level1/rm_agency/safe.h"

void Safe::Show() {
  CodePuzzle::Show();
  for (int sign = 1; sign <= board_.Signs(); ++sign) scene[Sign(sign)].alp = board_.IsPressed(sign);
}

double Safe::Respond(int sign) {
  Sound("audio/level1/aud_clk_safe" + std::to_string(board_.Presses().size()));
  Fade(Sign(sign), 1, 0.3);
  return 0.5;
}

// The signs flush red before they go out.
void Safe::Refuse(Action end) {
  constexpr double seconds = 0.7, green = 0.4, blue = 0.34;
  Sound("audio/aud_wrongapply3");
  for (const int sign : board_.Presses()) {
    scene.Animate(Sign(sign), color_rgb,
                  {{0.1, Ease::linear, 1, green, blue},
                   {seconds, Ease::linear, 1, green, blue},
                   {seconds, Ease::linear, 1, 1, 1}});
    // Only a sign equal to the last press carries end; the others get an empty Action, so what
    // follows hangs on that last fade.
    Fade(Sign(sign), 0, seconds, sign == board_.Presses().back() ? end : Action());
  }
}
