/*
 * Borrows pictures from the scene, lines them up in a scrolling row of slots and gives them back.
 * TakeOut saves a picture's properties and parent, and PutBack restores them, so the two belong
 * together. In between, SetTask updates how it looks and whether it can be taken, and a drop on
 * its place is reported through put_back. Whatever changes the row or the window ends in Arrange,
 * which limits left_ and moves the pictures; concealed and dragged ones are left alone.
 */
#include "interface/int_itempanel.h"

#include <algorithm>

#include "shared/audio.h"
#include "shared/cursors.h"

namespace {

constexpr char items_name[] = "itm_int_itempanel";
constexpr double fly_time = 0.6, thing_move_time = 0.3, thing_zoom_time = 0.15, focus_zoom = 1.25;
constexpr double most_slots = 7, pitch = 85, slot_y = 28;
constexpr Size slot{60, 42};
constexpr Colour marked{0.5, 0, 0};

}  // namespace

void int_itempanel::Init() {
  slots_ = int(std::clamp(platform.config.Number("inventory.slots", most_slots), 1.0, most_slots));
  Get<Interface>().MakeButton({"obj_int_itempanel_btn_left", [this] { ArrowClick(-1); }});
  Get<Interface>().MakeButton({"obj_int_itempanel_btn_right", [this] { ArrowClick(1); }});
}

// The pointer leads into items_, so it holds only until something is added or erased.
int_itempanel::Item* int_itempanel::Find(const std::string& thing) {
  const auto found = std::ranges::find(items_, thing, &Item::thing);
  return found == items_.end() ? nullptr : &*found;
}

// --- What is in it

void int_itempanel::ShowTasks(const std::vector<TaskLine>& tasks, const std::string& /*own_list*/) {
  // Gives back the earlier pictures first, so that TakeOut saves their scene state and not the one
  // they have in the panel.
  Closed();
  for (size_t line = 0; line < tasks.size(); ++line) {
    // A marked task whose object still lies in the scene is left out too; SetTask flies it in once
    // the mark is gone.
    if (tasks[line].left < 1 || (tasks[line].is_marked && !tasks[line].lies_as.empty())) continue;
    TakeOut(tasks[line]);
    SetTask(line, tasks[line]);
  }
  Arrange(0);
  Show();
}

// Saves place, parent and properties before changing them. The size fits the picture into a 60 by
// 42 slot and never enlarges it: 120 by 60 gives the least of 1, 0.5 and 0.7, so 0.5.
void int_itempanel::TakeOut(const TaskLine& task) {
  Object& thing = scene[task.picture];
  const Size size = scene.DrawSize(task.picture);
  items_.push_back({.thing = task.picture,
                    .place = task.place,
                    .parent = scene.Parent(task.picture),
                    .there = thing,
                    .size = std::min({1.0, slot.w / std::max(size.w, 1.0), slot.h / std::max(size.h, 1.0)})});
  scene.Attach(task.picture, items_name);
  thing.drag = thing.clings = true;
  thing.event_dragstart = [this](const Event& event) { StartDrag(event.sender); };
  thing.event_drop = [this](const Event& drop) { Drop(drop); };
  thing.event_menter = [this](const Event& event) { Zoom(event.sender, focus_zoom); };
  thing.event_mleave = [this](const Event& event) { Zoom(event.sender, 1); };
}

// It was picked up in the scene, and comes into sight.
void int_itempanel::FlyIn(const TaskLine& task) {
  // Has to be read before the object is deleted; the picture then starts from the same spot.
  const Point from = scene.PositionIn(task.lies_as, items_name);
  scene.Delete(task.lies_as);
  TakeOut(task);
  Object& thing = scene[task.picture];
  thing.pos_x = from.x;
  thing.pos_y = from.y;
  thing.alp = 1;
  Get<Audio>().PlayAudio("sfx", "audio/aud_ho_all_take");
  // Deliberately past the end: Arrange limits it to the last window, where the new item is.
  left_ = int(items_.size());
  Arrange(fly_time);
}

// Copies back all saved properties, then sets opacity and input over them. The companions get the
// same opacity.
void int_itempanel::PutBack(const Item& item, double alp) {
  Object& thing = scene[item.thing];
  static_cast<Properties&>(thing) = item.there;
  thing.alp = alp;
  thing.input = false;
  scene.Attach(item.thing, item.parent);
  for (const char* companion : companions) scene[item.thing + companion].alp = alp;
}

void int_itempanel::SetTask(size_t /*line*/, const TaskLine& task) {
  if (!Find(task.picture) && task.left > 0 && !task.is_marked && !task.lies_as.empty()) FlyIn(task);
  const Item* item = Find(task.picture);
  if (!item) return;
  Object& thing = scene[task.picture];
  // What can't be used yet has a picture of its own, or is dark.
  const auto other = scene.pictures.find(task.picture + "_marked");
  const bool has_other = other != scene.pictures.end();
  // Without a mark the saved picture and the plain colour return, so this can be called again and
  // again.
  thing.res = task.is_marked && has_other ? other->second : item->there.res;
  const Colour colour = task.is_marked && !has_other ? marked : Colour();
  thing.color_r = colour.r;
  thing.color_g = colour.g;
  thing.color_b = colour.b;
  thing.input = !task.is_marked;
}

void int_itempanel::Closed() {
  // items_ is emptied before the loop. Concealed things become visible in the scene, the others
  // invisible.
  for (const Item& item : std::exchange(items_, {})) PutBack(item, item.is_concealed ? 1 : 0);
  left_ = 0;
}

// --- Out of it and back

void int_itempanel::StartDrag(const std::string& thing) {
  Get<Cursors>().SetCursor(CURSOR_NULL);
  Get<Audio>().PlayAudio("sfx", "audio/aud_ho_all_take");
  // A slide to its slot would otherwise pull against the drag.
  scene.StopAnimation(thing, pos_xy);
  scene[thing].pos_z = 1;
  const Item* item = Find(thing);
  if (!item) return;
  // In the hand it has its scene size, not the reduced one of the slot.
  scene.Animate(thing, scale_xy, {{thing_zoom_time, Ease::smooth, item->there.scale_x, item->there.scale_y}});
}

void int_itempanel::Drop(const Event& drop) {
  const Item* item = Find(drop.sender);
  if (!item) return;
  Get<Cursors>().ShowAgain();
  // A hit leaves the item in items_ and doesn't send it to its slot; anything else goes back
  // through Arrange.
  if (drop.is_by_hand && scene.Overlap(drop.sender, item->place)) return put_back(drop.sender);
  Get<Audio>().PlayAudio("sfx", "audio/aud_ho_all_drop");
  Arrange(thing_move_time);
}

void int_itempanel::Conceal(const std::string& thing) {
  Item* item = Find(thing);
  if (!item) return;
  item->is_concealed = true;
  scene[thing].alp = 0;
  scene[thing].input = false;
}

void int_itempanel::Collect(const std::string& thing, size_t /*line*/, Action end) {
  const Item* found = Find(thing);
  if (!found) return end();
  // A copy, because the erase destroys the original and the callback needs the saved state later.
  const Item item = *found;
  items_.erase(items_.begin() + (found - items_.data()));
  Get<Audio>().PlayAudio("sfx", "audio/aud_hide_sfx");
  scene[thing].input = false;
  // Changes the parent first, since the saved position counts from there. A concealed thing then
  // takes no time to arrive.
  scene.AttachInPlace(thing, item.parent);
  const double time = item.is_concealed ? 0 : thing_move_time;
  scene.Animate(thing, scale_xy, {{time, Ease::smooth, item.there.scale_x, item.there.scale_y}});
  scene.Animate(thing, pos_xy, {{time, Ease::smooth, item.there.pos_x, item.there.pos_y}},
                [this, item, end = std::move(end)] {
                  PutBack(item, 1);
                  end();
                });
  Arrange(thing_move_time);
}

void int_itempanel::Zoom(const std::string& thing, double zoom) {
  const Item* item = Find(thing);
  // The thing in the hand keeps its size and the hidden cursor.
  if (!item || platform.input().Dragged() == thing) return;
  Get<Cursors>().SetCursor(zoom > 1 ? CURSOR_HAND : CURSOR_DEFAULT);
  scene.Animate(thing, scale_xy, {{thing_zoom_time, Ease::smooth, zoom * item->size, zoom * item->size}});
}

// --- The window of slots

void int_itempanel::ArrowClick(int direction) {
  // May step out of range, which Arrange corrects.
  left_ += direction;
  Arrange(thing_move_time);
}

void int_itempanel::BringIntoSight(const std::string& thing) {
  const Item* item = Find(thing);
  if (!item) return;
  const int index = int(item - items_.data());
  // Moves the window as little as possible: with 5 slots, left_ 0 and index 6 the limits are 2 and
  // 6, so left_ becomes 2.
  left_ = std::clamp(left_, index - slots_ + 1, index);
  Arrange(0);
}

void int_itempanel::Arrange(double time) {
  const int count = int(items_.size()), most_left = std::max(0, count - slots_);
  left_ = std::clamp(left_, 0, most_left);
  for (int i = 0; i < count; ++i) {
    if (items_[i].is_concealed || platform.input().Dragged() == items_[i].thing) continue;
    // What is out of sight waits one place beyond the row, at size and opacity 0. Place 0 lies at
    // 85 * (0 - 3) = -255, place 3 in the middle.
    const int place = std::clamp(i - left_, -1, slots_);
    const double size = place >= 0 && place < slots_ ? items_[i].size : 0;
    // Takes back the raised order that StartDrag gave it.
    scene[items_[i].thing].pos_z = 0;
    scene.Animate(items_[i].thing, pos_xy, {{time, Ease::smooth, pitch * (place - 3), slot_y}});
    scene.Animate(items_[i].thing, scale_xy, {{time, Ease::smooth, size, size}});
    scene.Animate(items_[i].thing, &Properties::alp, {{time, Ease::smooth, size > 0 ? 1.0 : 0.0}});
  }
  const auto offer = [this](const std::string& arrow, bool on) {
    scene["obj_int_itempanel_btn_" + arrow].input = on;
    scene["spr_int_itempanel_btn_" + arrow + "_na"].visible = !on;
  };
  offer("left", left_ > 0);
  offer("right", left_ < most_left);
}

template struct Registered<int_itempanel, "int_itempanel">;
