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
  outside.event_mdown = [this] {
    if (!IsAnim()) common.CloseSubRoom();
  };
  outside.event_menter = [this] { cmn.SetCursor(CURSOR_DOWN); };
  outside.event_mleave = [this] { cmn.SetCursor(CURSOR_DEFAULT); };
}

std::string subroom::GetCurrentSubRoom() const { return open_.empty() ? "empty" : open_.back().name; }

bool subroom::IsOpen(const std::string& name) const {
  return std::ranges::any_of(open_, [&](const OpenZone& zone) { return zone.name == name; });
}

bool subroom::IsAnim() const {
  return std::ranges::any_of(open_, [](const OpenZone& zone) { return zone.state != State::open; });
}

void subroom::WhenStill(Action next) {
  waiting_.push_back(std::move(next));
  RunWaiting();
}

void subroom::RunWaiting() {
  while (!IsAnim() && !waiting_.empty()) {
    const Action next = std::move(waiting_.front());
    waiting_.erase(waiting_.begin());
    next();
  }
}

void subroom::Run(const std::string& zone, Action ZoneTable::*operation) {
  const auto table = tables_.find(zone);
  if (table == tables_.end()) return;
  if (const Action run = table->second.*operation) run();
}

void subroom::Open(const std::string& name, const ZoneOpening& opening) {
  const OpenZone zone{name, opening.zz_position_start.value_or(platform.input().Position()),
                      opening.zz_position_show.value_or(usual_place), State::opening};
  open_.push_back(zone);
  room.SetCurrentRoomActive(false);
  room.SetCurrentRoomInput(false);
  scene["subroom"].visible = scene["subroom"].active = scene["subroom"].input = true;
  scene.Attach(black_screen, "subroom");
  scene["subroom_input"].pos_z = scene[name].pos_z = double(open_.size());
  scene[name].input = false;
  scene.Attach(name, "subroom");
  ZoomIn(zone);
  Run(name, &ZoneTable::PreOpen);
  interface.ShowFrameSubroom(name, opening);
}

void subroom::ZoomIn(const OpenZone& zone) {
  cmn.CustomLock(true, "subroom");
  scene.Animate(zone.name, pos_xy,
                {{0, Ease::linear, zone.start.x, zone.start.y},
                 {zoom_time, Ease::accelerate, zone.show.x, zone.show.y}});
  scene.Animate(zone.name, scale_xy,
                {{0, Ease::linear, 0, 0}, {0.4, Ease::smooth, 1.1, 1.1}, {zoom_time, Ease::smooth, 1, 1}});
  scene.Animate(black_screen, &Properties::alp, {{zoom_time, Ease::linear, black_alp}});
  scene.Animate(zone.name, &Properties::alp, {{0, Ease::linear, 0}, {zoom_time, Ease::accelerate, 1}},
                [this, name = zone.name] { Opened(name); });
  cmn.PlayAudio("sfx", "audio/aud_zoom_in_zz");
}

void subroom::Opened(const std::string& name) {
  cmn.CustomLock(false, "subroom");
  scene[name].input = true;
  // The zone still counts as zooming while its operation runs: what that opens or closes comes after.
  Run(name, &ZoneTable::Open);
  for (OpenZone& zone : open_)
    if (zone.name == name && zone.state == State::opening) zone.state = State::open;
  RunWaiting();
}

void subroom::Close() {
  if (!open_.empty()) ZoomOut(open_.size() - 1, open_.size() > 1);
}

void subroom::CloseAll() {
  for (size_t i = open_.size(); i-- > 0;) ZoomOut(i, i + 1 < open_.size());
}

void subroom::ZoomOut(size_t index, bool nested) {
  if (open_[index].state == State::closing) return;
  open_[index].state = State::closing;
  const OpenZone zone = open_[index];
  scene[zone.name].input = false;
  Run(zone.name, &ZoneTable::PreClose);
  cmn.PlayAudio("sfx", "audio/aud_zoom_out_zz");
  cmn.CustomLock(true, "subroom");
  scene.Animate(zone.name, pos_xy,
                {{0, Ease::linear, zone.show.x, zone.show.y}, {zoom_time, Ease::linear, zone.start.x, zone.start.y}});
  scene.Animate(zone.name, scale_xy,
                {{0, Ease::linear, 1, 1}, {0.1, Ease::smooth, 1.1, 1.1}, {zoom_time, Ease::smooth, 0, 0}});
  if (!nested) scene.Animate(black_screen, &Properties::alp, {{zoom_time, Ease::linear, 0}});
  scene.Animate(zone.name, &Properties::alp, {{0, Ease::linear, 1}, {zoom_time, Ease::linear, 0}},
                [this, name = zone.name] { Closed(name); });
}

void subroom::Closed(const std::string& name) {
  interface.HideFrameSubroom(name);
  cmn.CustomLock(false, "subroom");
  Run(name, &ZoneTable::Close);
  scene.Detach(name);
  std::erase_if(open_, [&](const OpenZone& zone) { return zone.name == name; });
  scene["subroom_input"].pos_z = double(open_.size());
  if (open_.empty()) {
    scene["subroom"].visible = scene["subroom"].active = scene["subroom"].input = false;
    room.SetCurrentRoomActive(true);
    room.SetCurrentRoomInput(true);
    scene.Detach(black_screen);
    cmn.NoteScaleClose(cmn.GetOpenedNoteName());
  }
  RunWaiting();
}
