// Chapter 1: the ghost.
#include "content/chapter.h"

class level1 : public Chapter {
  using Chapter::Chapter;
  void Describe() override {
    game.room_names = {"rm_agency",   "rm_frontarea",      "rm_hall",
                       "rm_corridor", "rm_rizidursoffice", "rm_guestroom"};
  }
};

const Registered<level1> registered("level1");
