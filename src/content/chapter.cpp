#include "content/chapter.h"

#include <algorithm>

#include "content/check.h"
#include "interface/int_button_task.h"
#include "interface/mod_interface.h"
#include "rules/audio.h"
#include "rules/game_modes.h"
#include "rules/gates.h"
#include "rules/replays.h"
#include "shared/levels.h"
#include "shared/names.h"

void Chapter::Start(const std::string& param) {
  interface& screen = Get<interface>();
  screen.WidgetAdd("int_infopanel", 12);
  screen.WidgetAdd("int_button_reset");
  screen.WidgetAdd("int_button_cd");
  screen.WidgetAdd("int_inventory", 14);
  screen.WidgetAdd("int_button_lock");
  for (const char* button : {"int_button_menu", "int_button_map", "int_button_hint", "int_button_skip"})
    screen.WidgetAdd(button, 15);
  if (platform.config.Flag("edition.collector")) screen.WidgetAdd("int_button_guide", 16);
  screen.WidgetAdd("int_frame_subroom", 8);
  screen.WidgetAdd("int_cluepopup", 20);
  screen.WidgetAdd("int_dialog_hint", 25);
  screen.WidgetAdd("int_dialog_character", 26);
  screen.WidgetAdd("int_dialog_video", 26);
  screen.WidgetAdd("int_deploy_inv", 10);
  screen.WidgetAdd("int_taskminipanel", 11);
  screen.WidgetAdd("int_button_mini_ho", 11);
  screen.WidgetAdd("int_taskpanel", 12);
  screen.WidgetAdd("int_itempanel", 12);
  screen.WidgetAdd("int_dialog_ho", 16);
  screen.WidgetAdd("int_map", 26);
  screen.WidgetAdd("int_strategy_guide", 28);
  screen.WidgetAdd("int_popup", 30);
  screen.WidgetAdd("int_button_task", 0);
  screen.WidgetAdd("int_dialog_task", 20);
  screen.WidgetAdd("int_achievements", 25);
  screen.WidgetAdd("int_button_collectibles", 25);
  screen.WidgetAdd("int_button_collectibles2", 25);
  screen.WidgetAdd("int_tutorial", 27);
  screen.WidgetAdd("int_dialog", 60);
  screen.WidgetAdd("int_blackbartext", 1480);
  screen.WidgetAdd("int_lock", 1490);
  screen.WidgetAdd("int_window", 1500);
  screen.WidgetAdd("int_pause", 2000);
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
    {"int_taskpanel", 12, tasks},
    {"int_dialog_ho", 16, story},
    {"int_map", 26, story},
    {"int_strategy_guide", 28, story},
    {"int_popup", 30, always},
    {"int_button_task", 0, story},
    {"int_dialog_task", 20, story},
    {"int_achievements", 25, always},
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
  std::vector<std::string> beside_story;
  if (platform.config.Flag("edition.collector"))
    beside_story = {"rm_achievements", "rm_collectibles", "rm_collectibles2"};
  Get<Levels>().LevelLoad(name, name == "levelext" ? "ext" : "std", *first_room, param, beside_story);
  const std::string section = !replay.empty() ? replay : name == "levelext" ? "ext" : "std";
  Get<Levels>().LevelLoad(name, section, *first_room, param);
  Get<int_button_task>().Update();
  Get<GameModes>().UpdatePerformanceMode();
  Get<Gates>().StartSparkles();
  Get<Audio>().PlayMusEnv();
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
  if (now == story && platform.config.Flag("edition.collector"))
    Get<interface>().WidgetAdd("int_button_guide", 16);
}
