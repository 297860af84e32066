// Chapter 1: the ghost.
#include "content/chapter.h"

class level1 : public Chapter {
  using Chapter::Chapter;
  void Describe() override {
    game.room_names = {"rm_agency", "rm_frontarea", "inv_ipfolder", "inv_ipbrokendoorbell"};
  }
};

const Registered<level1> registered("level1");
