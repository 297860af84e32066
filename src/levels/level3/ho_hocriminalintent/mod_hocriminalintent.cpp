// What Tobrin is planning, as his things tell it.
#include "content/story_room.h"

class ho_hocriminalintent : public StoryRoom {
  using StoryRoom::StoryRoom;

  void Describe() override {
    note({.name = "hocriminalintent_note"});
    // The even tasks, obj_2 to obj_12, stand under lacking as well, each with a sound name of its
    // own, so a renamed task has to change in both lists.
    search({.host = "oldwarehouse",
            .after = {"use_dupinssignet"},
            .tasks = {"obj_1", "obj_2", "obj_3", "obj_4", "obj_5", "obj_6", "obj_7", "obj_8", "obj_9",
                      "obj_10", "obj_11", "obj_12"},
            .lacking = {{"obj_2", "aud_use_book_cover"},
                        {"obj_4", "aud_use_flask_dispenser"},
                        {"obj_6", "aud_use_ballerina_figurine"},
                        {"obj_8", "aud_use_cartriges"},
                        {"obj_10", "aud_use_glasses_part"},
                        {"obj_12", "aud_use_glove"}},
            .prize = "hook"});
  }
};

// The explicit instantiation ties the class to its module name; nothing else in the file uses it.
template struct Registered<ho_hocriminalintent, "ho_hocriminalintent">;
