#include "windows/int_loupe.h"

#include <algorithm>

#include "rules/composite_items.h"
#include "rules/mod_room.h"
#include "rules/progress.h"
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
  glass.event_drop = [this] { Hide(); };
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
  const std::vector<std::string> things = scene.Children(room_ + "_" + GetObjectName(name));
  const auto is_hidden = [this](const std::string& thing) { return scene[thing].input; };
  if (std::ranges::none_of(things, is_hidden)) return;
  for (const std::string& thing : things)
    if (is_hidden(thing) && scene.Overlap(Glass(), thing)) scene[thing].input = false;
  if (std::ranges::none_of(things, is_hidden) && list.contains(room_)) Get<Progress>().Happened(list[room_]);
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
