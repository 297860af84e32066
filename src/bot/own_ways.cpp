#include "bot/own_ways.h"

// Such as: bot.own_ways["win_mgstar"].action = [&bot] { ... }. So far all can be played as the records tell.
void AddOwnWays(Bot& /*bot*/) {}
