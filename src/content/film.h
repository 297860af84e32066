#pragma once

#include <map>

#include "content/steps.h"

// Drawn pictures with their lines: "film_trip_1" with "str_agency_trip_1" and the voice "aud_trip_1_voc", and
// so on, shown by "vid_agency_trip". All other sounds give way to it; afterwards the track begins, or the
// rotation. A picture can have a noise: {{2, "aud_glass"}}. The button that skips it comes after so many
// seconds.
Step Film(Name name, Name track = "", const std::map<size_t, std::string>& noises = {}, double skip_time = 0);
// The film that a story ends with.
Step LastFilm(Name name);
