/*
 * Connects the five signs of the safe with the code board. A press goes to the board first, and
 * the board's answer decides whether the hint moves on, the puzzle is reported as moved, or the
 * row is cleared after two delays. Show redraws the signs from the board.
 */
#include "levels/level1/rm_agency/code_lock.h"

#include "interface/int_lock.h"
#include "interface/timing.h"
#include "rules/hints.h"

namespace {

std::string Sign(int button) { return "spr_cardindex_button" + std::to_string(button); }

}  // namespace

void CodeLock::Init() {
  for (int button = 1; button <= CodeBoard::buttons; ++button)
    OnPress(Sign(button), [this, button] { Press(button); });
}

void CodeLock::Show() {
  for (int button = 1; button <= CodeBoard::buttons; ++button) {
    scene[Sign(button)].alp = board_.IsPressed(button);
    scene[Sign(button)].input = !board_.IsPressed(button) && !board_.IsSolved();
  }
  if (!board_.IsSolved()) Get<Hints>().hint[Event()].clk_place = Sign(board_.Next());
}

void CodeLock::Press(int button) {
  board_.Press(button);
  Sound("audio/level1/aud_clk_safe" + std::to_string(board_.Presses()));
  scene[Sign(button)].input = false;
  Fade(Sign(button), 1, 0.3);
  // Next() has no button to give for a full row: a wrong one was sorted out here, and a solved one
  // skips the hint.
  if (!board_.IsWrong()) {
    if (!board_.IsSolved()) Get<Hints>().hint[Event()].clk_place = Sign(board_.Next());
    return Moved(0.3);
  }
  // All three stay lit for a moment, then the player tries anew.
  Get<int_lock>().Lock(true);
  Get<Timing>().DelayFunc(0.5, [this] {
    Sound("audio/aud_wrongapply3");
    for (int lit = 1; lit <= CodeBoard::buttons; ++lit)
      if (board_.IsPressed(lit)) Fade(Sign(lit), 0);
    // The second wait lets the signs fade. Reset comes only now because the loop above still needs
    // the presses to know which are lit.
    Get<Timing>().DelayFunc(0.5, [this] {
      Get<int_lock>().Lock(false);
      board_.Reset();
      Show();
      Moved();
    });
  });
}
