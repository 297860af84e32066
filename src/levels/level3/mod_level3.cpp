// Chapter 3: down the river, after Tobrin.
#include "content/chapter.h"

// The chapter holds no play of its own; it only hands game the names of its places.
class level3 : public Chapter {
  using Chapter::Chapter;
  void Describe() override {
    // A renamed place has to change both here and in its own Registered line.
    game.room_names = {"mg_mgotherside",      "mg_mgwings",        "mg_mgskirmish",    "ho_hosailor",
                       "ho_hocriminalintent", "ho_hoimprint",      "rm_thamescoast",   "rm_docks",
                       "rm_oldwarehouse",     "rm_pier",           "rm_boardinghouse", "inv_ipplasticblock",
                       "inv_ipchromeplate",   "inv_iplestojigsaw", "inv_ipaxehandle",  "inv_ipoldgun"};
  }
};

template struct Registered<level3, "level3">;
