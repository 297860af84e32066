// A room of the extras from which something is played again.
#pragma once

#include "levels/menu/room_button.h"
#include "rules/travel.h"
#include "shared/audio.h"
#include "shared/names.h"
#include "shared/place.h"

class ReplayRoom : public Place {
 public:
  using Place::Place;

  void PreClose() override { Get<Audio>().StopAllEnv(); }
  bool GoBack() override {
    Get<Travel>().GotoRoom("rm_extra");
    return true;
  }

 protected:
  // "next" is the object "obj_expedition_button_next".
  void Add(const std::string& button, Action press) {
    const std::string control = GetObjectName(name) + "_button_" + button;
    MakeRoomButton(hub, "obj_" + control, std::move(press), "spr_" + control + "_focus");
  }
};
