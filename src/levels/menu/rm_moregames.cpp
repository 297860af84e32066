// A picture house with the posters of two earlier cases. A press on a poster leads to its shop.
#include "interface/interface.h"
#include "interface/windows.h"
#include "rules/travel.h"
#include "shared/audio.h"
#include "shared/cursors.h"
#include "shared/place.h"

class rm_moregames : public Place {
 public:
  using Place::Place;

  void Init() override {
    // The key is part of the names of the objects and of the shop's entry in the configuration.
    // The handlers capture it by value, since the loop's string is gone when they run.
    for (const std::string key : {"vy1", "vy2"}) {
      Object& poster = scene["obj_moregames_game_" + key];
      poster.event_mdown = [this, key] { OpenShop(key); };
      poster.event_menter = [this] { Get<Cursors>().ShowCursor(CURSOR_LOUPE); };
      poster.event_mleave = [this] { Get<Cursors>().ShowCursor(CURSOR_DEFAULT); };
      scene["spr_moregames_game_" + key + "_ce"].visible = IsCollector();
    }
    Get<Interface>().MakeButton({"btn_moregames_button_main_menu", [this] { GoBack(); }});
  }

  // Clicks by itself, because the button made in Init does nothing but call this.
  bool GoBack() override {
    Get<Audio>().PlayAudio("sfx", "audio/aud_click_menu");
    Get<Travel>().GotoRoom("rm_menu");
    return true;
  }

 private:
  bool IsCollector() const { return platform.config.Flag("edition.collector"); }

  void OpenShop(const std::string& key) {
    Get<Audio>().PlayAudio("sfx", "audio/aud_click_menu");
    // Whatever isn't a mac, phones included, takes the "win" link. For "vy1" in the collector's
    // edition on a mac the key below becomes "shop.vy1.mac_ce".
    const std::string family = platform.config["platform"] == "mac" ? "mac" : "win";
    const std::string link = platform.config["shop." + key + "." + family + (IsCollector() ? "_ce" : "_se")];
    if (!platform.OpenLink(link)) Get<Windows>().Tell("noshop");
  }
};

template struct Registered<rm_moregames, "rm_moregames">;
