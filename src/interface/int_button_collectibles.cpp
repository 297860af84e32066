/*
 * Fills the notice with a find's name and picture, both named after its id, once Announce runs the
 * given step.
 */
#include "interface/int_button_collectibles.h"

void int_button_collectibles::ShowFind(const std::string& id) {
  Announce([this, id] {
    scene["txt_int_button_collectibles_button_name"].text = "str_collectibles_name_" + id;
    scene["spr_int_button_collectibles_icon"].res =
        "assets/levels/menu/rm_collectibles/spr_collectibles_collect_" + id;
  });
}

template struct Registered<int_button_collectibles, "int_button_collectibles">;
