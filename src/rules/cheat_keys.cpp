/*
 * Maps key codes to the buttons' own recharge calls, and to a chapter start that resets progress
 * before it switches the level.
 */
#include "rules/cheat_keys.h"

#include "interface/int_button_hint.h"
#include "interface/int_button_skip.h"
#include "rules/levels.h"
#include "rules/saves.h"

void CheatKeys::CheaterKeyPress(int key) {
  RechargeButton& hint = Get<int_button_hint>();
  // The codes run on, so 112 gives chapter 1 and 115 gives 4, the bonus chapter.
  if (key > 111 && key < 116) BeginChapter(key - 111);
  if (key == 'S') Get<int_button_skip>().Reload(0);
  if (key == 'H' && hint.GetTime() == 0)
    hint.MouseDown();
  else if (key == 'H')
    hint.Reload(0);
}

void CheatKeys::BeginChapter(int number) {
  const bool is_bonus = number == 4;
  const std::string level = is_bonus ? "levelext" : "level" + std::to_string(number);
  // This check comes before the reset, so a chapter that can't begin loses no progress.
  if (!MakerOf(level) || (is_bonus && !platform.config.Flag("edition.collector"))) return;
  Get<Saves>().ProgressReset(is_bonus ? "ext" : "std");
  Get<Levels>().LevelSwitch(level, std::to_string(number));
}
