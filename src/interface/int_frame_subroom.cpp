/*
 * Gives a zone its own copy of the frame and close button, and keeps the list of framed zones.
 * ShowFrame clones, sizes and places the parts by kind, then puts the zone on top; HideFrame
 * removes them. Both call FollowTop, which decides from the top zone's button whether the
 * surroundings take presses.
 */
#include "interface/int_frame_subroom.h"

#include "shared/names.h"

void int_frame_subroom::Init() { Get<Interface>().MakeButton({"obj_int_frame_subroom_button"}); }

void int_frame_subroom::ShowFrame(const std::string& zone, const std::string& kind,
                                  std::optional<Point> button, Action close) {
  constexpr double corner_size = 97, middle_size = 8;
  const std::string ending = "_" + zone;
  const bool under = kind == "under_frame", none = kind == "not_frame", locked = kind == "lock";
  const Size size = scene.DrawSize(zone);
  const double border = under || locked ? 30 : 20;  // behind the picture it must lie beside it

  // Clears a frame the zone may already have, so that its names aren't cloned twice and it stands
  // in zones_ once.
  HideFrame(zone);
  scene.Clone("int_frame_subroom", ending, zone);
  Object& frame = scene["int_frame_subroom" + ending];
  frame.pos_x = frame.pos_y = 0;
  frame.pos_z = under || locked ? -5 : 100;
  frame.SetThere(true);
  Get<Interface>().FrameGridSet("int_frame_subroom" + ending, {size.w + border, size.h + border, corner_size,
                                                               corner_size, middle_size, middle_size});
  // The frame lies over the zone's objects and must not take their presses; the zone itself keeps
  // those on the frame from falling through.
  Object& grid = scene["grd_int_frame_subroom" + ending];
  grid.input = false;
  grid.visible = !none;
  scene[zone].inputrect = none ? Rect::Around(size) : grid.inputrect;

  const std::string anchor = "pnt_int_frame_subroom_rgt_top" + ending;
  // A zone of 400 by 300 has its button at 220, -165, just outside the corner at 200, -150.
  const Point usual = none ? Point{190, -182} : Point{0.55 * size.w, -0.55 * size.h};
  const Point place = button.value_or(usual);
  if (under || none) scene.Attach(anchor, zone);
  Object& corner = scene[anchor];
  corner.pos_x = place.x;
  corner.pos_y = place.y;
  if (under || none) corner.pos_z = 15;

  Object& cross = scene["obj_int_frame_subroom_button" + ending];
  cross.event_mdown = close;
  cross.SetThere(!locked);
  zones_.push_back(zone);
  close_ = std::move(close);
  FollowTop();
  if (!locked) return;
  Object& lock = scene["obj_" + GetObjectName(zone) + "_lock"];
  lock.active = lock.input = false;
}

void int_frame_subroom::HideFrame(const std::string& zone) {
  scene.Delete("int_frame_subroom_" + zone);
  // The button's anchor may hang on the zone itself, where deleting the frame wouldn't take it
  // along.
  scene.Delete("pnt_int_frame_subroom_rgt_top_" + zone);
  std::erase(zones_, zone);
  FollowTop();
}

void int_frame_subroom::FollowTop() {
  // A locked zone on top has an inactive button, so presses around it are off; with no zones they
  // are on.
  scene[around_zone].input = zones_.empty() || scene["obj_int_frame_subroom_button_" + zones_.back()].active;
}

void int_frame_subroom::BlockClose(bool is_blocked) {
  if (zones_.empty()) return;
  scene["obj_int_frame_subroom_button_" + zones_.back()].event_mdown = is_blocked ? Action() : close_;
}

template struct Registered<int_frame_subroom, "int_frame_subroom">;
