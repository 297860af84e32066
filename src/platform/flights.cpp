#include "platform/flights.h"

#include <algorithm>
#include <cmath>

namespace {

double LengthOf(Flight::Way way) {
  switch (way) {
    case Flight::Way::scene_to_inventory: return 0.5;
    case Flight::Way::inventory_to_cursor: return 0.2;
    case Flight::Way::cursor_to_inventory: return 0.3;
  }
  return 0;
}

}  // namespace

void Flights::Start(Flight flight) {
  Stop(flight.object);
  if (const Object* object = scene_.Find(flight.object)) {
    const Matrix shown = scene_.FieldMatrix(*object);
    scene_.AttachInPlace(flight.object, "zt_interface_transporter");
    Object& moved = scene_[flight.object];
    moved.scale_x = std::hypot(shown.a, shown.b);
    moved.scale_y = std::hypot(shown.c, shown.d);
    if (flight.way == Flight::Way::inventory_to_cursor) moved.carried_at = Point{moved.pos_x, moved.pos_y};
  }
  flying_.push_back({std::move(flight), scene_.FieldPosition(flight.object)});
}

void Flights::Stop(const std::string& object) {
  for (Flying& flying : flying_) {
    if (flying.object != object || flying.over) continue;
    flying.over = true;
    scene_[object].carried_at.reset();
  }
}

void Flights::Advance(Flying& flying) {
  const bool to_cursor = flying.way == Flight::Way::inventory_to_cursor;
  const bool lost = !scene_.Exists(flying.object) || (!to_cursor && !scene_.Exists(flying.target));
  flying.time += step_time;
  const double part = lost ? 1 : std::min(1.0, flying.time / LengthOf(flying.way));
  const double eased = part * (2 - part);
  const Point to = to_cursor ? input_.Position() : scene_.FieldPosition(flying.target);
  Object& object = scene_[flying.object];
  object.pos_x = flying.from.x + (to.x - flying.from.x) * eased;
  object.pos_y = flying.from.y + (to.y - flying.from.y) * eased;
  if (to_cursor) object.carried_at = Point{object.pos_x, object.pos_y};
  if (part < 1 || flying.arrived) return;
  flying.arrived = true;
  flying.over = lost || !to_cursor;
  Arrive(flying);
}

void Flights::Arrive(Flying& flying) {
  if (flying.way == Flight::Way::scene_to_inventory && flying.show)
    scene_[flying.target].scale_x = scene_[flying.target].scale_y = 1;
  if (flying.way == Flight::Way::cursor_to_inventory) {
    scene_.Attach(flying.object, flying.target);
    Object& object = scene_[flying.object];
    object.pos_x = object.pos_y = 0;
    object.scale_x = object.scale_y = flying.scale;
  }
  if (const Action end = std::move(flying.end)) end();
}

void Flights::Step() {
  for (size_t i = 0; i < flying_.size(); ++i)
    if (!flying_[i].over) Advance(flying_[i]);
  std::erase_if(flying_, [](const Flying& flying) { return flying.over; });
}
