/*
 * Joins the signs on the screen to the code board: a press changes the board first, then Show sets
 * what can be pressed, and Respond says how long the picture takes.
 */
#include "content/code_puzzle.h"

#include "interface/timing.h"
#include "rules/hints.h"

void CodePuzzle::Init() {
  for (int sign = 1; sign <= board_.Signs(); ++sign) OnPress(Sign(sign), [this, sign] { Press(sign); });
}

void CodePuzzle::Show() {
  for (int sign = 1; sign <= board_.Signs(); ++sign)
    scene[Sign(sign)].input = !board_.IsPressed(sign) && !board_.IsSolved();
  if (!board_.IsSolved()) Get<Hints>().hint[Event()].clk_place = Sign(board_.Next());
}

void CodePuzzle::Press(int sign) {
  board_.Press(sign);
  CodePuzzle::Show();  // not the puzzle's own pictures: Respond moves them
  Moved(Respond(sign));
}

// The wrong sign stays on the board until Refuse has ended, and only then is it taken back and
// shown. Both closures carry the hold, so it lasts through the wait and the refusal.
void CodePuzzle::GoOn(double seconds) {
  if (!board_.IsWrong()) return PuzzleModule::GoOn(seconds);
  Get<Timing>().DelayFunc(seconds, [this, held = Hold()] {
    Refuse([this, held] {
      board_.TakeBack();
      Show();
      Moved();
    });
  });
}
