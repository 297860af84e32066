// Takes a game of its own to a place, for a picture of it.
#pragma once

#include "platform/platform.h"

// "assets/levels/level1/rm_agency/zz_desktop@get_cipher": as if all before that event had happened.
Moment TakeTo(const std::string& picture, const Config& config);
