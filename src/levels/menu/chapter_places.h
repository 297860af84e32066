// What the chapters of the game consist of, for the rooms of the menu that lead into them again. It is read
// from their own records, without starting them.
#pragma once

#include <string>
#include <vector>

struct Hub;

struct ChapterPlace {
  std::string chapter, name;
  std::vector<std::string> finds;  // events of the collection: "get_collect2_obj_7"
};

// In story order. The prefix is "rm", "ho" or "mg".
std::vector<ChapterPlace> PlacesOfChapters(Hub& hub, const std::string& prefix);
