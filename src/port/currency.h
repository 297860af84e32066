// Energy is tea, or coins.
#pragma once

#include "platform/config.h"

inline bool HasCoins(const Config& config) { return config["edition.currency"] == "coins"; }
