// The landlady's souvenirs, and the prints that some of them have left on an inked sheet.
#include "content/story_room.h"

class ho_hoimprint : public StoryRoom {
  using StoryRoom::StoryRoom;

  void Describe() override {
    search({.host = "boardinghouse",
            .after = {"use_ink"},
            .tasks = {"obj1", "obj2", "obj3", "obj4", "obj5", "obj6", "obj7", "obj8", "obj9", "obj10",
                      "obj11", "obj12"},
            .pair = {"_1", "_2"},
            .wrong_pairs = 3,
            .win = {Wait(0.7), Play("anm_hoimprint_win", "aud_write_signs")},
            .prize = "drawncode"});
  }
};

template struct Registered<ho_hoimprint, "ho_hoimprint">;
