// A glimpse of what comes next: a night train that is about to leave.
#include "levels/menu/room_button.h"
#include "rules/travel.h"
#include "shared/place.h"

class rm_sequel : public Place {
 public:
  using Place::Place;

  void Init() override {
    MakeRoomButton(hub, "btn_sequel_button_menu", [this] { GoBack(); });
  }

  bool GoBack() override {
    Get<Travel>().GotoRoom("rm_menu");
    return true;
  }
};

template struct Registered<rm_sequel, "rm_sequel">;
