// Every object, place, item and event has its kind in front of the first underscore of its name:
//   rm_ ho_ mg_ zz_       a room, a hidden-object scene, a minigame, a zoom zone; deploy_inv_ an item that is
//   open grm_ gho_ gmg_ gzz_   the gate that leads there: GateTo inv_ itm_             an item, and its slot
//   in the bar spr_ anm_ vid_        a picture, a clip, a film obj_ txt_ gfx_ tmr_   what only holds or takes
//   presses, a text, particles, a timer int_                  a widget opn_ see_ dlg_ get_ use_ clk_ win_
//   beg_   an event: a place opened, a scene watched, a talk held, an item
//                         taken or used, a thing pressed, a puzzle or search won, a chapter begun
//   bbt_ not_ ifo_ tsk_   a text: remark, note, a puzzle's explanation, what a search asks for
#pragma once

#include <string>
#include <string_view>

// "rm_agency" -> "agency"; "" for a name without an underscore.
inline std::string GetObjectName(std::string_view object) {
  const size_t underscore = object.find('_');
  return underscore == object.npos ? "" : std::string(object.substr(underscore + 1));
}

// "rm_agency" -> "rm"; "" for a name without an underscore.
inline std::string GetObjectPrefix(std::string_view object) {
  const size_t underscore = object.find('_');
  return underscore == object.npos ? "" : std::string(object.substr(0, underscore));
}

// "rm_agency", "zz_desktop" -> "gzz_agency_desktop".
inline std::string GateTo(std::string_view place, std::string_view target) {
  return "g" + GetObjectPrefix(target) + "_" + GetObjectName(place) + "_" + GetObjectName(target);
}
