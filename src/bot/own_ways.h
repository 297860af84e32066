// Events that the bot plays in another way than their records tell, or gets past so.
#pragma once

#include <functional>

class Bot;

// Each answers true when it has acted: then the bot waits a step and looks again.
struct OwnWay {
  using Handler = std::function<bool()>;
  Handler force = {};   // before all else, as soon as the event is the next one
  Handler action = {};  // at its place, instead of the usual deed
  Handler stack = {};   // when the event is given up
  Handler lock = {};    // when the game stays locked after it
};

// Every bot is given those of this game.
void AddOwnWays(Bot& bot);
