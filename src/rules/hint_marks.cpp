#include "rules/hint_marks.h"

#include <algorithm>
#include <set>

#include "interface/int_inventory.h"
#include "interface/timing.h"
#include "shared/names.h"

namespace {

constexpr double longest = 60;  // a ring grows fainter all that time

}  // namespace

// The room, the zone or the slot of the bar that it lies in.
std::string HintMarks::SpaceOf(const std::string& target) const {
  static const std::set<std::string> spaces = {"rm", "ho", "mg", "zz", "deploy", "itm"};
  std::string space = scene.Parent(target);
  while (!spaces.contains(GetObjectPrefix(space)) && !scene.Parent(space).empty())
    space = scene.Parent(space);
  return space;
}

// What takes presses also around itself is meant itself.
Rect HintMarks::AreaOf(const Object& target) const {
  constexpr double largest = 130;
  const Rect area = scene.PressRect(target).value_or(Rect());
  if (!target.inputrect || !area.Contains({0, 0})) return area;
  return Rect::Around({std::min(area.w, largest), std::min(area.h, largest)});
}

// A ring of stars closes around what is to be pressed.
void HintMarks::HintShowAnim(const std::string& target, bool is_brief) {
  const std::string place = SpaceOf(target);
  if (!scene.Exists(target) || !scene.Exists(place)) return;
  const bool is_item = target.starts_with("inv_");
  if (is_item) {
    Get<int_inventory>().InventoryOpen();
    Get<int_inventory>().InventoryShowObject(target);
  }
  const std::string ring = "obj_hint_" + target;
  std::erase(shown_, target);
  shown_.push_back(target);
  Object& stars = scene.Create(Kind::sprite, ring);
  stars.res = is_item ? "assets/interface/resources/fx/hint/anm_hint_inventory"
                      : "assets/interface/resources/fx/hint/anm_hint";
  stars.pos_z = 1000;  // above all that lies there
  scene.Attach(ring, place);
  PlaceMark(target);
  const bool is_in_zone = place.starts_with("zz_") && !target.starts_with("obj_int_");
  const double in = 0.4, end = is_in_zone ? 2.3 : 2.5, gone = is_item ? 2.8 : is_brief ? 3 : longest;
  scene.Animate(ring, scale_xy, {{0, Ease::linear, 3, 3}, {in, Ease::decelerate, 1, 1}});
  scene.Animate(ring, &Properties::ang, {{0, Ease::linear, 0}, {gone, Ease::linear, gone / 3}});
  scene.Animate(
      ring, &Properties::alp,
      {{0, Ease::linear, 0}, {in, Ease::linear, 1}, {end, Ease::linear, 1}, {gone, Ease::linear, 0}});
  // Who takes up what he needs, or looks for it with a control, still wants to know where it belongs.
  platform.input().event_answered = [this] {
    const Object& pressed = scene[platform.input().Pressed()];
    if (!pressed.drag && !pressed.takes_nothing) DeleteHintFx();
  };
  // Also when its place has been left meanwhile, and time stands still there.
  Get<Timing>().DelayFunc(gone, [this, target] { DeleteMark(target); }, "", "tmr_hint_" + target);
}

// The ring goes with its target: the bar may still be on its way there, or a list moves up. One in the bar
// waits with those in the place, which the guide covers.
void HintMarks::PlaceMark(const std::string& target) {
  const std::string ring = "obj_hint_" + target;
  const Object *object = scene.Find(target), *space = scene.Find(scene.Parent(ring));
  if (!object || !space) return DeleteMark(target);
  const Rect area = AreaOf(*object);
  const Point at = scene.FieldMatrix(*space).Unmap(
      scene.FieldMatrix(*object).Map({area.x + area.w / 2, area.y + area.h / 2}));
  scene[ring].pos_x = at.x;
  scene[ring].pos_y = at.y;
  scene[ring].paused = !scene["zt_level_internal"].active;
  Get<Timing>().DelayFunc(0, [=, this] { PlaceMark(target); }, InterfaceWidget_Top_Name, ring + "_timer");
}

void HintMarks::DeleteMark(const std::string& target) {
  std::erase(shown_, target);
  const std::string ring = "obj_hint_" + target;
  for (const std::string& gone : {ring, ring + "_timer", "tmr_hint_" + target}) scene.Delete(gone);
  if (target.starts_with("inv_")) Get<int_inventory>().InventoryRelease();
}

void HintMarks::DeleteHintFx() {
  for (const std::string& target : GetShown()) DeleteMark(target);
}
