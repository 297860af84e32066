/*
 * Carries out changes of room and zoom zone one at a time. A request made while something moves is
 * kept, a room in next_room_ and zones in next_zones_, and GoOn runs it when Rooms or Zones report
 * that they are at rest. A recorded room has the zones closed first and, outside the menu, enters
 * itself in the saved progress; one only looked into does neither. Init has to run before the
 * rest, since without its callbacks is_switching_ would never be cleared.
 */
#include "rules/travel.h"

#include <algorithm>

#include "interface/int_deploy_inv.h"
#include "interface/int_lock.h"
#include "interface/interface.h"
#include "interface/windows.h"
#include "rules/hint_marks.h"
#include "rules/notes.h"
#include "rules/play_time.h"
#include "rules/replays.h"
#include "rules/rooms.h"
#include "rules/saves.h"
#include "shared/bus.h"
#include "shared/energy_gate.h"
#include "shared/names.h"
#include "shared/place.h"
#include "shared/profile.h"

void Travel::Init() {
  Get<Bus>().get_places_shown = [this] { return GetPlacesShown(); };
  Get<Rooms>().at_rest = [this] {
    // The flag falls before GoOn runs, or IsMoving would still hold everything back.
    is_switching_ = false;
    GoOn();
  };
  Get<Zones>().Init([this] { FrameSubroom_Click(); }, [this] { GoOn(); });
}

void Travel::PutAside() {
  Get<HintMarks>().DeleteHintFx();
  Get<Interface>().MakeRoom(false);
}

// --- One change at a time

bool Travel::IsMoving() const { return is_switching_ || Get<Zones>().IsAnim(); }

// A room goes before zones. The loop stops as soon as an action starts a movement, and the rest
// waits for the next call; an action that starts none, such as opening a zone that is open
// already, lets the following one run at once.
void Travel::GoOn() {
  while (!IsMoving() && (next_room_ || !next_zones_.empty())) {
    Action next = std::exchange(next_room_, nullptr);
    if (!next) {
      next = std::move(next_zones_.front());
      next_zones_.erase(next_zones_.begin());
    }
    next();
  }
}

// --- Rooms

bool Travel::RoomExists(const std::string& name) {
  if (hub.Find<Place>(name) && scene.Exists(name)) return true;
  if (!name.empty()) LogTrace("There is no room " + name);
  return false;
}

// Paid is what the player hasn't left himself, and a look is free.
bool Travel::MustPay(const std::string& name, const ProgressSection& section) const {
  return platform.phone.SellsEnergy() && GetObjectPrefix(name) == "ho" && !zt_global.before_look &&
         section.common.currentroom != name;
}

bool Travel::MayEnter(const std::string& name, const ProgressSection& section) {
  const EnergyGate& gate = Get<EnergyGate>();
  return !MustPay(name, section) || gate.check("openho", true) || gate.check("openho", false);
}

// That he is there reaches the disk before the price is taken: so a power failure never takes it twice.
void Travel::Record(const std::string& name) {
  ProgressSection& section = zt_global.Played();
  // Asked before currentroom changes: afterwards the names would match and nothing would cost.
  const bool must_pay = MustPay(name, section);
  section.common.currentroom = name;
  if (!must_pay) return;
  Get<Saves>().ProfileSave();
  Get<EnergyGate>().check("openho", false);
}

void Travel::GotoRoom(const std::string& name, bool record) {
  if (record && Get<Replays>().Ends(name)) return;
  if (!RoomExists(name) || (record && !MayEnter(name, zt_global.Played()))) return;
  Enter(name, record);
}

bool Travel::Return() {
  if (currentroom_.empty()) return false;
  Enter(currentroom_, false);
  return true;
}

void Travel::Enter(const std::string& name, bool record) {
  const bool leaves_zones = record && (IsInSubRoom() || Get<Zones>().IsAnim());
  if (is_switching_ || leaves_zones) {
    // With zones open, the same call is stored and the zones are closed; when the last has gone,
    // GoOn makes it again and it gets through. A later call overwrites the stored one.
    next_room_ = [=, this] { Enter(name, record); };
    if (record) CloseSubRoomAll();
    return;
  }

  is_switching_ = true;
  next_room_ = nullptr;                                 // what was asked for before is out of date
  if (hub.is_inmenunow) platform.input().LeadsOn(0.5);  // there one button lies where another was
  PutAside();
  if (record) Get<Zones>().LeaveWaiting(name);
  const std::string shown = Get<Rooms>().GetCurrent();
  if (!hub.is_inmenunow && record) {
    Record(name);
    previousroom_ = shown;
    currentroom_ = name;
    Get<Bus>().CallRoomEventHandlers(name);
  }
  // A recorded room equals currentroom_ by now, and so does the one that Return leads to; time
  // stands still in the others.
  Get<PlayTime>().StandStill(name != currentroom_);
  platform.phone.Analytics("ChangeLocation", {{"name_out", shown}, {"name_input", name}});
  if (name.starts_with("ho") || name.starts_with("mg")) zt_global.previous_scene = name;
  Get<Rooms>().Switch(name);
}

void Travel::GotoStartRoom(const std::string& start_room) {
  const std::string saved = zt_global.Played().common.currentroom;
  // The saved room is already the recorded one, so MustPay is false and coming back to a
  // hidden-object scene is not paid for again.
  GotoRoom(RoomExists(saved) ? saved : start_room);
}

// --- Zoom zones

bool Travel::IsZone(const std::string& name) const { return name.starts_with("zz_") && scene.Exists(name); }

std::vector<std::string> Travel::GetListSubRoom() const { return Get<Zones>().GetOpen(); }

std::string Travel::GetCurrentSubRoom() const {
  const std::vector<std::string> open = GetListSubRoom();
  return open.empty() ? "" : open.back();
}

void Travel::GotoSubRoom(const std::string& zz_object) {
  GotoSubRoom(zz_object, Get<Zones>().usual_opening[zz_object]);
}

void Travel::GotoSubRoom(const std::string& zz_object, const ZoneOpening& params) {
  if (!IsZone(zz_object)) return LogTrace(zz_object + " is no zone");
  ZoneOpening opening = params;
  // Fixed before the request may have to wait, so the zone later grows from where the pointer was
  // when it was asked for.
  if (!opening.zz_position_start) opening.zz_position_start = Get<Interface>().PointerOrMiddle();
  if (IsMoving()) return next_zones_.push_back([=, this] { GotoSubRoom(zz_object, opening); });
  const std::vector<std::string> open = GetListSubRoom();
  if (std::ranges::find(open, zz_object) != open.end()) return;
  PutAside();
  Get<Zones>().Open(zz_object, opening);
}

void Travel::CloseSubRoom() {
  Zones& zones = Get<Zones>();
  if (!IsMoving()) {
    Get<HintMarks>().DeleteHintFx();
    return zones.Close();
  }
  // Meant is the zone that is on top now, not one that has come there by then.
  next_zones_.push_back([this, &zones, zone = zones.Top()] {
    // Two calls while B opens over A both remember B. The first closes it; by the time the second
    // runs, A is on top and stays open.
    if (zones.Top() == zone) CloseSubRoom();
  });
}

void Travel::ShutSubRoom() {
  Get<Interface>().PlaceComesByItself();
  // The cross is looked up through the top zone and must still take presses, so this comes before
  // the closing.
  Get<Zones>().KeepCross();
  CloseSubRoom();
}

void Travel::CloseSubRoomAll() {
  next_zones_.clear();
  Get<Zones>().CloseAll();
}

void Travel::FrameSubroom_Click() {
  if (IsMoving()) return;
  PutAside();
  CloseSubRoom();
}

std::vector<std::string> Travel::GetPlacesShown() const {
  std::vector<std::string> places = GetListSubRoom();
  if (const std::string item = Get<int_deploy_inv>().GetCurrentName(); !item.empty())
    places.push_back(GetObjectName(item));
  places.push_back(Get<Rooms>().GetCurrent());
  return places;
}

void Travel::GoBack() {
  if (platform.input().IsHandFull()) return platform.input().EndDrag();  // that goes back first
  Interface& screen = Get<Interface>();
  const std::string top = screen.GetIntShown();
  if (platform.input().IsTooSoon(top.empty() ? "zt_level_internal" : top)) return;
  // With a widget hidden at 10.0, a press at 10.3 with nothing on top is dropped and one at 10.5
  // counts. The start value -1 lets a press at time 0 through.
  if (top.empty() && platform.GameTime() - last_hidden_ < 0.5) return;  // the key may be pressed twice
  const bool is_above_lock = scene[top].pos_z > scene["int_lock"].pos_z;
  if (!is_above_lock && (IsMoving() || Get<int_lock>().IsLocked())) return;
  Notes& notes = Get<Notes>();
  const bool is_note_in_item = top == "int_deploy_inv" && !notes.NoteIsClose();
  // A note read inside the opened item goes first; the item stays for the next press.
  if (!is_note_in_item && !screen.HideInt().empty()) {
    last_hidden_ = platform.GameTime();
    return;
  }
  // One step for each press: note, zone, the place itself, replay, options. A place that returns
  // true ends the chain, and so does having no place.
  if (!notes.NoteIsClose())
    notes.Close();
  else if (IsInSubRoom())
    FrameSubroom_Click();
  else if (Place* place = Get<Rooms>().GetPlace(); !place || place->GoBack())
    return;
  else if (Get<Replays>().IsOn())
    Get<Replays>().Leave();
  else
    Get<Windows>().DialogWindowShow("options");
}

bool Travel::ApplyObj(const std::string& objname, const std::string& toobjname,
                      std::optional<bool> check_inzz) {
  if (IsMoving()) return false;
  if (check_inzz && *check_inzz != IsInSubRoom()) return false;
  return scene.Overlap(objname, toobjname);
}
