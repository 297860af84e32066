// A film is a series of still pictures, each shown as long as the others.
#pragma once

#include "platform/scene.h"

// The object "vid_agency_trip" shows "film_trip_1", "film_trip_2" and so on.
std::vector<std::string> PicturesOf(const Scene& scene, const Object& film);

// Goes on with the next picture. False when the last one is shown already.
bool TurnToNextPicture(const Scene& scene, Object& film);
