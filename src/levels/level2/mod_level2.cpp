// Chapter 2: the master of the house has vanished.
#include "content/chapter.h"

class level2 : public Chapter {
  using Chapter::Chapter;
  void Describe() override {
    // These are full names with their prefix, as in "rm_backyard", the very string that the room
    // hands to Registered. Whoever renames a module has to change it in both places.
    game.room_names = {
        "mg_mgchemistry",    "mg_mgorder",         "mg_mgmedicinebox",    "ho_hodragonflies",
        "ho_hodresscoat",    "ho_hogarden",        "rm_rizidursoffice2",  "rm_backyard",
        "rm_storeroom",      "rm_servantshouse",   "rm_rivorusroom",      "rm_outsidebutlershouse",
        "rm_indoorroom",     "inv_iphacksaw",      "inv_ipspotlightbody", "inv_ipmetalhanger",
        "inv_ipbrokencandy", "inv_iptornstrainer", "inv_iphandlantern",   "inv_ipwaxbox"};
  }
};

template struct Registered<level2, "level2">;
