/*
 * Keeps the zoom zones as a stack and takes each through opening, open and closing until it is
 * erased. Open starts the zoom and Opened ends it; ZoomOut and Closed do the same on the way back,
 * and the room and the zone's own table hear of it as it goes. While a zone moves, lock_ is held,
 * and after each zoom Rest gives control back through at_rest_, so that Travel can run what had to
 * wait. Init must come first, since the others use its callbacks and layer.
 */
#include "rules/zones.h"

#include <algorithm>

#include "interface/int_blackbartext.h"
#include "interface/int_frame_subroom.h"
#include "interface/int_lock.h"
#include "interface/int_popup.h"
#include "interface/timing.h"
#include "rules/notes.h"
#include "rules/rooms.h"
#include "shared/audio.h"
#include "shared/bus.h"
#include "shared/names.h"
#include "shared/place.h"

namespace {

constexpr char zone_black[] = "spr_subroom_black_screen", kept_cross[] = "subroom_cross";
constexpr double zone_black_alp = 0.8;
// The keys at 0.4 and 0.1 in the zooms below have to lie before this.
constexpr double zone_zoom_time = 0.5;
constexpr Point usual_place{512, 364};

}  // namespace

void Zones::Init(const Action& leave, const Action& at_rest) {
  leave_ = leave;
  at_rest_ = at_rest;
  scene.Attach("subroom", "zt_level_internal");
  Get<Interface>().MakeWayOut("subroom_input", leave_);
}

std::string Zones::Top() const { return zones_.empty() ? "" : zones_.back().name; }

std::vector<std::string> Zones::GetOpen() const {
  std::vector<std::string> names;
  for (const OpenZone& zone : zones_)
    if (!is_waiting_ && zone.state != State::closing) names.push_back(zone.name);
  return names;
}

bool Zones::IsAnim() const {
  // Waiting zones count as still, even one caught in its zoom, so they don't lock the room that is
  // looked into.
  return !is_waiting_ &&
         std::ranges::any_of(zones_, [](const OpenZone& zone) { return zone.state != State::open; });
}

void Zones::Run(const std::string& zone, Action ZoneTable::* operation) {
  const auto table = tables_.find(zone);
  if (table == tables_.end()) return;
  // A copy is run, which outlives its table entry if the operation defines the zone anew.
  if (const Action run = table->second.*operation) run();
}

// The new hold is taken before the old one is dropped, so the lock has no gap between two zooms.
void Zones::LockWhileMoving() { lock_ = IsAnim() ? Get<int_lock>().Hold() : nullptr; }

void Zones::SetLayer(bool on) { scene["subroom"].SetThere(on); }

void Zones::RoomShown(const std::string& shown) {
  scene.Delete(kept_cross);  // whoever has gone on means what he finds there
  if (zones_.empty()) return;
  is_waiting_ = shown != room_;
  SetLayer(!is_waiting_);
  LockWhileMoving();
}

void Zones::LeaveWaiting(const std::string& next_room) {
  if (!is_waiting_ || next_room == room_) return;
  is_waiting_ = false;
  // From the top down and without a zoom. Closed erases the entry, which ends the loop and is why
  // the name is copied.
  while (!zones_.empty()) {
    const std::string name = zones_.back().name;
    Leave(name);
    Closed(name);
  }
}

// --- Opening

void Zones::Open(const std::string& name, const ZoneOpening& opening) {
  const Point start = opening.zz_position_start.value_or(usual_place);
  room_ = Get<Rooms>().GetCurrent();
  // Entered as opening before the handlers run: a zone they ask Travel for then waits instead of
  // starting in the middle of this.
  zones_.push_back({name, start});
  Get<Bus>().CallRoomEventHandlers(name);
  if (zones_.back().state != State::opening) return;  // a handler has closed it again

  Get<Rooms>().SetCurrentRoomActive(false);
  Get<Rooms>().SetCurrentRoomInput(false);
  SetLayer(true);
  platform.messages.Send("Command_Level_SetZoom", {{"zoom", false}});
  scene.Attach(zone_black, "subroom");
  // With two zones both get 2, which puts the way out over the first zone at 1; Closed lowers it
  // to 1 again.
  scene["subroom_input"].pos_z = scene[name].pos_z = double(zones_.size());
  scene[name].input = false;
  scene["obj_" + GetObjectName(name) + "_crop"].crop = Rect::Around(scene.DrawSize(name));
  scene.Attach(name, "subroom");
  ZoomIn(name, start, opening.zz_position_show.value_or(usual_place));
  Get<int_frame_subroom>().ShowFrame(name, opening.frame, opening.button_position, leave_);
  Run(name, &ZoneTable::PreOpen);
}

void Zones::ZoomIn(const std::string& name, Point start, Point show) {
  LockWhileMoving();
  scene.Animate(name, pos_xy,
                {{0, Ease::linear, start.x, start.y}, {zone_zoom_time, Ease::accelerate, show.x, show.y}});
  scene.Animate(
      name, scale_xy,
      {{0, Ease::linear, 0, 0}, {0.4, Ease::smooth, 1.1, 1.1}, {zone_zoom_time, Ease::smooth, 1, 1}});
  // No key at 0 here: over a zone that is open already the black stays at 0.8 instead of starting
  // afresh.
  scene.Animate(zone_black, &Properties::alp, {{zone_zoom_time, Ease::linear, zone_black_alp}});
  scene.Animate(name, &Properties::alp, {{0, Ease::linear, 0}, {zone_zoom_time, Ease::accelerate, 1}},
                [this, name] { Opened(name); });
  Get<Audio>().PlayAudio("sfx", "audio/aud_zoom_in_zz");
}

void Zones::Opened(const std::string& name) {
  scene[name].input = true;
  // The zone still counts as zooming while its operation runs: what that opens or closes comes after.
  Run(name, &ZoneTable::Open);
  if (Place* place = hub.Find<Place>(room_)) place->ZoneOpened(name);
  // A zone that was told to close meanwhile stays closing.
  for (OpenZone& zone : zones_)
    if (zone.name == name && zone.state == State::opening) zone.state = State::open;
  Rest();
}

// --- Closing

void Zones::Close() {
  if (!zones_.empty()) ZoomOut(zones_.back());
}

void Zones::CloseAll() {
  for (size_t i = zones_.size(); i-- > 0;) ZoomOut(zones_[i]);
}

void Zones::KeepCross() {
  constexpr double seconds = 2, around = 90;
  const Object* cross = scene.Find("obj_int_frame_subroom_button_" + Top());
  if (!cross || !platform.input().IsOpen(*cross)) return;
  Object& kept = scene.Create(Kind::plain, kept_cross);
  // Not in the "subroom" layer, which is hidden once the last zone has closed.
  scene.Attach(kept_cross, "zt_level_internal");
  const Point place = scene.PositionIn(cross->name, "zt_level_internal");
  kept.pos_x = place.x;
  kept.pos_y = place.y;
  kept.pos_z = scene["subroom"].pos_z - 1;  // over the room, and below the next zone
  kept.inputrect = Rect::Around({around, around});
  kept.input = true;
  platform.input().ChangesByItself(kept_cross, seconds);
  Get<Timing>().DelayFunc(seconds, [this] { scene.Delete(kept_cross); }, "", "tmr_kept_cross");
}

void Zones::Leave(const std::string& name) {
  if (Place* place = hub.Find<Place>(room_)) place->ZoneLeft(name);
  Run(name, &ZoneTable::PreClose);
}

void Zones::ZoomOut(OpenZone& zone) {
  if (zone.state == State::closing) return;
  // Set before Leave tells anyone, so a request to close the same zone that comes back from there
  // ends above, and PreClose runs once.
  zone.state = State::closing;
  // Copied, as `zone` refers into zones_, which the calls below may change.
  const std::string name = zone.name;
  const Point start = zone.start;
  scene[name].input = false;
  Get<int_blackbartext>().LetBeRead();  // who leaves has put it aside already
  Get<int_popup>().MakeRoom(true);      // else it would hang in the room for a moment
  Leave(name);
  Get<Audio>().PlayAudio("sfx", "audio/aud_zoom_out_zz");
  LockWhileMoving();
  // The last press made while the top zone closes is kept, the second of a double press excepted;
  // Closed hands it on.
  Get<int_lock>().OnPress([this] {
    if (platform.input().IsSecondPress(slow_double_press_steps)) return;
    if (!zones_.empty() && zones_.back().state == State::closing) late_press_ = platform.input().Position();
  });
  scene.Animate(name, pos_xy, {{zone_zoom_time, Ease::linear, start.x, start.y}});
  scene.Animate(name, scale_xy, {{0.1, Ease::smooth, 1.1, 1.1}, {zone_zoom_time, Ease::smooth, 0, 0}});
  // With A and B closed together, B goes first and finds A still open; only A fades the black.
  if (GetOpen().empty()) scene.Animate(zone_black, &Properties::alp, {{zone_zoom_time, Ease::linear, 0}});
  scene.Animate(name, &Properties::alp, {{zone_zoom_time, Ease::linear, 0}}, [this, name] { Closed(name); });
}

void Zones::Closed(const std::string& name) {
  Get<int_frame_subroom>().HideFrame(name);
  Run(name, &ZoneTable::Close);
  scene.Detach(name);
  std::erase_if(zones_, [&](const OpenZone& zone) { return zone.name == name; });
  scene["subroom_input"].pos_z = double(zones_.size());
  if (zones_.empty()) {
    SetLayer(false);
    Get<Rooms>().SetCurrentRoomActive(true);
    Get<Rooms>().SetCurrentRoomInput(true);
    scene.Detach(zone_black);
    Get<Notes>().CloseAtOnce();
    Get<Rooms>().OfferZoom();
  }
  if (Place* place = hub.Find<Place>(room_)) place->ZoneClosed(name);
  Rest();
  // Emptied in either case, so that a press never reaches a later closing. Rest has run by now: if
  // it started another zone, the lock is held again and the press is dropped.
  const auto at = std::exchange(late_press_, std::nullopt);
  if (at && !Get<int_lock>().IsLocked()) platform.input().PressLate(*at);  // or the story goes on first
}

void Zones::Rest() {
  // Comes first, so that the lock is off when at_rest_ runs, unless another zone still moves;
  // Travel::GoOn checks that for itself.
  LockWhileMoving();
  at_rest_();
}
