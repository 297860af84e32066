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
  game = {};
  Describe();
  const bool is_place = std::ranges::find(game.room_names, param) != game.room_names.end();
  const std::string replay = is_place ? Replays::SectionOf(param) : "";
  AddWidgets(!replay.empty());
  const auto first_room = std::ranges::find_if(
      game.room_names, [](const std::string& place) { return place.starts_with("rm_"); });
  const std::string section = !replay.empty() ? replay : name == "levelext" ? "ext" : "std";
  Get<Levels>().LevelLoad(name, section, *first_room, param);
  Get<int_button_task>().Update();
  Get<GameModes>().UpdatePerformanceMode();
  Get<Gates>().StartSparkles();
  Get<Audio>().PlayMusEnv();
  Get<Check>().Run();
}

std::vector<std::string> Chapter::Places() {
  game = {};
  Describe();
  return std::exchange(game, {}).room_names;
}

// What is played again has nothing to carry, and no way to find.
void Chapter::AddWidgets(bool is_replay) {
  interface& screen = Get<interface>();
  const auto of_story = [&](const char* widget, double layer) {
    if (!is_replay) screen.WidgetAdd(widget, layer);
  };
  screen.WidgetAdd("int_infopanel", 12);
  screen.WidgetAdd("int_button_reset");
  screen.WidgetAdd("int_button_cd");
  of_story("int_inventory", 14);
  of_story("int_button_lock", 5);
  of_story("int_button_map", 15);
  if (is_replay) screen.WidgetAdd("int_button_back", 15);
  for (const char* button : {"int_button_menu", "int_button_hint", "int_button_skip"})
    screen.WidgetAdd(button, 15);
  if (platform.config.Flag("edition.collector")) of_story("int_button_guide", 16);
  screen.WidgetAdd("int_frame_subroom", 8);
  screen.WidgetAdd("int_cluepopup", 20);
  screen.WidgetAdd("int_dialog_hint", 25);
  screen.WidgetAdd("int_dialog_character", 26);
  screen.WidgetAdd("int_dialog_video", 26);
  of_story("int_deploy_inv", 10);
  screen.WidgetAdd("int_taskminipanel", 11);
  screen.WidgetAdd("int_taskpanel", 12);
  screen.WidgetAdd("int_dialog_ho", 16);
  of_story("int_map", 26);
  of_story("int_strategy_guide", 28);
  screen.WidgetAdd("int_popup", 30);
  of_story("int_button_task", 0);
  of_story("int_dialog_task", 20);
  screen.WidgetAdd("int_achievements", 25);
  screen.WidgetAdd("int_button_collectibles", 25);
  screen.WidgetAdd("int_button_collectibles2", 25);
  screen.WidgetAdd("int_tutorial", 27);
  screen.WidgetAdd("int_dialog", 60);
  screen.WidgetAdd("int_blackbartext", 1480);
  screen.WidgetAdd("int_lock", 1490);
  screen.WidgetAdd("int_window", 1500);
  screen.WidgetAdd("int_pause", 2000);
}
