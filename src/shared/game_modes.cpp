/*
 * Answers which aids the chosen mode grants, and passes a change of mode on to the profile and to
 * those who listen on the bus.
 */
#include "shared/game_modes.h"

#include "shared/bus.h"
#include "shared/profile.h"

bool GameModes::Has(bool CustomGameMode::* aid) const {
  if (zt_global.gamemode == custom) return zt_global.gamemode_custom.*aid;
  if (zt_global.gamemode == hardcore)
    return aid == &CustomGameMode::sparkle_area || aid == &CustomGameMode::plus_inv;
  return aid != &CustomGameMode::tutorial || zt_global.gamemode == casual;
}

void GameModes::UpdateGameMode() {
  if (!CanBeChosen()) zt_global.gamemode = casual;  // the player may come from another edition
  std::set<std::string>& modes = zt_global.feats.modes;
  // Until the story has begun only the latest choice counts; after that each mode played is added.
  if (!zt_global.progress["std"].common.gamestart) modes.clear();
  modes.insert(mode_names[zt_global.gamemode]);
  Get<Bus>().CallEventHandler("update_game_mode");
}

void GameModes::UpdatePerformanceMode() {
  scene.LetDecorationsMove(platform.settings["performance_mode"] != 1);
}
