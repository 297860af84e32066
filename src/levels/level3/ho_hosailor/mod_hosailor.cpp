// A sailor's chest, with all his voyages in it.
#include "content/story_room.h"

class ho_hosailor : public StoryRoom {
  using StoryRoom::StoryRoom;

  void Describe() override {
    // The hat stands here twice: as the last of the twelve tasks, and under freed, tied to the
    // piece pompom. The two names have to stay the same.
    search({.host = "thamescoast",
            .after = {"use_chesthandle"},
            .tasks = {"cigarette", "compass", "key", "helm", "hook", "horseshoe", "map", "rose", "sextant",
                      "shell", "yacht", "hat"},
            .freed = {{.task = "hat", .pieces = {"pompom"}, .sound = "aud_use_fur"}},
            .prize = "fisherphoto33",
            .piece_of = "fisherphoto33"});
  }
};

template struct Registered<ho_hosailor, "ho_hosailor">;
