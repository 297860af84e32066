// Every object, place, item and event has its kind in front of the first underscore of its name:
//
//   rm_ ho_ mg_ zz_      a room, a hidden-object scene, a minigame, a zoom zone
//   grm_ gho_ gmg_ gzz_  the gate that leads there: GateTo
//   inv_ itm_            an item, and its slot in the bar; deploy_inv_ is an item that is open
//   spr_ anm_ vid_       a picture, a clip, a film
//   obj_                 what only holds others or takes presses
//   txt_ gfx_ tmr_       a text, particles, a timer
//   int_ wnd_ btn_       a widget, a window, a button
//   grd_ pnt_ ted_       a frame that grows with what it holds, its corners, a field to write in
//   zt_                  a layer of the screen
//   bbt_ not_            a remark, a note
//   ifo_ tsk_            how a puzzle is played, what a search asks for
//
// Events:
//
//   beg_ opn_            a chapter has begun, a place was opened
//   see_ dlg_            a scene was watched, a talk held
//   get_ use_ clk_       an item was taken or used, a thing pressed
//   win_                 a puzzle or a search was won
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
