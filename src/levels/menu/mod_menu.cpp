// Where the game begins, and where every chapter leads back to.
#include "interface/interface.h"
#include "rules/levels.h"
#include "shared/game_modes.h"
#include "shared/place.h"

// The widgets are added and the game state is emptied before the rooms of the menu are loaded.
class menu : public EntryModule {
 public:
  using EntryModule::EntryModule;

  void Start(const std::string& param) override {
    Interface& screen = Get<Interface>();
    screen.WidgetAdd("int_strategy_guide", 5);
    screen.WidgetAdd("int_dialog_video", 26);
    screen.WidgetAdd("int_lock", 1490);
    screen.WidgetAdd("int_window", 1500);
    screen.WidgetAdd("int_pause", 2000);
    game = {};
    Get<Levels>().MenuLoad(
        param, {"rm_obb", "rm_intro", "rm_menu", "rm_sequel", "rm_moregames", "rm_credits", "rm_extra",
                "rm_achievements", "rm_collectibles", "rm_collectibles2", "rm_mysteryroom", "rm_expedition"});
    // On Android the setting is written at every start of the menu, so another value does not
    // outlast it. It is in place before UpdatePerformanceMode is called.
    if (platform.config["platform"] == "android") platform.settings.Set("performance_mode", 1);
    Get<GameModes>().UpdatePerformanceMode();
  }
};

template struct Registered<menu, "menu">;
