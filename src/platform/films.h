// A film is a series of still pictures, each shown until its line could be heard and read.
#pragma once

#include "platform/scene.h"

struct FilmPicture {
  std::string path, line;  // its line is a text, or ""
  double begins, ends;     // in seconds
};

// The object "vid_agency_trip" shows "film_trip_1" with the line "<its title>_1", and so on.
std::vector<FilmPicture> PicturesOf(const Scene& scene, const Object& film);

// Goes on with the next picture. False when the last one is shown already.
bool TurnToNextPicture(const Scene& scene, Object& film);
