#include "content/chapter.h"

#include <algorithm>

#include "content/check.h"
#include "interface/int_button_task.h"
#include "interface/mod_interface.h"
#include "rules/achievements.h"
#include "rules/gates.h"
#include "rules/levels.h"
#include "rules/replays.h"
#include "shared/audio.h"
#include "shared/chapters.h"
#include "shared/game_modes.h"
#include "shared/names.h"

namespace {

// Who plays a scene again has nothing to carry and no way to find; who visits a room has no task, either.
enum In { story = 1, again = 2, visit = 4, replays = again | visit, tasks = story | again, always = 7 };

constexpr struct {
  const char* name;
  double layer;
  int in;
} widgets[] = {
    {"int_infopanel", 12, tasks},
    {"int_button_reset", 2, tasks},
    {"int_button_cd", 3, tasks},
    {"int_inventory", 14, story},
    {"int_button_lock", 5, story},
    {"int_button_menu", 15, always},
    {"int_button_map", 15, story},
    {"int_button_back", 15, replays},
    {"int_button_hint", 15, tasks},
    {"int_button_skip", 15, tasks},
    {"int_frame_subroom", 8, always},
    {"int_cluepopup", 20, always},
    {"int_dialog_hint", 25, story},
    {"int_dialog_character", 26, always},
    {"int_dialog_video", 26, always},
    {"int_deploy_inv", 10, story},
    {"int_taskminipanel", 11, story},
    {"int_button_mini_ho", 11, story},
    {"int_taskpanel", 12, tasks},
    {"int_itempanel", 12, tasks},
    {"int_dialog_ho", 16, story},
    {"int_map", 26, story},
    {"int_strategy_guide", 28, story},
    {"int_popup", 30, always},
    {"int_button_task", 0, story},
    {"int_dialog_task", 20, story},
    {"int_achievements", 25, always},
    {"int_panel_notification", 25, always},
    {"int_button_collectibles", 25, always},
    {"int_button_collectibles2", 25, always},
    {"int_tutorial", 27, always},
    {"int_dialog", 60, always},
    {"int_blackbartext", 1480, always},
    {"int_lock", 1490, always},
    {"int_window", 1500, always},
    {"int_pause", 2000, always},
};

}  // namespace

void Chapter::Start(const std::string& param) {
  game = {};
  Describe();
  const bool is_place = std::ranges::find(game.room_names, param) != game.room_names.end();
  const std::string replay = is_place ? Replays::SectionOf(param) : "";
  AddWidgets(replay);
  const auto first_room = std::ranges::find_if(
      game.room_names, [](const std::string& place) { return place.starts_with("rm_"); });
  const std::string section = replay.empty() ? StoryOf(name) : replay;
  std::vector<std::string> beside_story = {"rm_credits"};
  if (platform.config.Flag("edition.collector"))
    beside_story.insert(beside_story.end(), {"rm_achievements", "rm_collectibles", "rm_collectibles2"});
  Get<Levels>().LevelLoad(name, section, *first_room, param, beside_story);
  Get<int_button_task>().Update();
  Get<GameModes>().UpdatePerformanceMode();
  Get<Gates>().StartSparkles();
  Get<Achievements>().TellSoon();
  Get<Audio>().LeaveMusEnv();
  if (replay.empty()) Get<Check>().Run();
}

std::vector<std::string> Chapter::Places() {
  game = {};
  Describe();
  return std::exchange(game, {}).room_names;
}

void Chapter::AddWidgets(const std::string& replay) {
  const int now = replay.empty() ? story : replay == "scr" ? again : visit;
  for (const auto& widget : widgets)
    if (widget.in & now) Get<interface>().WidgetAdd(widget.name, widget.layer);
  if (now == story && platform.config.Flag("edition.collector") &&
      !platform.config.Flag("edition.free_to_play"))
    Get<interface>().WidgetAdd("int_button_guide", 16);
}
