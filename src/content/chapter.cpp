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
  AddWidgets(replay);
  const auto first_room = std::ranges::find_if(
      game.room_names, [](const std::string& place) { return place.starts_with("rm_"); });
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

// What is played again has nothing to carry and no way to find; in a room that is visited nothing is asked,
// either.
void Chapter::AddWidgets(const std::string& replay) {
  interface& screen = Get<interface>();
  const auto add = [&](bool wanted, const char* widget, double layer) {
    if (wanted) screen.WidgetAdd(widget, layer);
  };
  const bool is_story = replay.empty(), is_visit = replay == "exp";
  add(!is_visit, "int_infopanel", 12);
  add(!is_visit, "int_button_reset", 2);
  add(!is_visit, "int_button_cd", 3);
  add(is_story, "int_inventory", 14);
  add(is_story, "int_button_lock", 5);
  add(true, "int_button_menu", 15);
  add(is_story, "int_button_map", 15);
  add(!is_story, "int_button_back", 15);
  add(!is_visit, "int_button_hint", 15);
  add(!is_visit, "int_button_skip", 15);
  add(is_story && platform.config.Flag("edition.collector"), "int_button_guide", 16);
  add(true, "int_frame_subroom", 8);
  add(true, "int_cluepopup", 20);
  add(!is_visit, "int_dialog_hint", 25);
  add(true, "int_dialog_character", 26);
  add(true, "int_dialog_video", 26);
  add(is_story, "int_deploy_inv", 10);
  add(!is_visit, "int_taskminipanel", 11);
  add(!is_visit, "int_taskpanel", 12);
  add(is_story, "int_dialog_ho", 16);
  add(is_story, "int_map", 26);
  add(is_story, "int_strategy_guide", 28);
  add(true, "int_popup", 30);
  add(is_story, "int_button_task", 0);
  add(is_story, "int_dialog_task", 20);
  add(true, "int_achievements", 25);
  add(true, "int_button_collectibles", 25);
  add(true, "int_button_collectibles2", 25);
  add(true, "int_tutorial", 27);
  add(true, "int_dialog", 60);
  add(true, "int_blackbartext", 1480);
  add(true, "int_lock", 1490);
  add(true, "int_window", 1500);
  add(true, "int_pause", 2000);
}
