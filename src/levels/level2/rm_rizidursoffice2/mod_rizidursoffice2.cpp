// Rizidur's office, later that night: an inspector wants to know why the only guest has acid on her gloves.
#include "content/story_room.h"

class rm_rizidursoffice2 : public StoryRoom {
  using StoryRoom::StoryRoom;
  void Describe() override;
};

void rm_rizidursoffice2::Describe() {
  // What she still carries from the night
  story({.event = "beg_level2",
         .plays = {Film("interrogation")},
         .room_after = {GiveFrom("", "atombadge14", "atombadge44"),
                        GiveFrom("", "atombadge24", "atombadge44"), Give({"paperclip2", "coin2"})},
         .then = {KeepTask("task1_7")}});
  room({.after = {"beg_level2"}, .env = "rizidursoffice"});
  collect({.thing = "1_2"});  // the same as in chapter 1: who found it there finds it gone
  story({.event = "dlg_russell1",
         .after = {"opn_rizidursoffice2"},
         .plays = {Wait(0.8),
                   Talk("russell1", {"russell", "selvane_muses", "russell_doubts", "oscar", "russell"},
                        "anm_rizidursoffice2_russell")}});
  story({.event = "see_investigation",
         .after = {"dlg_russell1"},
         .plays = {Film("investigation")},
         .then = {Go("rm_backyard")}});
}

template struct Registered<rm_rizidursoffice2, "rm_rizidursoffice2">;
