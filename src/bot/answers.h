// Tips, talks, films, windows and notes come up over the game, and want an answer before it goes on.
#pragma once

#include <string>

#include "rules/application.h"

// Says what it has answered; "": nothing came up.
std::string AnswerWhatCameUp(Application& game);
