#include "content/chapter.h"

#include <algorithm>

#include "content/check.h"
#include "interface/mod_interface.h"
#include "rules/audio.h"
#include "shared/bus.h"
#include "shared/levels.h"
#include "shared/names.h"

void Chapter::Start(const std::string& param) {
  interface& screen = Get<interface>();
  screen.WidgetAdd("int_inventory", 14);
  screen.WidgetAdd("int_frame_subroom", 8);
  screen.WidgetAdd("int_popup", 30);
  screen.WidgetAdd("int_blackbartext", 1480);
  screen.WidgetAdd("int_lock", 1490);
  screen.WidgetAdd("int_window", 1500);
  screen.WidgetAdd("int_pause", 2000);

  game = {};
  Describe();
  const auto first_room = std::ranges::find_if(
      game.room_names, [](const std::string& place) { return place.starts_with("rm_"); });
  Get<Levels>().LevelLoad(name, name == "levelext" ? "ext" : "std", *first_room, param);
  for (const std::string& place : game.room_names)
    Get<Bus>().CallEventHandler("update_performance_mode_" + GetObjectName(place));
  Get<Audio>().PlayMusEnv();
  Get<Check>().Run();
}
