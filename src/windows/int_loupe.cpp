/*
 * Shows a room's hidden layer through a round of dragging: Show moves the layer from the room into
 * the overlay, LoupeDrag crops it around the glass and looks for secrets, and LoupeDragDrop ends
 * the search and lets Hide return the layer. The room's entry in list decides whether a clip must
 * play out under the glass or hidden things must be found one by one. room_ links these steps: it
 * is set while a layer hangs in the glass and empty otherwise. A glass that belongs to the bar is
 * swapped for its item when put away.
 */
#include "windows/int_loupe.h"

#include <algorithm>

#include "interface/int_inventory.h"
#include "rules/composite_items.h"
#include "rules/progress.h"
#include "rules/remarks.h"
#include "rules/rooms.h"
#include "rules/travel.h"
#include "shared/audio.h"
#include "shared/cursors.h"
#include "shared/names.h"
#include "shared/profile.h"

namespace {

constexpr double glass_radius = 70;
constexpr char sign_sound[] = "audio/aud_find_rune";

}  // namespace

void int_loupe::Init() {
  Object& glass = scene[Glass()];
  glass.input = glass.drag = glass.clings = true;
  glass.event_dragstart = [this] {
    // The pointer is hidden while the glass is dragged; LoupeDragDrop brings it back.
    Get<Cursors>().SetCursor(CURSOR_NULL);
    Show();
  };
  glass.event_drag = [this] { LoupeDrag(); };
  glass.event_drop = [this] { LoupeDragDrop(); };
}

// Dragging the item is turned into dragging the glass. item_ is remembered so that LoupeStartDrag
// can take it out of the bar and LoupeDragDrop can put it back.
void int_loupe::LieInBar(const std::string& item) {
  item_ = item;
  scene[Glass()].SetThere(false);
  scene[item].event_dragstart = [this] { LoupeStartDrag(); };
}

void int_loupe::LoupeStartDrag() {
  Get<CompositeItems>().HideDeployInv();
  Get<int_inventory>().InventoryItemRemove(item_);
  scene[Glass()].SetThere(true);
  platform.input().StartDrag(Glass());
  Get<Remarks>().ShowBbt(Layer().empty() ? "bbt_loupe_not_active" : "bbt_loupe_active");
}

void int_loupe::LoupeDragDrop() {
  Get<Cursors>().ShowAgain();
  // Must precede Hide, which empties room_: HideSign needs it to find the clip.
  HideSign();
  Hide();
  // A glass that never lay in the bar stays where it was dropped.
  if (item_.empty() || !scene[Glass()].visible) return;
  scene[Glass()].SetThere(false);
  Get<int_inventory>().InventoryItemAdd(item_);
}

std::string int_loupe::Layer() const {
  // For the room "rm_attic", int_loupe looks for "rm_attic_loupe" and int_loupeext for
  // "rm_attic_loupeext".
  const std::string shown = Get<Rooms>().GetCurrent(), layer = shown + "_" + GetObjectName(name);
  const bool is_seen = shown.starts_with("rm_") && !Get<Travel>().IsInSubRoom();
  return is_seen && scene.Exists(layer) ? layer : "";
}

void int_loupe::Show() {
  const std::string layer = Layer();
  if (layer.empty() || !Get<CompositeItems>().GetCurrentInv().empty()) return;
  // Has to be set before LoupeDrag is called, which calls Show while room_ is empty; the two would
  // otherwise call each other without end.
  room_ = Get<Rooms>().GetCurrent();
  scene.Attach(layer, Overlay());
  for (const std::string& object : {layer, Overlay()}) scene[object].SetThere(true);
  LoupeDrag();
  scene.Animate(Overlay(), &Properties::alp, {{fade_time, Ease::decelerate, 1}},
                [this] { Get<Audio>().PlayAudio("env", "audio/aud_device_env", true, fade_time); });
}

void int_loupe::LoupeDrag() {
  if (room_.empty()) return Show();  // an item that was open may have closed by now
  const Point at = scene.PositionIn(Glass(), Overlay());
  // A square of 140 with the glass in its middle: at (300, 200) it starts at (230, 130).
  scene[Overlay()].crop = Rect{at.x - glass_radius, at.y - glass_radius, 2 * glass_radius, 2 * glass_radius};
  const auto there = list.find(room_);
  if (there == list.end()) return;
  // A copy, so that an action that changes list while it runs can't pull the secret away.
  const Secret secret = there->second;
  const Progress& progress = Get<Progress>();
  // The layer can be looked at before and after, but finding counts only while the event is due.
  if (progress.IsEventDone(secret.cur_event) || !progress.IsParentEventsDone(secret.cur_event)) return;
  if (!secret.clip.empty()) return Reveal(secret);
  const std::vector<std::string> things = scene.Children(room_ + "_" + GetObjectName(name));
  // The finds are kept in the event's own record, so those made earlier still count when the glass
  // is taken up again.
  nlohmann::json& found = Get<Progress>().RecordOf(secret.cur_event).state;
  const auto is_hidden = [&](const std::string& thing) {
    return scene[thing].input && !found.contains(thing);
  };
  for (const std::string& thing : things) {
    if (!is_hidden(thing) || !scene.Overlap(Glass(), thing)) continue;
    found[thing] = true;
    zt_global.has_news = true;
    Get<Audio>().PlayAudio("sfx", sign_sound);
    // Only the last find ends the search. With three things and two on record, the third leaves
    // none hidden and goes on to the line below.
    if (std::ranges::any_of(things, is_hidden)) continue;
    return secret.found ? Find(secret.found) : Get<Progress>().Happened(secret.cur_event);
  }
}

void int_loupe::Reveal(const Secret& secret) {
  const bool is_over = scene.Overlap(Glass(), secret.spot);
  // LoupeDrag calls this at every move, but something happens only when the glass comes over the
  // spot or leaves it. The clip thus isn't started over while it plays.
  if (is_over == is_revealing_) return;
  if (!is_over) return HideSign();
  is_revealing_ = true;
  scene[secret.clip].alp = 1;
  Get<Audio>().PlayAudio("sfx", sign_sound);
  scene.Play(secret.clip, [this, found = secret.found] { Find(found); });
}

// It is seen through the glass alone.
void int_loupe::HideSign() {
  // Clears the flag and stops here if no clip was showing, so it can be called at any time.
  if (!std::exchange(is_revealing_, false)) return;
  const std::string& sign = list[room_].clip;
  scene.Stop(sign);
  scene[sign].alp = 0;
  Get<Audio>().StopAudio("sfx", sign_sound);
}

// The glass lies in the bar again before anything else happens, which may take it away.
void int_loupe::Find(const Action& found) {
  platform.input().EndDrag();
  LoupeDragDrop();
  Get<Audio>().PlayAudio("sfx", "audio/aud_get_inv_sfx");
  found();
}

void int_loupe::Hide() {
  if (room_.empty()) return;
  // room_ is emptied at once, while the layer stays in the glass until the fade ends. The callback
  // therefore works with its own copies of the names.
  const std::string left = std::exchange(room_, ""), layer = left + "_" + GetObjectName(name);
  scene.Animate(Overlay(), &Properties::alp, {{fade_time, Ease::decelerate, 0}}, [=, this] {
    Get<Audio>().StopAudio("env", "audio/aud_device_env", 0.5);
    if (!room_.empty()) return;  // taken up again
    for (const std::string& object : {layer, Overlay()}) scene[object].SetThere(false);
    // The layer goes back under its room, where the next Show takes it from.
    scene.Attach(layer, left);
    const Secret& secret = list[left];
    const bool is_carried = !scene.Parent(secret.opens).empty();
    // The item is opened only if it still hangs somewhere in the scene and the secret's event has
    // come.
    if (is_carried && Get<Progress>().IsEventDone(secret.cur_event))
      Get<CompositeItems>().OpenFor(secret.opens);
  });
}

template struct Registered<int_loupe, "int_loupe">;
template struct Registered<int_loupe, "int_loupeext">;
