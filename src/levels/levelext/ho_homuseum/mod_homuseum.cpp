// Vira's souvenirs, broken on their way home. The lit map opens when all halves have met.
#include "content/story_room.h"

class ho_homuseum : public StoryRoom {
  using StoryRoom::StoryRoom;

  void Describe() override {
    // The list holds twelve numbered tasks and then win, which has no number. The two halves of a
    // pair differ in their ending, _1 or _2, so sprites for a new pair must keep to these endings.
    search({.host = "memoryroom",
            .after = {"use_southmap", "use_westmap", "use_matches4"},
            .tasks = {"obj1", "obj2", "obj3", "obj4", "obj5", "obj6", "obj7", "obj8", "obj9", "obj10",
                      "obj11", "obj12", "win"},
            .last_appears = "anm_homuseum_win",
            .last_sound = "aud_map_hide_open",
            .last_event = "map_open",
            .pair = {"_1", "_2"},
            .last_thing = "spr_ho_homuseum_picklock",
            .pair_sound = "aud_clk_sign",
            .wrong_pairs = 3,
            .win = {Music("audio/aud_before_action_mus")},
            .prize = "picklock4"});
  }
};

template struct Registered<ho_homuseum, "ho_homuseum">;
