// Controls that do one thing each.
#include "interface/int_strategy_guide.h"
#include "interface/windows.h"
#include "rules/composite_items.h"
#include "rules/gates.h"
#include "rules/minigames.h"
#include "rules/replays.h"
#include "rules/travel.h"
#include "shared/audio.h"
#include "windows/int_map.h"

namespace {

// Shared base of the buttons that set a direction: -1 for menu, map and back, 1 for the guide.
// DIRECTION is inherited, so it has to be assigned in the constructor's body and can't stand in
// the initialiser list.
class EdgeButton : public Widget {
 protected:
  EdgeButton(Hub& hub, int direction) : Widget(hub) { DIRECTION = direction; }
};

class int_button_menu : public EdgeButton {
 public:
  explicit int_button_menu(Hub& hub) : EdgeButton(hub, -1) {}
  void Init() override {
    const auto press = [this] { Get<Windows>().DialogWindowShow("options", "game"); };
    Get<Interface>().MakeButton({"obj_int_button_menu", press});
  }
  // Asks again at each update, since whether there are corners can change with the screen.
  void WideScreenUpdate() override { scene["spr_corner_left"].visible = Get<Interface>().HasCorners(); }
};

class int_button_map : public EdgeButton {
 public:
  explicit int_button_map(Hub& hub) : EdgeButton(hub, -1) {}
  void Init() override {
    // The open composite item and the subrooms are closed before the map appears. If the map is
    // already open, MapShow returns at once, but the sound and the closing have happened all the
    // same.
    const auto press = [this] {
      Get<Audio>().PlayAudio("sfx", "audio/aud_map_open");
      Get<CompositeItems>().HideDeployInv();
      Get<Travel>().CloseSubRoomAll();
      Get<int_map>().MapShow();
    };
    Get<Interface>().MakeButton({"obj_int_button_map_button", press});
  }
};

// Wires its events by hand instead of using MakeButton, because pointing at it is handled by
// Gates, as for a way out of a room. Entering and leaving must pass the same object name.
class int_button_back : public EdgeButton {
 public:
  explicit int_button_back(Hub& hub) : EdgeButton(hub, -1) {}
  void Init() override {
    Object& button = scene["obj_int_button_back"];
    button.takes_nothing = true;
    button.event_mdown = [this] {
      Get<Audio>().PlayAudio("sfx", "audio/aud_click_menu");
      Get<Replays>().Leave();
    };
    button.event_menter = [this] { Get<Gates>().PointAtWayBack(CURSOR_HAND, "obj_int_button_back"); };
    button.event_mleave = [this] { Get<Gates>().GateMouseLeave("obj_int_button_back"); };
  }
};

class int_button_guide : public EdgeButton {
 public:
  explicit int_button_guide(Hub& hub) : EdgeButton(hub, 1) {}
  void Init() override {
    // Like the other handlers here, it looks up its partners when pressed, not in Init, so Init
    // doesn't need them.
    const auto press = [this] {
      platform.phone.Analytics("OpenStrategyGuide", {});
      Get<Audio>().PlayAudio("sfx", "audio/aud_click_menu");
      Get<int_strategy_guide>().StrategyGuideShow();
    };
    Get<Interface>().MakeButton({"obj_int_button_guide", press});
  }
};

// Not an EdgeButton: it has no direction and names the info panel's object as its parent.
class int_button_reset : public Widget {
 public:
  using Widget::Widget;
  std::string Parent() const override { return "obj_int_infopanel_reset"; }
  void Init() override {
    Get<Interface>().MakeButton({"obj_int_button_reset_impl", [this] { Get<Minigames>().Reset(); }});
  }
};

}  // namespace

// The classes are in an unnamed namespace, so no other source file can refer to them. These lines
// tie each to its name string, and a new button needs a line of its own.
template struct Registered<int_button_menu, "int_button_menu">;
template struct Registered<int_button_map, "int_button_map">;
template struct Registered<int_button_back, "int_button_back">;
template struct Registered<int_button_guide, "int_button_guide">;
template struct Registered<int_button_reset, "int_button_reset">;
