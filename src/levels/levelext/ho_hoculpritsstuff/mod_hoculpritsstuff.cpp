// The wardrobe of a woman with three names. What the strip of film shows lies about, some of it in her bag.
#include "content/story_room.h"

class ho_hoculpritsstuff : public StoryRoom {
  using StoryRoom::StoryRoom;

  void Describe() override {
    search({.host = "secretroom",
            .after = {"use_snakebuckle"},
            .tasks = {"obj1", "obj2", "obj3", "obj4", "obj5", "obj6", "obj7", "obj8", "obj9", "obj10",
                      "obj11", "obj12"},
            .freed = {{.task = "obj2", .also = {"obj7", "obj10"}, .sound = "aud_clk_leather"}},
            .strip = 7,
            .prize = "heartamulet",
            .new_task = "task4_3"});
    note({.name = "hoculpritsstuff_note"});
    comment({.name = "trunk"});
    comment({.name = "cases"});
    comment({.name = "hatbox"});
  }
};

template struct Registered<ho_hoculpritsstuff, "ho_hoculpritsstuff">;
