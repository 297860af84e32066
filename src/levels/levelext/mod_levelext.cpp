// The bonus chapter: what happened in the boarding house.
#include "content/chapter.h"

// Names the rooms that belong to this chapter.
class levelext : public Chapter {
  using Chapter::Chapter;
  void Describe() override {
    // These are plain strings, which the compiler does not check. A name must be spelled as in the
    // room's own Registered line, as with rm_basement or inv_iprevolver; whoever renames a room
    // has to change both.
    game.room_names = {"mg_mgstonefeathers",
                       "mg_mgtraining",
                       "mg_mgchess",
                       "mg_mgfight",
                       "ho_homuseum",
                       "ho_hoculpritsstuff",
                       "ho_hoboardinghousehistory",
                       "ho_hokilledpersonsstuff",
                       "rm_memoryroom",
                       "rm_boardinghousehall",
                       "rm_secretroom",
                       "rm_basement",
                       "rm_plankedfootway",
                       "rm_houseboat",
                       "rm_cluestorage",
                       "rm_repairroom",
                       "inv_ipsofttoyhare",
                       "inv_ipmusicbox",
                       "inv_ipbookstash",
                       "inv_iprevolver",
                       "inv_iphooknozzle",
                       "inv_ipleatherbelts"};
  }
};

// Nothing here uses the class by name; this explicit instantiation makes the compiler generate the
// template's members for it.
template struct Registered<levelext, "levelext">;
