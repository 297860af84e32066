#include "interface/int_achievements.h"

#include "shared/profile.h"

void int_achievements::ShowAchievement(const std::string& id) {
  Announce([this, id] {
    told_ = id;
    scene["txt_int_achievements_name"].text = "str_achievements_name_" + id;
    scene["spr_int_achievements_icon"].res = "assets/levels/menu/rm_achievements/spr_achievements_" + id;
  });
}

// One that the end of a chapter cuts short is told again in the next.
void int_achievements::Closed() {
  std::erase(zt_global.untold, told_);
  Notice::Closed();
}

template struct Registered<int_achievements, "int_achievements">;
