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

void Safe::Refuse(Action end) {
  Sound("audio/aud_wrongapply3");
  for (const int sign : board_.Presses())
    Fade(Sign(sign), 0, 0.5, sign == board_.Presses().back() ? end : Action());
}
