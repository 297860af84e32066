// The medals: what is earned shines, and the dark ones tell how they can be earned.
#include "levels/menu/bonus_room.h"
#include "rules/achievements.h"
#include "shared/profile.h"

namespace {

std::string Medal(const std::string& id) { return "spr_achievements_" + id; }

}  // namespace

class rm_achievements : public BonusRoom {
 public:
  explicit rm_achievements(Hub& hub) : BonusRoom(hub, "audio/aud_achievements_env", "audio/aud_ho_mus") {}

  void Init() override {
    MakeExit("close");
    // An invisible object takes the pointer as well: the medal answers for its dark one.
    for (const std::string& id : Achievements::All()) {
      if (!scene.Exists(Medal(id))) platform.Log("mistake in " + name + ".xml: there is no " + Medal(id));
      Explain(Medal(id), [this, id] { return Tell(id); });
    }
  }

  void PreOpen() override {
    BonusRoom::PreOpen();
    for (const std::string& id : Achievements::All()) {
      const bool is_earned = zt_global.achievements.contains(id);
      scene[Medal(id)].visible = is_earned;
      scene[Medal(id) + "_dark"].visible = !is_earned;
    }
  }

 private:
  std::vector<std::string> Tell(const std::string& id) {
    std::vector<std::string> lines = {"str_achievements_name_" + id, "str_achievements_description_" + id};
    const auto [reached, needed] = Achievements::WayTo(id, zt_global);
    if (zt_global.achievements.contains(id)) {
      lines.push_back("str_achievements_earned");
    } else if (needed > 1) {
      scene["txt_achievements_window_way"].param = {std::to_string(reached), std::to_string(needed)};
      lines.push_back("str_achievements_way");
    }
    return lines;
  }
};

template struct Registered<rm_achievements, "rm_achievements">;
