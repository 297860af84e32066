// The player's window: draws the stage, plays its sounds and hands on mouse and keys.
#pragma once

#include <optional>
#include <string>

#include "platform/platform.h"

// Opens a window and plays until it is closed, the game quits or that much game time has passed. For a player
// it fills the screen at the first start, where the desktop can do that. False: no window can be had.
bool PlayInWindow(Platform& platform, std::optional<double> seconds = {}, bool is_for_player = false);

// Tells whoever started the game from an icon, and sees no terminal.
void ShowFault(const std::string& fault);

// Writes the picture as it stands to a PNG file; needs no window.
bool SaveShot(Platform& platform, const std::string& file);

// Seconds that one frame takes as the stage stands: the first time, when its pictures must be loaded, then
// drawn from the scene, and the bare SDL calls for the same pictures.
struct FrameCost {
  double first = 0, frame = 0, bare = 0;
};
FrameCost MeasureFrame(Platform& platform);
