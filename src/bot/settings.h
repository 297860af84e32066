// How the bot plays, as `--set bot.start=1`. What there is stands in shared/game_config.cpp.
#pragma once

#include <string>

#include "platform/config.h"

double BotSetting(const Config& config, const std::string& name);

// What is wrong with "bot.clicker.get_cipher": that no chapter has such an event. Else "".
std::string FaultOfClicker(const std::string& key);
