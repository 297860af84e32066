// What Lorne the customs officer has left behind.
#include "content/story_room.h"

class ho_hokilledpersonsstuff : public StoryRoom {
  using StoryRoom::StoryRoom;

  void Describe() override {
    // Only obj_12 has a freed entry, with the piece amulet and a sound of its own. That entry
    // refers to the task by name, so renaming it means changing both places.
    search({.host = "cluestorage",
            .after = {"use_skullamulet", "use_bonesamulet"},
            .tasks = {"obj_1", "obj_2", "obj_3", "obj_4", "obj_5", "obj_6", "obj_7", "obj_8", "obj_9",
                      "obj_10", "obj_11", "obj_12"},
            .freed = {{.task = "obj_12", .pieces = {"amulet"}, .sound = "aud_ins_amulet"}},
            .prize = "adhesivetape4"});
  }
};

template struct Registered<ho_hokilledpersonsstuff, "ho_hokilledpersonsstuff">;
