// What can be set, in assets/config.json and by `--set`.
#pragma once

#include "platform/config.h"

// What the game is configured with, and where the player's own pictures and music lie. Throws BadFile.
Config GameConfig();

// What is wrong with a setting, or "".
std::string FaultOfSetting(const std::string& key, const std::string& value);

// All settings, each in a line that explains it.
std::string ListOfSettings();
