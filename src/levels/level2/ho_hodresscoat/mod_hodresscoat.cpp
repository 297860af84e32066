// The butler's sewing corner, behind the master's dress coat: animals among ribbons and spools.
#include "content/story_room.h"

class ho_hodresscoat : public StoryRoom {
  using StoryRoom::StoryRoom;

  void Describe() override {
    search({.host = "servantshouse",
            .after = {"use_keychain"},
            .tasks = {"obj_1", "obj_2", "obj_3", "obj_4", "obj_5", "obj_6", "obj_7", "obj_8", "obj_9",
                      "obj_10", "obj_11", "obj_12"},
            .strip = 7,
            .prize = "butlerskey"});
  }
};

template struct Registered<ho_hodresscoat, "ho_hodresscoat">;
