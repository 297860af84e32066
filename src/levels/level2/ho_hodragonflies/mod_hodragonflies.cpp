// The old aviary, where Rizidur keeps dragonflies.
#include "content/story_room.h"

// Describes one search hosted by backyard, which waits until both the wingamulet and the coin from
// the guest room have been used. Twelve tasks lead to the opener; obj_6 and obj_12 have extra
// entries under .freed.
class ho_hodragonflies : public StoryRoom {
  using StoryRoom::StoryRoom;

  void Describe() override {
    search({.host = "backyard",
            .after = {"use_wingamulet", "use_coin"},
            .tasks = {"obj_1", "obj_2", "obj_3", "obj_4", "obj_5", "obj_6", "obj_7", "obj_8", "obj_9",
                      "obj_10", "obj_11", "obj_12"},
            .freed = {{.task = "obj_6", .pieces = {"obj_6_1"}, .sound = "aud_use_oil"},
                      {.task = "obj_12", .sound = "aud_open_casket"}},
            .prize = "opener"});
  }
};

template struct Registered<ho_hodragonflies, "ho_hodragonflies">;
