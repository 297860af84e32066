/*
 * Keeps a stack of zoom zones over the room and takes each one from opening through open to
 * closing. Open puts a zone on the stack and ZoomIn animates it, and the end of the animation
 * calls Opened; Close and CloseAll go through ZoomOut to Closed, where the zone leaves the stack.
 * Both ways end in Rest, which sets the lock anew and lets common run what has waited. The room
 * under the zones stands still until the last of them is gone.
 */
#include "shared/mod_subroom.h"

#include <algorithm>

#include "shared/hub.h"

namespace {

constexpr char black_screen[] = "spr_subroom_black_screen";
constexpr double black_alp = 0.8;
constexpr double zoom_time = 0.5;
constexpr Point usual_place{512, 364};

}  // namespace

void subroom::Init() {
  scene.Attach("subroom", "zt_level_internal");
  Object& outside = scene["subroom_input"];
  outside.event_mdown = [this] { platform.messages.Send("Event_FrameSubroom_Click"); };
  outside.event_menter = [this] { cmn.SetCursor(CURSOR_DOWN); };
  outside.event_mleave = [this] { cmn.SetCursor(CURSOR_DEFAULT); };
}

std::string subroom::GetCurrentSubRoom() const { return zones_.empty() ? "empty" : zones_.back().name; }

std::vector<std::string> subroom::GetOpen() const {
  std::vector<std::string> names;
  for (const OpenZone& zone : zones_)
    if (zone.state != State::closing) names.push_back(zone.name);
  return names;
}

bool subroom::IsAnim() const {
  return std::ranges::any_of(zones_, [](const OpenZone& zone) { return zone.state != State::open; });
}

void subroom::Run(const std::string& zone, Action ZoneTable::*operation) {
  const auto table = tables_.find(zone);
  if (table == tables_.end()) return;
  // A copy, so that the operation outlives a Define that replaces the zone's table while it runs.
  if (const Action run = table->second.*operation) run();
}

// --- Opening

void subroom::Open(const std::string& name, const ZoneOpening& opening) {
  const Point start = opening.zz_position_start.value_or(usual_place);
  // On the stack as opening before the handlers run, so that zones they ask for wait. If a handler
  // goes to another room, CloseAll turns this zone to closing at once, and Open stops before
  // anything is attached.
  zones_.push_back({name, start});
  common.CallRoomEventHandlers(name);
  if (zones_.back().state != State::opening) return;  // a handler has closed it again

  room.SetCurrentRoomActive(false);
  room.SetCurrentRoomInput(false);
  scene["subroom"].visible = scene["subroom"].active = scene["subroom"].input = true;
  scene.Attach(black_screen, "subroom");
  scene["subroom_input"].pos_z = scene[name].pos_z = double(zones_.size());
  scene[name].input = false;
  // For zz_desktop this is obj_desktop_crop.
  scene["obj_" + GetObjectName(name) + "_crop"].crop = Rect::Around(scene.DrawSize(name));
  scene.Attach(name, "subroom");
  ZoomIn(name, start, opening.zz_position_show.value_or(usual_place));
  Run(name, &ZoneTable::PreOpen);
  interface.ShowFrameSubroom(name, opening);
}

void subroom::ZoomIn(const std::string& name, Point start, Point show) {
  cmn.CustomLock(true, "subroom");
  scene.Animate(name, pos_xy,
                {{0, Ease::linear, start.x, start.y}, {zoom_time, Ease::accelerate, show.x, show.y}});
  scene.Animate(name, scale_xy,
                {{0, Ease::linear, 0, 0}, {0.4, Ease::smooth, 1.1, 1.1}, {zoom_time, Ease::smooth, 1, 1}});
  scene.Animate(black_screen, &Properties::alp, {{zoom_time, Ease::linear, black_alp}});
  scene.Animate(name, &Properties::alp, {{0, Ease::linear, 0}, {zoom_time, Ease::accelerate, 1}},
                [this, name] { Opened(name); });
  cmn.PlayAudio("sfx", "audio/aud_zoom_in_zz");
}

void subroom::Opened(const std::string& name) {
  scene[name].input = true;
  // The zone still counts as zooming while its operation runs: what that opens or closes comes after.
  Run(name, &ZoneTable::Open);
  // The zone's own operation may have closed it through CloseSubRoomAll; it is closing then and
  // must not be set back to open.
  for (OpenZone& zone : zones_)
    if (zone.name == name && zone.state == State::opening) zone.state = State::open;
  Rest();
}

// --- Closing

void subroom::Close() {
  if (!zones_.empty()) ZoomOut(zones_.back());
}

void subroom::CloseAll() {
  // Top first. With two zones the upper one still finds the lower in GetOpen, so the black screen
  // is told to fade only once, on the turn of the lower.
  for (size_t i = zones_.size(); i-- > 0;) ZoomOut(zones_[i]);
}

void subroom::ZoomOut(OpenZone& zone) {
  if (zone.state == State::closing) return;
  // Set before PreClose runs, so that a closing asked for in there returns above and PreClose runs
  // once.
  zone.state = State::closing;
  // Copied because `zone` points into zones_, which may change once the zone's operation runs; the
  // reference isn't used after that.
  const std::string name = zone.name;
  const Point start = zone.start;
  scene[name].input = false;
  Run(name, &ZoneTable::PreClose);
  cmn.PlayAudio("sfx", "audio/aud_zoom_out_zz");
  cmn.CustomLock(true, "subroom");
  scene.Animate(name, pos_xy, {{zoom_time, Ease::linear, start.x, start.y}});
  scene.Animate(name, scale_xy, {{0.1, Ease::smooth, 1.1, 1.1}, {zoom_time, Ease::smooth, 0, 0}});
  if (GetOpen().empty()) scene.Animate(black_screen, &Properties::alp, {{zoom_time, Ease::linear, 0}});
  scene.Animate(name, &Properties::alp, {{zoom_time, Ease::linear, 0}}, [this, name] { Closed(name); });
}

void subroom::Closed(const std::string& name) {
  interface.HideFrameSubroom(name);
  // The zone is still on the stack as closing, so what its operation asks for waits until Rest.
  Run(name, &ZoneTable::Close);
  scene.Detach(name);
  std::erase_if(zones_, [&](const OpenZone& zone) { return zone.name == name; });
  scene["subroom_input"].input = true;  // a locked frame had taken it
  scene["subroom_input"].pos_z = double(zones_.size());
  if (zones_.empty()) {
    scene["subroom"].visible = scene["subroom"].active = scene["subroom"].input = false;
    room.SetCurrentRoomActive(true);
    room.SetCurrentRoomInput(true);
    scene.Detach(black_screen);
    cmn.NoteScaleClose(cmn.GetOpenedNoteName());
    common.ProfileSave();
  }
  Rest();
}

void subroom::Rest() {
  // When two zones close together, the first Closed leaves the lock on because the other still
  // moves; the second releases it.
  cmn.CustomLock(IsAnim(), "subroom");
  common.GoOn();
}
