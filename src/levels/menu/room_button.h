// The buttons of the menu's rooms: they ring softly when the pointer comes, and click when they are pressed.
#pragma once

#include "shared/hub.h"

// The glow is found as by `Interface::MakeButton`, unless it is named.
void MakeRoomButton(Hub& hub, const std::string& button, Action press, const std::string& glow = "");
