/*
 * Hands Announce a callback that fills in name and icon by the achievement's id, so Announce
 * decides when they change.
 */
#include "interface/int_achievements.h"

void int_achievements::ShowAchievement(const std::string& id, Action told) {
  Announce(
      [this, id] {
        scene["txt_int_achievements_name"].text = "str_achievements_name_" + id;
        scene["spr_int_achievements_icon"].res = "assets/levels/menu/rm_achievements/spr_achievements_" + id;
      },
      std::move(told));
}

template struct Registered<int_achievements, "int_achievements">;
