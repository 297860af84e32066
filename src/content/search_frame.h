// What a search needs around it: the ways into a scene and out of it, its music, and what the win brings.
#pragma once

#include "content/search.h"
#include "content/story_place.h"

class SearchFrame {
 public:
  SearchFrame(StoryPlace& place, const SearchRecord& record);

  void Make();
  Hint Way() const;  // to the search
  Change GivePrize() const;
  std::string ExitRoom() const { return is_scene_ ? "rm_" + std::string(record_.host) : ""; }

  void Begin();
  void Leave();
  void Win();  // all is found: the prize, and back

 private:
  void End();
  std::string Prize() const { return "spr_" + own_ + "_win"; }

  StoryPlace& place_;
  const SearchRecord& record_;
  const std::string own_;
  const bool is_scene_;
};
