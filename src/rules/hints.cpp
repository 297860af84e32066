#include "rules/hints.h"

#include <algorithm>
#include <set>

#include "interface/int_button_hint.h"
#include "interface/int_dialog_hint.h"
#include "interface/int_inventory.h"
#include "interface/timing.h"
#include "rules/composite_items.h"
#include "rules/notes.h"
#include "rules/progress.h"
#include "rules/rooms.h"
#include "rules/searches.h"
#include "rules/travel.h"
#include "shared/audio.h"
#include "shared/names.h"
#include "shared/place.h"

namespace {

std::string PlaceOf(const Hint& step) { return step.zz.empty() ? step.room : step.zz; }

}  // namespace

void Hints::SetButton() {
  int_button_hint& button = Get<int_button_hint>();
  // The way to another place.
  button.is_free = [this] { return !IsStepHere(); };
  button.use = [this, &button] {
    ++zt_global.feats.hints;
    const auto again = [this, &button] {
      const bool is_here = IsStepHere();
      if (ShowNextStep() && is_here) button.Reload(1);
    };
    Place* place = Get<Rooms>().GetPlace();
    return !(place && place->AnmForHint(again)) && ShowNextStep();
  };
}

// --- Which step

// From what lies on top, down to the room, and on to other rooms.
int Hints::GetDistance(const Hint& step) const {
  const std::string &room_shown = Get<Rooms>().GetCurrent(), place = PlaceOf(step);
  const std::string zone = Get<Travel>().GetCurrentSubRoom();
  if (place == Get<CompositeItems>().GetCurrentInv()) return 0;
  if (place == (zone.empty() ? room_shown : zone)) return 1;
  if (step.room != room_shown) return 4;
  return step.zz.starts_with("zz_") ? 2 : 3;
}

std::vector<std::string> Hints::GetSteps() const {
  const Progress& progress = Get<Progress>();
  std::vector<std::string> steps;
  for (const ProgressRow& row : game.progress_names_room)
    if (hint.contains(row.event) && !progress.IsEventDone(row.event) &&
        progress.IsParentEventsDone(row.event))
      steps.push_back(row.event);
  return steps;
}

std::string Hints::GetNextStep() const {
  const std::vector<std::string> steps = GetSteps();
  const auto nearest = std::ranges::min_element(
      steps, {}, [this](const std::string& step) { return GetDistance(hint.at(step)); });
  return nearest == steps.end() ? "" : *nearest;
}

// What could be pointed at now, and what is.
void Hints::Report(const std::string& chosen) const {
  std::vector<std::string> steps = GetSteps();
  if (Get<Notes>().NoteIsClose()) steps.push_back(chosen);
  for (const std::string& step : steps) platform.phone.Analytics("ClickHint", {{"progress_name", step}});
}

// --- Where it is

bool Hints::IsStepHere() const {
  if (!Get<Notes>().NoteIsClose()) return false;
  if (Get<Searches>().HasHint()) return !Get<Searches>().GetHints().empty();
  const auto step = hint.find(GetNextStep());
  return step != hint.end() && GetDistance(step->second) <= 1;
}

bool Hints::ShowNextStep() {
  Get<Audio>().PlayAudio("sfx", "audio/aud_teleport");
  platform.messages.Send("Command_Level_ResetZoomHO");
  if (Get<Searches>().HasHint() && Get<Notes>().NoteIsClose()) {
    if (Place* place = Get<Rooms>().GetPlace()) place->PreHint();
    Get<Searches>().ShowHint();
  } else if (const std::string event = GetNextStep(); event.empty()) {
    LogTrace("No step of the story can be pointed at");
  } else {
    Report(event);
    if (!Get<Notes>().NoteIsClose())
      HintShowAnim(Get<Notes>().WhatToPress());
    else if (IsStepHere())
      ShowStep(hint[event]);
    else
      ShowWay(hint[event]);
  }
  return !shown_.empty();
}

void Hints::ShowStep(const Hint& step) {
  DeleteHintFx();
  if (step.zz != Get<CompositeItems>().GetCurrentInv()) Get<CompositeItems>().HideDeployInv();
  for (const std::string& target : {step.get_obj, step.inv_obj, step.use_place, step.clk_place})
    HintShowAnim(target);
}

void Hints::ShowWay(const Hint& step) {
  DeleteHintFx();
  Travel& travel = Get<Travel>();
  const std::string room_shown = Get<Rooms>().GetCurrent(), zone = travel.GetCurrentSubRoom();
  Get<CompositeItems>().HideDeployInv();
  if (step.zz_gate.starts_with("inv_")) return HintShowAnim(step.zz_gate);
  if (step.room != room_shown) {
    travel.CloseSubRoomAll();
    return Get<int_dialog_hint>().DialogHintShow(step.room,
                                                 [this, room = step.room] { Get<Travel>().GotoRoom(room); });
  }
  const std::string gate = VisibleGate(step);
  const bool leads_on = zone.empty() || SpaceOf(gate) == zone;
  HintShowAnim(leads_on ? gate : "obj_int_frame_subroom_button_" + zone);
}

// One that lies in a zone can only be pressed there: until then that zone's own gate leads on.
std::string Hints::VisibleGate(const Hint& step) const {
  std::string gate = step.zz_gate, space = SpaceOf(gate);
  while (space.starts_with("zz_") && space != Get<Travel>().GetCurrentSubRoom()) {
    gate = GateTo(step.room, space);
    space = SpaceOf(gate);
  }
  return gate;
}

// --- What points at it

// The room, the zone or the slot of the bar that it lies in.
std::string Hints::SpaceOf(const std::string& target) const {
  static const std::set<std::string> spaces = {"rm", "ho", "mg", "zz", "deploy", "itm"};
  std::string space = scene.Parent(target);
  while (!spaces.contains(GetObjectPrefix(space)) && !scene.Parent(space).empty())
    space = scene.Parent(space);
  return space;
}

// What takes presses also around itself is meant itself.
Rect Hints::AreaOf(const Object& target) const {
  constexpr double largest = 130;
  const Rect area = scene.PressRect(target).value_or(Rect());
  if (!target.inputrect || !area.Contains({0, 0})) return area;
  return Rect::Around({std::min(area.w, largest), std::min(area.h, largest)});
}

// A ring of stars closes around what is to be pressed.
void Hints::HintShowAnim(const std::string& target) {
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
  const double in = 0.4, end = is_in_zone ? 2.3 : 2.5, gone = is_item ? 2.8 : 3;
  scene.Animate(ring, scale_xy, {{0, Ease::linear, 3, 3}, {in, Ease::decelerate, 1, 1}});
  scene.Animate(ring, &Properties::ang, {{0, Ease::linear, 0}, {gone, Ease::linear, 1}});
  scene.Animate(
      ring, &Properties::alp,
      {{0, Ease::linear, 0}, {in, Ease::linear, 1}, {end, Ease::linear, 1}, {gone, Ease::linear, 0}});
  // Also when its place has been left meanwhile, and time stands still there.
  Get<Timing>().DelayFunc(gone, [this, target] { DeleteMark(target); }, "", "tmr_hint_" + target);
}

// The ring goes with its target: the bar may still be on its way there, or a list moves up. One in the bar
// waits with those in the place, which the guide covers.
void Hints::PlaceMark(const std::string& target) {
  const std::string ring = "obj_hint_" + target;
  const Object *object = scene.Find(target), *space = scene.Find(scene.Parent(ring));
  if (!object || !space) return;
  const Rect area = AreaOf(*object);
  const Point at = scene.FieldMatrix(*space).Unmap(
      scene.FieldMatrix(*object).Map({area.x + area.w / 2, area.y + area.h / 2}));
  scene[ring].pos_x = at.x;
  scene[ring].pos_y = at.y;
  scene[ring].paused = !scene["zt_level_internal"].active;
  Get<Timing>().DelayFunc(0, [=, this] { PlaceMark(target); }, InterfaceWidget_Top_Name, ring + "_timer");
}

void Hints::DeleteMark(const std::string& target) {
  std::erase(shown_, target);
  scene.Delete("obj_hint_" + target);
  scene.Delete("tmr_hint_" + target);
  if (target.starts_with("inv_")) Get<int_inventory>().InventoryRelease();
}

void Hints::DeleteHintFx() {
  for (const std::string& target : GetShown()) DeleteMark(target);
}
