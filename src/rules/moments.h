// Takes a game of its own to a place, for a picture of what is to be done there.
#pragma once

#include "platform/platform.h"
#include "shared/profile.h"

// "level1@get_cipher get_letterknife": what comes next at one place, as if all before the first of these
// events had happened. The picture shows the place where that is done, and lights up what is to be pressed.
// "=1" at the end solves the puzzle there, "=2" also its second stage.
// "level1@rm_hall", and whatever tells one time from another: that room, as a visit from the album finds it.
// "std@" or "ext@", and whatever tells one time from another: where this player has left that story.
Moment TakeTo(const std::string& picture, const Profile& player, const Config& config);
