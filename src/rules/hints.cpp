/*
 * Finds the nearest step of the story that can be done now, and points at it or at the way there.
 * GetSteps sorts out what is possible, GetDistance ranks it, and IsStepHere decides between
 * ShowStep and ShowWay. ShowNextStep joins them for the button. A search with hints of its own
 * goes before the story, but only while no note is open; with one open, the ring goes to what the
 * note wants pressed.
 */
#include "rules/hints.h"

#include <algorithm>

#include "interface/int_button_hint.h"
#include "interface/int_dialog_hint.h"
#include "rules/composite_items.h"
#include "rules/hint_marks.h"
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
    // Counts each use, before it is known whether anything can be pointed at.
    ++zt_global.feats.hints;
    const auto again = [this, &button] {
      // Asked before the step is shown, since showing it may close an item or a zone and so change
      // the answer.
      const bool is_here = IsStepHere();
      if (ShowNextStep() && is_here) button.Reload(1);
    };
    Place* place = Get<Rooms>().GetPlace();
    // When AnmForHint returns true, nothing is pointed at yet and the button gets false. The hint
    // is then left to `again`, which therefore sees to the recharging itself.
    return !(place && place->AnmForHint(again)) && ShowNextStep();
  };
}

// --- Which step

// From what lies on top, down to the room, and on to other rooms.
int Hints::GetDistance(const Hint& step) const {
  // With zone "zz_a" open, a step in it is at 1, one in another zone of the room at 2, and one in
  // the room's own view at 3, as the zone must be left first. A step in the opened item is at 0,
  // and another room at 4.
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
  // Goes by the rows and not by `hint`, because that map is sorted by name and the steps are
  // wanted in story order.
  for (const ProgressRow& row : game.progress_names_room)
    if (hint.contains(row.event) && !progress.IsEventDone(row.event) &&
        progress.IsParentEventsDone(row.event))
      steps.push_back(row.event);
  return steps;
}

std::string Hints::GetNextStep() const {
  const std::vector<std::string> steps = GetSteps();
  // The first of equals wins, so the story's order decides between steps that are equally near:
  // distances 4, 1, 1 give the second.
  const auto nearest = std::ranges::min_element(
      steps, {}, [this](const std::string& step) { return GetDistance(hint.at(step)); });
  return nearest == steps.end() ? "" : *nearest;
}

// What could be pointed at now, and what is.
void Hints::Report(const std::string& chosen) const {
  std::vector<std::string> steps = GetSteps();
  // The chosen step is among the others already; it comes once more as the one that is pointed at.
  // With a note open the ring goes to the note, so it doesn't.
  if (Get<Notes>().NoteIsClose()) steps.push_back(chosen);
  for (const std::string& step : steps) platform.phone.Analytics("ClickHint", {{"progress_name", step}});
}

// --- Where it is

bool Hints::IsStepHere() const {
  // A note has to be closed first, so until then even a step in this very place counts as away.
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
    // GetSteps lets through only events that `hint` has, so the lookups below add no empty entry.
    if (!Get<Notes>().NoteIsClose())
      Get<HintMarks>().HintShowAnim(Get<Notes>().WhatToPress());
    else if (IsStepHere())
      ShowStep(hint[event]);
    else
      ShowWay(hint[event]);
  }
  // The rings decide, not the branch that was taken: when ShowWay ends in the dialog, it has
  // cleared them and set none itself.
  return !Get<HintMarks>().GetShown().empty();
}

void Hints::ShowStep(const Hint& step) {
  Get<HintMarks>().DeleteHintFx();
  // An opened item stays only if the step lies in it.
  if (step.zz != Get<CompositeItems>().GetCurrentInv()) Get<CompositeItems>().HideDeployInv();
  // A "use" step gets two rings, on the item and on its place. HintShowAnim passes over a name
  // that the scene doesn't have.
  for (const std::string& target : {step.get_obj, step.inv_obj, step.use_place, step.clk_place})
    Get<HintMarks>().HintShowAnim(target);
}

void Hints::ShowWay(const Hint& step) {
  HintMarks& marks = Get<HintMarks>();
  marks.DeleteHintFx();
  Travel& travel = Get<Travel>();
  const std::string room_shown = Get<Rooms>().GetCurrent(), zone = travel.GetCurrentSubRoom();
  Get<CompositeItems>().HideDeployInv();
  // Comes before the question of the room, because an item on the bar can be pressed from any of
  // them.
  if (step.zz_gate.starts_with("inv_")) return marks.HintShowAnim(step.zz_gate);
  if (step.room != room_shown) {
    travel.CloseSubRoomAll();
    // The room's name is copied, as the step is only borrowed and the answer comes later.
    return Get<int_dialog_hint>().DialogHintShow(step.room,
                                                 [this, room = step.room] { Get<Travel>().GotoRoom(room); });
  }
  const std::string gate = VisibleGate(step);
  // If the gate lies outside the open zone, the ring goes to the button on that zone's frame
  // instead.
  const bool leads_on = zone.empty() || marks.SpaceOf(gate) == zone;
  marks.HintShowAnim(leads_on ? gate : "obj_int_frame_subroom_button_" + zone);
}

// One that lies in a zone can only be pressed there: until then that zone's own gate leads on.
std::string Hints::VisibleGate(const Hint& step) const {
  const HintMarks& marks = Get<HintMarks>();
  std::string gate = step.zz_gate, space = marks.SpaceOf(gate);
  // Say the gate lies in "zz_b", and the gate to that in "zz_a", which lies in the room. With no
  // zone open this climbs to the gate of "zz_a"; with "zz_a" open it stops at the gate of "zz_b".
  while (space.starts_with("zz_") && space != Get<Travel>().GetCurrentSubRoom()) {
    gate = GateTo(step.room, space);
    space = marks.SpaceOf(gate);
  }
  return gate;
}
