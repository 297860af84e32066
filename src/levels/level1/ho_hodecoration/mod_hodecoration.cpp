// The garden party that never was: its decoration lies about where the hedge hid it.
#include "content/story_room.h"

// Holds no state and no handlers: the room is stated wholly as one search and one note, passed to
// the base class.
class ho_hodecoration : public StoryRoom {
  using StoryRoom::StoryRoom;

  void Describe() override {
    // obj_3, obj_9 and obj_12 stand both in tasks and in freed, so a rename has to reach both. The
    // piece obj_3_1 is not a task itself.
    search({.host = "frontarea",
            .after = {"use_gardengnome33"},
            .tasks = {"obj_1", "obj_2", "obj_3", "obj_4", "obj_5", "obj_6", "obj_7", "obj_8", "obj_9",
                      "obj_10", "obj_11", "obj_12"},
            .freed = {{.task = "obj_3",
                       .pieces = {"obj_3_1"},
                       .sound = "aud_pick_watch",
                       .glow_sound = "aud_xx_watch"},
                      {.task = "obj_9", .sound = "aud_clk_lil_bag"},
                      {.task = "obj_12", .sound = "aud_open_case"}},
            .tutorial = "tutorial_ho2",
            .prize = "curtaintieback"});
    note({.name = "hodecoration_note"});
  }
};

template struct Registered<ho_hodecoration, "ho_hodecoration">;
