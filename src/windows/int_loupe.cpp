#include "windows/int_loupe.h"

#include <algorithm>

#include "interface/int_inventory.h"
#include "rules/composite_items.h"
#include "rules/mod_room.h"
#include "rules/progress.h"
#include "rules/remarks.h"
#include "shared/audio.h"
#include "shared/names.h"

namespace {

constexpr double glass_radius = 70;

}  // namespace

void int_loupe::Init() {
  Object& glass = scene[Glass()];
  glass.input = glass.drag = true;
  glass.event_dragstart = [this] { Show(); };
  glass.event_drag = [this] { Follow(); };
  glass.event_drop = [this] { PutDown(); };
}

void int_loupe::LieInBar(const std::string& item) {
  item_ = item;
  scene[Glass()].SetThere(false);
  scene[item].event_dragstart = [this] { TakeUp(); };
}

void int_loupe::TakeUp() {
  Get<CompositeItems>().HideDeployInv();
  Get<int_inventory>().InventoryItemRemove(item_);
  scene[Glass()].SetThere(true);
  platform.input().StartDrag(Glass());
  Get<Remarks>().ShowBbt(room_.empty() ? "bbt_loupe_not_active" : "bbt_loupe_active");
}

void int_loupe::PutDown() {
  if (std::exchange(is_revealing_, false)) scene.Stop(list[room_].clip);
  Hide();
  if (item_.empty()) return;
  scene[Glass()].SetThere(false);
  Get<int_inventory>().InventoryItemAdd(item_);
}

void int_loupe::Show() {
  const std::string shown = Get<room>().GetCurrent(), layer = shown + "_" + GetObjectName(name);
  if (!shown.starts_with("rm_") || !scene.Exists(layer) || !Get<CompositeItems>().GetCurrentInv().empty())
    return;
  room_ = shown;
  scene.Attach(layer, Overlay());
  for (const std::string& object : {layer, Overlay()}) scene[object].SetThere(true);
  Follow();
  scene.Animate(Overlay(), &Properties::alp, {{fade_time, Ease::decelerate, 1}},
                [this] { Get<Audio>().PlayAudio("env", "audio/aud_device_env", true, fade_time); });
}

void int_loupe::Follow() {
  if (room_.empty()) return;
  const Point at = scene.PositionIn(Glass(), Overlay());
  scene[Overlay()].crop = Rect{at.x - glass_radius, at.y - glass_radius, 2 * glass_radius, 2 * glass_radius};
  if (const auto secret = list.find(room_); secret != list.end() && !secret->second.clip.empty())
    return Reveal(secret->second);
  const std::vector<std::string> things = scene.Children(room_ + "_" + GetObjectName(name));
  const auto is_hidden = [this](const std::string& thing) { return scene[thing].input; };
  if (std::ranges::none_of(things, is_hidden)) return;
  for (const std::string& thing : things)
    if (is_hidden(thing) && scene.Overlap(Glass(), thing)) scene[thing].input = false;
  if (std::ranges::none_of(things, is_hidden) && list.contains(room_))
    Get<Progress>().Happened(list[room_].event);
}

void int_loupe::Reveal(const Secret& secret) {
  const bool is_over = scene.Overlap(Glass(), secret.spot) && !Get<Progress>().IsEventDone(secret.event);
  if (is_over == is_revealing_) return;
  is_revealing_ = is_over;
  scene.Stop(secret.clip);
  scene[secret.clip].alp = is_over ? 1 : 0;
  if (!is_over) return;
  Get<Audio>().PlayAudio("sfx", "audio/aud_find_rune");
  scene.Play(secret.clip, [this, found = secret.found] {
    is_revealing_ = false;
    platform.input().EndDrag();
    Get<Audio>().PlayAudio("sfx", "audio/aud_get_inv_sfx");
    found();
  });
}

void int_loupe::Hide() {
  if (room_.empty()) return;
  const std::string left = std::exchange(room_, ""), layer = left + "_" + GetObjectName(name);
  scene.Animate(Overlay(), &Properties::alp, {{fade_time, Ease::decelerate, 0}}, [=, this] {
    Get<Audio>().StopAudio("env", "audio/aud_device_env", 0.5);
    if (!room_.empty()) return;  // taken up again
    for (const std::string& object : {layer, Overlay()}) scene[object].SetThere(false);
    scene.Attach(layer, left);
  });
}

template struct Registered<int_loupe, "int_loupe">;
template struct Registered<int_loupe, "int_loupeext">;
