/*
 * Moves objects a little with each step and runs an action when they arrive. Start hangs the
 * object under the transporter and notes where it is; Step then has Advance place it between there
 * and its goal. Finished or stopped flights are only marked, and erased once Step has gone through
 * the list, because an action may start or stop others meanwhile.
 */
#include "platform/flights.h"

#include <algorithm>
#include <cmath>

namespace {

double LengthOf(Flight::Way way) {
  switch (way) {
    case Flight::Way::scene_to_inventory:
      return 0.5;
    case Flight::Way::inventory_to_cursor:
      return 0.2;
    case Flight::Way::cursor_to_inventory:
      return 0.3;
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
    // The new parent no longer lends its scale, so the object takes on the lengths of its axes on
    // the field: a = 3, b = 4 gives 5. The sign keeps it mirrored.
    moved.scale_x = std::copysign(std::hypot(shown.a, shown.b), moved.scale_x);
    moved.scale_y = std::copysign(std::hypot(shown.c, shown.d), moved.scale_y);
    if (flight.way == Flight::Way::inventory_to_cursor) moved.CarryTo({moved.pos_x, moved.pos_y});
  }
  Flying flying{flight};
  flying.moved = scene_.Hold(flight.object);
  flying.goal = scene_.Hold(flight.target);
  flying.from = scene_.FieldPosition(flight.object);
  flying_.push_back(std::move(flying));
}

void Flights::Stop(const std::string& object) {
  for (Flying& flying : flying_) {
    if (flying.object != object || flying.over) continue;
    flying.over = true;
    scene_[object].carried_at.reset();
  }
}

void Flights::Advance(Flying& flying) {
  const auto gone = [](const std::shared_ptr<Object>& object) { return !object || object->deleted; };
  const bool to_cursor = flying.way == Flight::Way::inventory_to_cursor;
  // A flight to the pointer needs no target. If something needed is deleted, the flight ends, but
  // its action still runs.
  flying.over = gone(flying.moved) || (!to_cursor && gone(flying.goal));
  if (!flying.over) {
    if (Scene::Frozen(*flying.moved)) return;
    flying.time += step_time;
    // Whole steps add up to a length only nearly.
    const double part = std::min(1.0, flying.time / LengthOf(flying.way) + 1e-9);
    // Fast at first, then slower: half the time covers 0.75 of the way.
    const double eased = part * (2 - part);
    const Point to = to_cursor ? input_.Position() : scene_.FieldPosition(flying.target);
    Object& object = scene_[flying.object];
    object.pos_x = flying.from.x + (to.x - flying.from.x) * eased;
    object.pos_y = flying.from.y + (to.y - flying.from.y) * eased;
    if (to_cursor) object.CarryTo({object.pos_x, object.pos_y});
    if (part < 1) return;
    // At the pointer the flight goes on, so that the object follows in later steps; its action was
    // taken out the first time and runs once.
    flying.over = !to_cursor;
    Arrive(flying);
  }
  scene_.Run(std::exchange(flying.end, nullptr));  // last, since it may start another flight
}

void Flights::Arrive(const Flight& flight) {
  if (flight.way == Flight::Way::scene_to_inventory && flight.show)
    scene_[flight.target].scale_x = scene_[flight.target].scale_y = 1;
  if (flight.way != Flight::Way::cursor_to_inventory) return;
  scene_.Attach(flight.object, flight.target);
  Object& object = scene_[flight.object];
  object.pos_x = object.pos_y = 0;
  object.scale_x = object.scale_y = flight.scale;
}

void Flights::Step() {
  // Flights that an action adds wait for the next step. They can also move the list in memory,
  // hence the index.
  const size_t count = flying_.size();
  for (size_t i = 0; i < count; ++i)
    if (!flying_[i].over) Advance(flying_[i]);
  std::erase_if(flying_, [](const Flying& flying) { return flying.over; });
}
