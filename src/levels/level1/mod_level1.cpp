// Chapter 1: the ghost.
#include "content/chapter.h"

class level1 : public Chapter {
  using Chapter::Chapter;
  void Describe() override {
    // The minigames, the agency and the folder are registered under these same names in their own
    // sources, and the agency's Go steps lead to "ho_hoghost" and "rm_frontarea". A room renamed
    // here has to be renamed there as well.
    game.room_names = {"mg_mggripsack",
                       "mg_mgstar",
                       "mg_mgshell",
                       "ho_hoghost",
                       "ho_hodecoration",
                       "ho_howeapon",
                       "rm_agency",
                       "rm_frontarea",
                       "rm_hall",
                       "rm_corridor",
                       "rm_rizidursoffice",
                       "rm_guestroom",
                       "inv_ipfolder",
                       "inv_ipbrokendoorbell",
                       "inv_ipbrokenladder",
                       "inv_ipturtle",
                       "inv_ipdoll"};
  }
};

template struct Registered<level1, "level1">;
