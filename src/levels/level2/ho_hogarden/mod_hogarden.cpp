// The butler's flowerbed by violet light: somebody has dug here, and lost something that burns.
#include "content/story_room.h"

class ho_hogarden : public StoryRoom {
  using StoryRoom::StoryRoom;

  void Describe() override {
    search({.host = "outsidebutlershouse",
            .after = {"use_uvlantern"},
            .tasks = {"obj_1", "obj_2", "obj_3", "obj_4", "obj_5", "obj_6", "obj_7", "obj_8", "obj_9",
                      "obj_10", "obj_11", "obj_12"},
            .freed = {{.task = "obj_12", .pieces = {"obj_12_1"}, .sound = "aud_use_handle"}},
            .prize = "lighter"});
    note({.name = "hogarden_note"});
  }
};

template struct Registered<ho_hogarden, "ho_hogarden">;
