#pragma once

#include "content/steps.h"
#include "rules/talks.h"

// A talk: `speakers` has a name for each phrase, or "" where nobody says it. In the agency the first phrase
// of "rizidur1" is the text "str_agency_rizidur1_1". Who of them stands in the room is not seen there
// meanwhile. `turns`: questions to choose from, and things to be seen to.
Step Talk(Name name, const Names& speakers, Name stands = "", const std::vector<Turn>& turns = {});
