/*
 * Shows the player a room's picture and name, with two buttons that lead there. DialogHintShow
 * keeps the caller's action and fills in the panel before showing it. Both buttons end in Go,
 * which hides the panel and then runs that action.
 */
#include "interface/int_dialog_hint.h"

#include "shared/audio.h"
#include "shared/cursors.h"
#include "shared/names.h"
#include "shared/profile.h"

namespace {

constexpr char hint_dialog[] = "int_dialog_hint_impl";

}  // namespace

void int_dialog_hint::Init() {
  Get<Interface>().MakeButton({"obj_int_dialog_hint_teleport_button", [this] { Go(); }});
  Get<Interface>().MakeButton(
      {"obj_int_dialog_hint_teleport", [this] { Go(); }, "spr_int_dialog_hint_teleport_focus"});
  scene["obj_int_dialog_hint_outside"].event_mdown = [this] { PressBeside(); };
}

void int_dialog_hint::DialogHintShow(const std::string& room, Action go) {
  go_ = std::move(go);
  const std::string& chapter = zt_global.Played().common.chapter;
  // Folder and file share the room's name: "attic" in chapter "one" gives
  // "assets/levels/one/attic/attic".
  scene["spr_int_dialog_hint"].res = "assets/levels/" + chapter + "/" + room + "/" + room;
  scene["txt_int_dialog_hint_room_name"].text = "pop_" + GetObjectName(room);
  Show();
}

void int_dialog_hint::Go() {
  Get<Audio>().PlayAudio("sfx", "audio/aud_go_now");
  Hide();
  // Runs at once, not at the end of the fade that HideAnim starts.
  go_();
}

void int_dialog_hint::ShowAnim(Action end) {
  Get<Audio>().PlayAudio("sfx", "audio/aud_zoom_in_zz");
  scene.Animate(hint_dialog, &Properties::alp, {{fade_time, Ease::decelerate, 1}}, std::move(end));
}

void int_dialog_hint::HideAnim(Action end) {
  scene.Animate(hint_dialog, &Properties::alp, {{fade_time, Ease::decelerate, 0}}, std::move(end));
}

template struct Registered<int_dialog_hint, "int_dialog_hint">;
