/*
 * Hands a press on to the action its owner has set, and words the caption by the difficulty it is
 * told; the difficulty itself is neither kept nor changed here.
 */
#include "interface/int_button_cd.h"

void int_button_cd::Init() {
  Get<Interface>().MakeButton({"obj_int_button_cd", [this] {
                                 platform.input().SwitchesByPress("obj_int_button_cd");
                                 pressed();
                               }});
}

void int_button_cd::SetVisible(bool visible) { scene["obj_int_button_cd"].SetThere(visible); }

void int_button_cd::Update(int difficulty) {
  scene["txt_int_button_cd"].text = difficulty > 0 ? "str_int_button_cd_hard" : "str_int_button_cd_casual";
}

template struct Registered<int_button_cd, "int_button_cd">;
