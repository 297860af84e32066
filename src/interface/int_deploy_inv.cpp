/*
 * Puts an opened item into a panel and leads its Place through the visit: Open after the fade in,
 * PreClose before the fade out, Close after it, and then the caller's action. shown_ names the
 * item all the while, and GetPlace finds the Place by it.
 */
#include "interface/int_deploy_inv.h"

#include "interface/int_blackbartext.h"
#include "shared/audio.h"
#include "shared/names.h"
#include "shared/place.h"

namespace {

constexpr char item_view[] = "int_deploy_inv_impl", back[] = "spr_int_deploy_inv_back";
constexpr double item_view_time = 0.5;

}  // namespace

void int_deploy_inv::Init() {
  const auto leave = [this] { Hide(); };
  for (const char* around : {back, "int_deploy_inv_exit"}) Get<Interface>().MakeWayOut(around, leave);
  Get<Interface>().MakeButton({"spr_int_deploy_inv_close", leave});
}

// May be null, as an item need not have a Place; those who call it here test for that.
Place* int_deploy_inv::GetPlace() const { return hub.Find<Place>(GetObjectName(shown_)); }

void int_deploy_inv::DeployInvShow(const std::string& opened, Action closed) {
  // A call that comes too early, twice or for an unknown item is dropped, and its closed action
  // never runs.
  if (GetState() != State::closed || !IsAdded() || !scene.Exists(opened)) return;
  shown_ = opened;
  closed_ = std::move(closed);
  scene.Attach(opened, back);
  Object& item = scene[opened];
  item.pos_x = item.pos_y = 0;
  item.SetThere(true);
  // Beside the things that lie there a press does nothing; it closes beyond the picture.
  scene["obj_int_deploy_inv_back"].inputrect = Rect::Around(scene.DrawSize(opened));
  Show();
}

void int_deploy_inv::ShowAnim(Action end) {
  Get<Audio>().PlayAudio("sfx", "audio/aud_zoom_in_zz");
  scene.Animate(item_view, &Properties::alp, {{item_view_time, Ease::smooth, 1}}, std::move(end));
}

void int_deploy_inv::Opened() {
  if (Place* place = GetPlace()) place->Open();
}

void int_deploy_inv::HideAnim(Action end) {
  Get<int_blackbartext>().PutAside();
  if (Place* place = GetPlace()) place->PreClose();
  Get<Audio>().PlayAudio("sfx", "audio/aud_zoom_out_zz");
  scene.Animate(item_view, &Properties::alp, {{item_view_time, Ease::smooth, 0}}, std::move(end));
}

void int_deploy_inv::Closed() {
  // Must come before shown_ is cleared, or the Place could no longer be found.
  if (Place* place = GetPlace()) place->Close();
  shown_.clear();
  // Emptied before it runs, so the action may show another item. It is called untested, so
  // DeployInvShow needs a real one.
  std::exchange(closed_, nullptr)();
}

template struct Registered<int_deploy_inv, "int_deploy_inv">;
