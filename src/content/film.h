#pragma once

#include "content/steps.h"

// Drawn pictures with their lines: "film_trip_1" with "str_agency_trip_1" and so on, shown by
// "vid_agency_trip". All other sounds give way to it; afterwards the track begins, or the rotation.
Step Film(Name name, Name track = "");
