// The armoury behind the corridor's weapon stand.
#include "content/story_room.h"

class ho_howeapon : public StoryRoom {
  using StoryRoom::StoryRoom;

  void Describe() override {
    // obj_1 stands both in tasks and in freed, so a rename has to reach both. Its three pieces are
    // not in tasks, which stays at twelve names.
    search(
        {.host = "corridor",
         .after = {"use_flail", "use_sword"},
         .tasks = {"obj_1", "obj_2", "obj_3", "obj_4", "obj_5", "obj_6", "obj_7", "obj_8", "obj_9", "obj_10",
                   "obj_11", "obj_12"},
         .freed = {{.task = "obj_1", .pieces = {"obj_1_1", "obj_1_2", "obj_1_3"}, .sound = "aud_ins_shield"}},
         .tutorial = "tutorial_ho2",
         .prize = "oiler"});
  }
};

template struct Registered<ho_howeapon, "ho_howeapon">;
