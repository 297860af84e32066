/*
 * Shows a remark by its text id, unless the game mode goes without text, and chooses among
 * numbered variants so that the same one doesn't come twice running.
 */
#include "rules/remarks.h"

#include "interface/int_blackbartext.h"
#include "shared/audio.h"
#include "shared/game_modes.h"

void Remarks::ShowBbt(const std::string& id, int count, bool random) {
  if (!Get<GameModes>().Has(&CustomGameMode::text)) return;
  const auto show = [this](const std::string& text) {
    if (!platform.strings.Has(text))
      platform.Log("Error:: Text not found for " + text, LogLevel::information);
    Get<int_blackbartext>().BBTShow(text);
  };
  if (count <= 1) return show(id);
  // Holds the next variant when they go in turn, but the last one shown when random. In turn, a
  // count of 3 gives _1, _2, _3, _1.
  int& variant = zt_global.bbt.try_emplace(id, 1).first->second;
  int shown = variant;
  if (random) {
    while (shown == variant) shown = platform.Random(1, count);
    variant = shown;
  } else {
    variant = shown >= count ? 1 : shown + 1;
  }
  show(id + "_" + std::to_string(shown));
}

void Remarks::WrongApply() {
  // Draws again until the number differs from the previous remark's.
  const int before = zt_global.wrongapply;
  while (zt_global.wrongapply == before) zt_global.wrongapply = platform.Random(1, 4);
  ShowBbt("bbt_wrongapply_" + std::to_string(zt_global.wrongapply));
  Get<Audio>().PlayAudio("sfx", "audio/aud_wrongapply3");
}
