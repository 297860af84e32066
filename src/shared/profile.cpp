#include "shared/profile.h"

#include <nlohmann/json.hpp>

NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(EventRecord, done, start)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(ProgressCommon, gamestart, gamewin, chapter, currentroom,
                                                hinttimer)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(ProgressSection, common, events)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(CustomGameMode, skip, hint, cursor, plus_inv, sparkle_area,
                                                tutorial, tasks, text, hint_value, skip_value)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(Project, name, version)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(Profile, project, gamemode, gamemode_custom,
                                                inventory_autohide, currentprogress, progress, task_current,
                                                level, bbt, wrongapply, previous_scene)

nlohmann::json ToJson(const Profile& profile) { return profile; }

std::optional<Profile> ProfileFromJson(const nlohmann::json& table, const Profile& defaults) {
  try {
    nlohmann::json filled = defaults;
    filled.update(table, true);
    return filled.get<Profile>();
  } catch (const nlohmann::json::exception&) {
    return {};
  }
}
