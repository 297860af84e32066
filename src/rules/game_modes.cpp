/*
 * Answers from the profile's game mode which aids apply, and passes word of a changed mode to the
 * two buttons and to the event's subscribers.
 */
#include "rules/game_modes.h"

#include "interface/int_button_hint.h"
#include "interface/int_button_skip.h"
#include "shared/bus.h"
#include "shared/profile.h"

bool GameModes::Has(bool CustomGameMode::*aid) const {
  if (zt_global.gamemode == custom) return zt_global.gamemode_custom.*aid;
  if (zt_global.gamemode == hardcore)
    return aid == &CustomGameMode::sparkle_area || aid == &CustomGameMode::plus_inv;
  // Casual has every aid; a mode not named here has all but the tutorial.
  return aid != &CustomGameMode::tutorial || zt_global.gamemode == casual;
}

void GameModes::UpdateGameMode() {
  Get<int_button_hint>().UpdateGameMode();
  Get<int_button_skip>().UpdateGameMode();
  Get<Bus>().CallEventHandler("update_game_mode");
}

void GameModes::UpdatePerformanceMode() { Get<Bus>().CallEventHandler("update_performance_mode"); }
