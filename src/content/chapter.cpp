#include "content/chapter.h"

#include <algorithm>

#include "content/check.h"
#include "interface/int_button_task.h"
#include "interface/mod_interface.h"
#include "rules/audio.h"
#include "rules/game_modes.h"
#include "rules/gates.h"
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

  game = {};
  Describe();
  const auto first_room = std::ranges::find_if(
      game.room_names, [](const std::string& place) { return place.starts_with("rm_"); });
  std::vector<std::string> beside_story;
  if (platform.config.Flag("edition.collector"))
    beside_story = {"rm_achievements", "rm_collectibles", "rm_collectibles2"};
  Get<Levels>().LevelLoad(name, name == "levelext" ? "ext" : "std", *first_room, param, beside_story);
  Get<int_button_task>().Update();
  Get<GameModes>().UpdatePerformanceMode();
  Get<Gates>().StartSparkles();
  Get<Audio>().PlayMusEnv();
  Get<Check>().Run();
}
