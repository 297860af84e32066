// Chapter 1: the ghost.
#include "content/chapter.h"

class level1 : public Chapter {
  using Chapter::Chapter;
  void Describe() override {
    game.room_names = {"ho_hoghost", "ho_hodecoration", "rm_agency", "rm_frontarea"};
  }
};

const Registered<level1> registered("level1");
