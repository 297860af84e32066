/*
 * Flips the shared flag inventory_autohide at a press and draws the lock to match. Update reads
 * nothing but that flag, so it can also be called alone after the flag was changed elsewhere.
 */
#include "interface/int_button_lock.h"

#include "shared/audio.h"
#include "shared/profile.h"

void int_button_lock::Init() {
  Get<Interface>().MakeButton({"obj_int_button_lock", [this] { MouseDown(); }});
}

void int_button_lock::MouseDown() {
  platform.input().SwitchesByPress("obj_int_button_lock");
  // Holds the new value, so the sound fits the state the lock goes into.
  const bool autohide = zt_global.inventory_autohide = !zt_global.inventory_autohide;
  Update();
  Get<Audio>().PlayAudio("sfx",
                         autohide ? "audio/aud_inventory_lock_open" : "audio/aud_inventory_lock_close");
}

void int_button_lock::Update() {
  const bool autohide = zt_global.inventory_autohide;
  scene["spr_int_button_lock_head_lock"].visible = !autohide;
  scene["spr_int_button_lock_head_unlock"].visible = autohide;
  scene["spr_int_inventory_way"].visible = autohide;
  scene["obj_int_button_lock"].title = autohide ? "str_int_button_lock_hides" : "str_int_button_lock_stays";
}

template struct Registered<int_button_lock, "int_button_lock">;
